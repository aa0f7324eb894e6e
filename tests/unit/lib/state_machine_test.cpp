#include "lib/logic/state_machine.hpp"

#include <gtest/gtest.h>

namespace {

TEST(StateMachine, RefusesWhatItsStateDoesNotAllow) {
  enum State { closed, open, busy };
  enum Event { show, work, hide };
  lib::StateMachine<State, Event> page{
      closed, {{show, {closed}, open, [&] { page.fire(work); }}, {work, {open}, busy}, {hide, {}, closed}}};
  EXPECT_FALSE(page.fire(work));
  EXPECT_EQ(page.current(), closed);
  EXPECT_TRUE(page.fire(show));
  EXPECT_EQ(page.current(), busy) << "the handler runs in the new state";
  EXPECT_FALSE(page.can(show));
  EXPECT_TRUE(page.fire(hide));
  EXPECT_EQ(page.current(), closed);
}

TEST(StateMachine, RefusesAllEventsWhileItLeavesAState) {
  enum State { open, closed, locked };
  bool fails = true;
  lib::StateMachine<State, State> door{open, {{closed, {}, closed}, {locked, {}, locked}}, {.leave = [&](auto&) {
                                         if (std::exchange(fails, false)) throw std::runtime_error("it sticks");
                                         EXPECT_FALSE(door.fire(locked));
                                         return lib::Leave::now;
                                       }}};
  EXPECT_FALSE(door.fire(closed));
  EXPECT_TRUE(door.fire(closed));
  EXPECT_EQ(door.current(), closed);
}

}  // namespace
