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

}  // namespace
