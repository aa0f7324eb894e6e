#include "engine/device/video_pipeline.hpp"

#include <dlfcn.h>
#include <gst/app/gstappsink.h>

#include <memory>
#include <stdexcept>

namespace engine {
namespace video {

/// The functions of GStreamer that we call, under their own names. The library is never unloaded.
struct Library {
  void* find(const char* name) const {
    void* function = handle ? dlsym(handle, name) : nullptr;
    if (!function) throw std::runtime_error("GStreamer is not installed");
    return function;
  }
  void* const handle = dlopen("libgstapp-1.0.so.0", RTLD_NOW);  // brings the core library and GLib along

#define LOADED(name) decltype(&::name) const name = reinterpret_cast<decltype(&::name)>(find(#name))
  LOADED(g_error_free);
  LOADED(gst_app_sink_is_eos);
  LOADED(gst_app_sink_try_pull_sample);
  LOADED(gst_bin_get_by_name);
  LOADED(gst_buffer_extract);
  LOADED(gst_bus_pop_filtered);
  LOADED(gst_caps_get_structure);
  LOADED(gst_element_set_state);
  LOADED(gst_init_check);
  LOADED(gst_message_parse_error);
  LOADED(gst_mini_object_unref);
  LOADED(gst_object_unref);
  LOADED(gst_parse_launch_full);
  LOADED(gst_sample_get_buffer);
  LOADED(gst_sample_get_caps);
  LOADED(gst_structure_get_int);
#undef LOADED
};

class Pipeline {
 public:
  explicit Pipeline(const std::string& source) {
    GError* error = nullptr;
    if (!gst_.gst_init_check(nullptr, nullptr, &error)) fail(error);
    const std::string description =
        source + " ! decodebin ! videoconvert ! appsink name=sink caps=video/x-raw,format=RGBA max-buffers=1 drop=true";
    pipeline_ = gst_.gst_parse_launch_full(description.c_str(), nullptr, GST_PARSE_FLAG_FATAL_ERRORS, &error);
    if (!pipeline_) fail(error);
    sink_ = GST_APP_SINK_CAST(gst_.gst_bin_get_by_name(GST_BIN_CAST(pipeline_), "sink"));
    gst_.gst_element_set_state(pipeline_, GST_STATE_PLAYING);  // a failure comes as a message
  }
  Pipeline(const Pipeline&) = delete;
  ~Pipeline() {
    gst_.gst_element_set_state(pipeline_, GST_STATE_NULL);
    gst_.gst_object_unref(sink_);
    gst_.gst_object_unref(pipeline_);
  }

  /// Waits up to 20 ms for the next picture. Returns nothing if none came.
  std::optional<Picture> pull() {
    GstSample* sample = gst_.gst_app_sink_try_pull_sample(sink_, 20 * GST_MSECOND);
    if (!sample) return {};
    const Held held(GST_MINI_OBJECT_CAST(sample), gst_.gst_mini_object_unref);
    const GstStructure* format = gst_.gst_caps_get_structure(gst_.gst_sample_get_caps(sample), 0);
    Picture picture;
    gst_.gst_structure_get_int(format, "width", &picture.width);
    gst_.gst_structure_get_int(format, "height", &picture.height);
    picture.pixels.resize(size_t{4} * picture.width * picture.height);
    gst_.gst_buffer_extract(gst_.gst_sample_get_buffer(sample), 0, picture.pixels.data(), picture.pixels.size());
    return picture;
  }

  /// Tells whether the stream has ended. That is also true of a pipeline that never started.
  bool ended() const { return gst_.gst_app_sink_is_eos(sink_); }

  /// Throws if the pipeline has reported an error.
  void throwOnError() {
    GstMessage* message = gst_.gst_bus_pop_filtered(GST_ELEMENT_BUS(pipeline_), GST_MESSAGE_ERROR);
    if (!message) return;
    const Held held(GST_MINI_OBJECT_CAST(message), gst_.gst_mini_object_unref);
    GError* error = nullptr;
    gst_.gst_message_parse_error(message, &error, nullptr);
    fail(error);
  }

 private:
  using Held = std::unique_ptr<GstMiniObject, void (*)(GstMiniObject*)>;

  [[noreturn]] void fail(GError* error) const {
    const std::unique_ptr<GError, void (*)(GError*)> held(error, gst_.g_error_free);
    throw std::runtime_error(error ? error->message : "GStreamer gives no reason");
  }

  const Library gst_;
  GstElement* pipeline_ = nullptr;
  GstAppSink* sink_ = nullptr;
};

}  // namespace video

void playVideo(const std::string& source, std::stop_token stop, const std::function<void(Picture)>& onPicture) {
  video::Pipeline pipeline(source);
  bool anyPicture = false;
  while (!stop.stop_requested()) {
    const bool ended = pipeline.ended();  // read first, because an error is reported before the end that it causes
    pipeline.throwOnError();
    if (ended && !anyPicture) throw std::runtime_error("The source ended without a picture");
    if (ended) return;
    if (auto picture = pipeline.pull()) {
      onPicture(std::move(*picture));
      anyPicture = true;
    }
  }
}

}  // namespace engine
