#include "app/controls/thumbnails.hpp"

#include <algorithm>
#include <cmath>

#include "engine/core/thread_pool.hpp"
#include "engine/display/shapes.hpp"
#include "engine/files/files.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "engine/time/tweens.hpp"
#include "lib/app.hpp"
#include "lib/graphics/zoom.hpp"

namespace app {
namespace thumbnails {

constexpr size_t mostJobs = 6;

double distanceFromScreenCentre(const engine::DisplayObject& place) {
  const engine::Point way = place.toContent({}) - lib::app().screen.bounds().centre();
  return std::hypot(way.x, way.y);
}

bool isOnScreen(const engine::DisplayObject& place) {
  return !place.removed() && lib::app().screen.bounds().contains(place.toContent({}));
}

/// Runs beside the loop. A picture with far more pixels than the screen can show is made smaller.
std::optional<engine::Picture> decode(const std::string& path, int pixelsShown) {
  auto picture = engine::readForeignPicture(path);
  if (!picture) return {};
  return engine::reduced(std::move(*picture), 2 * pixelsShown);
}

}  // namespace thumbnails

Thumbnails::Thumbnails() : frames_(engine::run().events.listen<engine::FrameEvent>([this](auto&) { step(); })) {}

std::shared_ptr<engine::Group> Thumbnails::add(engine::Group& parent, File file, Fitting fitting) {
  const Request request{parent.add<engine::Group>(), std::move(file), fitting};
  if (const auto known = shown_.find(request.file); known != shown_.end())
    show(request, known->second);
  else
    waiting_.push_back(request);
  return request.place;
}

void Thumbnails::finishVisible() {
  const auto isVisible = [](const Request& request) { return thumbnails::isOnScreen(*request.place); };
  while (std::ranges::any_of(waiting_, isVisible) || std::ranges::any_of(jobs_, isVisible, &Job::request)) {
    startJobs();
    finishJob();
  }
}

void Thumbnails::step() {
  std::erase_if(shown_, [](const auto& entry) { return entry.second.use_count() == 1; });
  startJobs();
  if (jobs_.empty()) return;
  if (!engine::isReady(jobs_.front().picture) && !engine::run().waitsForJobs()) return;
  if (const auto image = finishJob()) engine::run().tweens->from(*image, {.time = 120, .alpha = 0});
}

void Thumbnails::startJobs() {
  std::erase_if(waiting_, [](const Request& request) { return request.place->removed(); });
  while (!waiting_.empty() && jobs_.size() < thumbnails::mostJobs) {
    const auto next = std::ranges::min_element(
        waiting_, {}, [](const Request& request) { return thumbnails::distanceFromScreenCentre(*request.place); });
    const std::string path = engine::run().files->path(next->file.name, next->file.directory);
    const engine::Size box = next->fitting.box;
    const int pixelsShown = std::ceil(std::max({box.width, box.height, 1.0}) * lib::app().screen.ratio);
    jobs_.push_back({*next, engine::run().threads->start([=] { return thumbnails::decode(path, pixelsShown); })});
    waiting_.erase(next);
  }
}

std::shared_ptr<engine::DisplayObject> Thumbnails::finishJob() {
  Job job = std::move(jobs_.front());
  jobs_.pop_front();
  const auto picture = job.picture.get();
  if (!picture || job.request.place->removed()) return nullptr;
  return show(job.request, shown_[job.request.file] = engine::run().textures->make(*picture));
}

std::shared_ptr<engine::DisplayObject> Thumbnails::show(const Request& request, const engine::TextureRef& texture) {
  const auto& [box, alignTop] = request.fitting;
  const double scale = lib::getObjectScaleValue({texture->width(), texture->height()}, box).x;
  const auto image = request.place->add<engine::Image>(texture);
  image->name = "thumbnail";
  image->setScale(scale);
  if (alignTop) image->setY((scale * texture->height() - box.height) / 2);
  return image;
}

}  // namespace app
