/*
 * Checks which objects UpdateScheduler ticks in a pass, in what order and with what time, and how
 * ScheduledAction repeats a callback on top of it. Requests to add or remove come between or
 * during passes, and Update(scaled, unscaled) runs one pass. Time comes from those two arguments
 * or from the clock function given to the constructor, and the tickers record what reached them.
 */
#include "framework/core/scheduling/UpdateScheduler.h"

#include <gtest/gtest.h>

#include "framework/core/scheduling/ScheduledAction.h"

namespace Quarrow::Utils {
namespace {

using Mode = UpdateableTimeMode;

// Counts the tick before calling the hook, so a tick that throws still counts. Calling an empty
// std::function would throw.
struct Ticker : IUpdateable, Engine::Watched {
  explicit Ticker(std::function<void()> tick = {}) : Tick(std::move(tick)) {}
  void Update() override {
    Ticks++;
    if (Tick) Tick();
  }
  std::function<void()> Tick;
  int Ticks = 0;
};

struct DeltaTicker : IDeltaUpdateable, Engine::Watched {
  void Update(float elapsed) override { Elapsed.push_back(elapsed); }
  std::vector<float> Elapsed;
};

TEST(UpdateScheduler, HandsEachRegistrationItsOwnClock) {
  double now = 1000;
  UpdateScheduler scheduler([&now] { return now; });
  DeltaTicker scaled, unscaled, real, fixed;
  scheduler.Add(&scaled, Mode::GameTimeScaled, -1);
  scheduler.Add(&unscaled, Mode::GameTimeUnscaled, -1);
  scheduler.Add(&real, Mode::RealTime, -1);
  // With an interval the ticker gets the interval itself as elapsed time. The clock yields 0, 3
  // and 3: the second pass ticks and leaves 1, the third has 1 + 3 and ticks again, hence {2, 2}.
  scheduler.Add(&fixed, Mode::RealTime, 2);
  for (int pass = 0; pass < 3; pass++) {
    scheduler.Update(0.5f, 0.25f);
    now += 3;
  }
  EXPECT_EQ(scaled.Elapsed, (std::vector<float>{0.5f, 0.5f, 0.5f}));
  EXPECT_EQ(unscaled.Elapsed, (std::vector<float>{0.25f, 0.25f, 0.25f}));
  EXPECT_EQ(real.Elapsed, (std::vector<float>{0, 3, 3}));
  EXPECT_EQ(fixed.Elapsed, (std::vector<float>{2, 2}));

  now -= 3600;
  scheduler.Update(0.5f, 0.25f);
  EXPECT_EQ(real.Elapsed.back(), 0) << "nothing waits until a clock that was set back has caught up";
}

TEST(UpdateScheduler, TicksAnIntervalOnceAPassAndKeepsTheSurplus) {
  struct Case {
    float Interval, Frame;
    std::vector<int> Ticks;  // after each pass
  };
  // 0.375 a pass adds up to 1.125 in the third, which ticks and keeps 0.125, so the sixth reaches
  // 1.25. A frame of 0.033 holds three intervals of 0.01 but ticks once.
  const Case cases[] = {
      {1, 0.375f, {0, 0, 1, 1, 1, 2}},
      {0.01f, 0.033f, {1, 2, 3, 4}},
      {0, 0, {1, 2}},
      {1, 0, {0, 0}},
  };
  for (const Case& each : cases) {
    UpdateScheduler scheduler;
    Ticker ticker;
    UpdateSchedulerExtension::AddFixed(scheduler, &ticker, each.Interval);
    for (const int ticks : each.Ticks) {
      scheduler.Update(0, each.Frame);
      EXPECT_EQ(ticker.Ticks, ticks) << each.Interval;
    }
  }
}

TEST(UpdateScheduler, AppliesTheLastRequestBeforeTheNextPass) {
  // a: add, r: remove
  for (const auto& [requests, stays] :
       std::map<std::string, bool>{{"a", true}, {"ar", false}, {"arra", true}}) {
    UpdateScheduler scheduler;
    Ticker ticker;
    for (const char request : requests) {
      if (request == 'a') {
        UpdateSchedulerExtension::Add(scheduler, &ticker);
      } else {
        scheduler.Remove(&ticker);
      }
    }
    EXPECT_EQ(scheduler.Contains(&ticker), stays) << requests;
    scheduler.Update(0, 0);
    EXPECT_EQ(ticker.Ticks, stays ? 1 : 0) << requests;
    EXPECT_EQ(scheduler.Contains(&ticker), stays) << requests;
  }
}

// A registration that has been through a pass keeps its place if it is removed and added again
// before the next one, as in "AB aA". One still waiting loses it: in "AaBA" the first A is
// dropped, so A lines up behind B.
TEST(UpdateScheduler, TicksInTheOrderOfAddition) {
  // A capital adds, a small letter removes, and a blank is a pass.
  for (const auto& [requests, expected] : std::map<std::string, std::string>{
           {"AB A", "AB"}, {"AB aA", "AB"}, {"ABA", "AB"}, {"aBA", "BA"}, {"AaBA", "BA"}}) {
    UpdateScheduler scheduler;
    std::string order;
    Ticker a([&] { order += "A"; }), b([&] { order += "B"; });
    for (const char request : requests) {
      Ticker& ticker = request == 'a' || request == 'A' ? a : b;
      if (request == ' ') {
        scheduler.Update(0, 0);
      } else if (request == 'a') {
        scheduler.Remove(&ticker);
      } else {
        UpdateSchedulerExtension::Add(scheduler, &ticker);
      }
    }
    order.clear();
    scheduler.Update(0, 0);
    EXPECT_EQ(order, expected) << requests;
  }
}

TEST(UpdateScheduler, ChangesDuringAPassWaitForTheNext) {
  UpdateScheduler scheduler;
  std::string order;
  Ticker added([&] { order += "n"; });
  Ticker last([&] { order += "l"; });
  auto dying = std::make_unique<Ticker>([&] { order += "d"; });
  // Removing last hides it from Contains at once, yet it still ticks in the running pass, while
  // added waits for the next. dying is destroyed without a Remove and must not be called.
  Ticker first([&] {
    order += "f";
    scheduler.Remove(&last);
    UpdateSchedulerExtension::Add(scheduler, &added);
    EXPECT_FALSE(scheduler.Contains(&last));
    EXPECT_TRUE(scheduler.Contains(&added));
    dying.reset();
  });
  UpdateSchedulerExtension::Add(scheduler, {&first, nullptr, dying.get(), &last});
  scheduler.Update(0, 0);
  EXPECT_EQ(order, "fl");
  scheduler.Update(0, 0);
  EXPECT_EQ(order, "flfn");
}

TEST(UpdateScheduler, KeepsOneRegistrationForAnObject) {
  // The two bases lie at different addresses within Both, so the scheduler has to recognise the
  // whole object behind either pointer.
  struct Both : IUpdateable, IDeltaUpdateable, Engine::Watched {
    void Update() override { Log += "p"; }
    void Update(float) override { Log += "d"; }
    std::string Log;
  };
  UpdateScheduler scheduler;
  Both both;
  scheduler.Add(static_cast<IUpdateable*>(&both), Mode::GameTimeScaled, -1);
  scheduler.Update(0, 0);
  scheduler.Add(static_cast<IDeltaUpdateable*>(&both), Mode::GameTimeScaled, -1);
  scheduler.Update(0, 0);
  EXPECT_EQ(both.Log, "pd");
  scheduler.Remove(static_cast<IUpdateable*>(&both));
  EXPECT_FALSE(scheduler.Contains(static_cast<IDeltaUpdateable*>(&both)));
}

TEST(UpdateScheduler, ThrowsWhatAPassThrewTogetherAfterIt) {
  UpdateScheduler scheduler;
  // A ticker that throws does not end the pass: three still ticks, and the exceptions come out
  // together, numbered in the order they were thrown.
  Ticker one([] { throw Engine::FormatError("first"); });
  Ticker two([] { throw std::runtime_error("second"); });
  Ticker three;
  UpdateSchedulerExtension::Add(scheduler, {&one, &two, &three});
  try {
    scheduler.Update(0, 0);
    ADD_FAILURE();
  } catch (const UpdateScheduler::AggregateException& error) {
    EXPECT_EQ(error.GetExceptions().size(), 2u);
    EXPECT_STREQ(error.what(),
                 "Multiple Exceptions thrown:\n1. FormatError: first\n\n2. runtime_error: second\n\n");
  }
  EXPECT_EQ(three.Ticks, 1);
}

TEST(ScheduledAction, RepeatsUntilStopped) {
  UpdateScheduler scheduler;
  Ticker guard;
  int runs = 0;
  ScheduledAction action(&scheduler, {&guard, [&runs] { runs++; }});
  action.Start(0);
  scheduler.Update(0, 0.3f);
  EXPECT_EQ(runs, 1);
  // Start on a running action begins anew: had the earlier 0.3 s counted, the next pass would
  // reach 0.6 and run it. The pass after that reaches 1.6, which holds three intervals, yet the
  // callback runs once.
  action.Start(0.5f);
  scheduler.Update(0, 0.3f);
  EXPECT_EQ(runs, 1);
  scheduler.Update(0, 1.3f);
  EXPECT_EQ(runs, 2);
  action.Stop();
  scheduler.Update(0, 9);
  EXPECT_EQ(runs, 2);
  EXPECT_FALSE(action.IsStarted());
}

TEST(ScheduledAction, FallsSilentAtOnceWhenDisposed) {
  UpdateScheduler scheduler;
  Ticker guard;
  std::string log;
  std::unique_ptr<ScheduledAction> self, later;
  self = std::make_unique<ScheduledAction>(&scheduler, Engine::Callback<void()>(&guard, [&] {
    self->Dispose();
    later->Dispose();
    log += "s";
  }));
  later =
      std::make_unique<ScheduledAction>(&scheduler, Engine::Callback<void()>(&guard, [&] { log += "l"; }));
  self->Start(0);
  later->Start(0);
  // Unlike Remove on the scheduler, Dispose works within the running pass: later is already due
  // and still writes nothing. The callback that disposed its own action runs on to its end.
  for (int pass = 0; pass < 2; pass++) scheduler.Update(0, 0);
  EXPECT_EQ(log, "s");
  EXPECT_TRUE(self->WasDisposed());
}

}  // namespace
}  // namespace Quarrow::Utils
