/*
 * Averages the bodies' centres of mass, weighted by mass; an empty list has a mass of 0 and throws
 * before the division.
 */
#include "lib/math/mass_center.hpp"

#include "engine/core/calls.hpp"

namespace lib {

engine::Point getMassCenter(const std::vector<engine::BodyRef>& members) {
  engine::Point moment;
  double mass = 0;
  for (const auto& body : members) {
    moment = moment + body->massCentre() * body->mass();
    mass += body->mass();
  }
  if (mass <= 0) throw engine::Error("GetMassCenter Error! No members ");
  return moment * (1 / mass);
}

}  // namespace lib
