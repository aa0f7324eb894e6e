#pragma once
// A counter of steps that never leaves the range from 1 to its highest step.

#include <algorithm>

namespace lib {

class StepControl {
 public:
  explicit StepControl(int maxStep) : maxStep_(maxStep) {}

  int getStep() const { return step_; }
  void setStep(int step) { step_ = std::clamp(step, 1, maxStep_); }
  void forward() { setStep(step_ + 1); }
  void backward() { setStep(step_ - 1); }
  bool canForward() const { return step_ < maxStep_; }
  bool canBackward() const { return step_ > 1; }

 private:
  int maxStep_, step_ = 1;
};

}  // namespace lib
