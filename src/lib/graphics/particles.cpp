#include "lib/graphics/particles.hpp"

#include <algorithm>
#include <cmath>

#include "engine/core/calls.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/core/random.hpp"

namespace lib {
namespace particles {

// Hidden or clear objects leave the draw list, which is then built anew. So a particle that waits for its turn keeps a
// trace of alpha, which no screen can show, far away from every screen.
constexpr double traceOfAlpha = 0.001;
constexpr engine::Point farAway{-1e6, -1e6};

engine::Point towards(double degrees, double length) {
  const double angle = engine::toRadians(degrees);
  return {std::sin(angle) * length, -std::cos(angle) * length};
}

}  // namespace particles

Particles::Particles(ParticleType kind, int most) : type(std::move(kind)), rings_(type.pictures.size()) {
  setBoxless(true);
  for (size_t i = 0; i < rings_.size(); ++i) {
    const auto picture = engine::run().textures->load(type.pictures[i]);
    if (!picture) throw engine::Error("The picture of a particle is missing: " + type.pictures[i]);
    const int share = (most + static_cast<int>(rings_.size()) - 1) / static_cast<int>(rings_.size());
    for (int n = 0; n < share; ++n) {
      const auto image = add<engine::Image>(picture, type.size);
      image->setBlend(type.blend);
      hide(rings_[i].particles.emplace_back(image.get()));
    }
  }
}

void Particles::comeFrom(const engine::DisplayObject& nozzle) {
  origin = toLocal(nozzle.toContent({}));
  const engine::Point up = toLocal(nozzle.toContent({0, -1})) - origin;
  direction = engine::toDegrees(std::atan2(up.x, -up.y));
}

void Particles::emit() {
  Ring& ring = rings_[rings_.size() > 1 ? randomInt(0, static_cast<int>(rings_.size()) - 1) : 0];
  Particle& particle = ring.particles[ring.next];
  ring.next = (ring.next + 1) % ring.particles.size();
  const auto begin = [](double value, double spread) { return value + (spread > 0 ? randomReal() * spread : 0); };
  particle.age = 0;
  particle.velocity = particles::towards(direction + begin(-type.directionSpread / 2, type.directionSpread),
                                         begin(type.speed, type.speedSpread));
  particle.size = type.size;
  particle.scale = begin(type.scale, type.scaleSpread);
  particle.alpha = std::min(begin(type.alpha, type.alphaSpread), type.largestAlpha);
  particle.image->setColor(type.color);
  particle.image->setRotation(begin(0, type.rotationSpread));
  particle.image->setPosition(origin);
  show(particle);
}

void Particles::update(double milliseconds) {
  for (Ring& ring : rings_)
    for (Particle& particle : ring.particles)
      if (std::isfinite(particle.age)) fly(particle, milliseconds);
  due_ += rate * milliseconds / 1000;
  for (; due_ >= 1; --due_) emit();
}

void Particles::fly(Particle& particle, double milliseconds) const {
  const double seconds = milliseconds / 1000;
  particle.age += milliseconds;
  const engine::Point before = particle.velocity;
  particle.velocity = before * std::exp(type.speedChange * seconds) + engine::Point{0, type.weight * 1000 * seconds};
  particle.scale = std::min(particle.scale + type.growth * seconds, type.largestScale);
  const bool fadesOut = particle.age > type.fadeOutDelay && type.fadeOut > 0;
  particle.alpha = fadesOut ? particle.alpha - type.fadeOut * seconds
                            : std::min(particle.alpha + type.fadeIn * seconds, type.largestAlpha);
  if (particle.age >= type.life || particle.scale <= 0 || (fadesOut && particle.alpha <= 0)) return hide(particle);
  particle.image->setPosition(particle.image->position() + (before + particle.velocity) * (seconds / 2));
  show(particle);
}

void Particles::show(Particle& particle) {
  particle.image->setSize(particle.size.width * particle.scale, particle.size.height * particle.scale);
  particle.image->setAlpha(std::max(particle.alpha, particles::traceOfAlpha));
}

void Particles::hide(Particle& particle) {
  particle.age = std::numeric_limits<double>::infinity();
  particle.image->setPosition(particles::farAway);
  particle.image->setAlpha(particles::traceOfAlpha);
}

}  // namespace lib
