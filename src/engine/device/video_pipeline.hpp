#pragma once
// Video through GStreamer. The library is loaded at the first use, because merely linking it would add about 10 ms to
// every start of the app.

#include <functional>
#include <stop_token>
#include <string>

#include "engine/graphics/picture.hpp"

namespace engine {

/// Plays a source, such as "v4l2src device=/dev/video0", and hands over its pictures until it is asked to stop or the
/// source ends. It blocks, so call it on a thread of its own. Throws `std::runtime_error` when GStreamer is missing,
/// the source fails, or it ends without any picture.
void playVideo(const std::string& source, std::stop_token, const std::function<void(Picture)>& onPicture);

}  // namespace engine
