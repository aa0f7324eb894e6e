#pragma once

namespace app {

/// The steps of a build, in their order.
enum class Step {
  face = 1,  // choose or cut a head
  build,     // eyes, mouth, nose, hair, eyebrows, beard
  attach,    // horns and glasses
  combine,   // body, hands and legs
  play,      // the build is over; no button leads here
};

}  // namespace app
