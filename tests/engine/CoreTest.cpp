#include <gtest/gtest.h>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

namespace Engine {
namespace {

struct Receiver : Watched {
  explicit Receiver(std::string& log, std::string name = "a") : Log(log), Name(std::move(name)) {}
  void Hear() { Log += Name; }
  void HearNumber(int number) { Log += std::to_string(number); }
  int Answer(int number) const { return number + 1; }
  std::string& Log;
  std::string Name;
};

struct Other {
  virtual ~Other() = default;
};
struct Both : Other, Watched {};

TEST(Ref, ReadsAsNullOnceItsTargetIsGone) {
  auto target = Make<Both>();
  const Ref<Both> ref = target;
  const Ref<Other> asInterface = static_cast<Other*>(target.get());
  const Ref<Both> never;
  EXPECT_EQ(ref.Get(), target.get());
  EXPECT_EQ(asInterface, Ref<Other>(ref));
  target.reset();
  EXPECT_EQ(ref, nullptr);
  EXPECT_EQ(asInterface.Get(), nullptr);
  EXPECT_TRUE(ref.WasSet());
  EXPECT_FALSE(never.WasSet());
  EXPECT_THROW(ref->IsGone(), NullReferenceError);
}

TEST(Ref, MadeObjectsAreGoneBeforeTheirDestructorRuns) {
  struct Teller : Watched, std::enable_shared_from_this<Teller> {
    explicit Teller(Event<>& event) : Raised(event) { event.Add({this, &Teller::Hear}); }
    ~Teller() override { Raised(); }
    void Hear() { ADD_FAILURE() << "half an object was called"; }
    Event<>& Raised;
  };
  Event<> event;
  auto teller = Make<Teller>(event);
  EXPECT_EQ(teller->shared_from_this(), teller);
  teller.reset();
}

TEST(Callback, IsEqualByReceiverAndMethodOrToItsCopies) {
  std::string log;
  Receiver a(log), b(log);
  using Call = Callback<void()>;
  const Call lambda(&a, [&log] { log += "l"; });
  EXPECT_EQ(Call(&a, &Receiver::Hear), Call(&a, &Receiver::Hear));
  EXPECT_NE(Call(&a, &Receiver::Hear), Call(&b, &Receiver::Hear));
  EXPECT_EQ(lambda, Call(lambda));
  EXPECT_NE(lambda, Call(&a, [&log] { log += "l"; }));
  EXPECT_FALSE(Call());

  // A new receiver in the place of a dead one is another receiver.
  std::optional<Receiver> place(log);
  const Call dead(&*place, &Receiver::Hear);
  place.emplace(log);
  EXPECT_NE(dead, Call(&*place, &Receiver::Hear));
  EXPECT_EQ(Callback<int(int)>(&a, &Receiver::Answer)(1), 2);
}

TEST(Callback, SurvivesItsOwnReplacement) {
  std::string log;
  Receiver guard(log);
  Callback<void()> callback;
  callback = {&guard, [&callback, text = std::string("still here")]() mutable {
                callback = {};
                text += ".";
                EXPECT_EQ(text, "still here.");
              }};
  callback();
  EXPECT_FALSE(callback);
}

TEST(Event, RaisesOverTheListAsItStood) {
  std::string log;
  Receiver a(log, "a"), b(log, "b"), c(log, "c");
  auto dying = Make<Receiver>(log, "d");
  Event<> event;
  event.Add({&a, [&] {
               log += "1";
               event.Remove({&b, &Receiver::Hear});  // still runs in this raise
               event.Add({&c, &Receiver::Hear});     // waits for the next
               dying.reset();                        // falls silent at once
             }});
  event.Add({&b, &Receiver::Hear});
  event.Add({dying.get(), &Receiver::Hear});
  event();
  EXPECT_EQ(log, "1b");
  log.clear();
  event();
  EXPECT_EQ(log, "1c");
}

TEST(Event, CallsTwiceWhatWasAddedTwiceAndRemovesTheLast) {
  std::string log;
  Receiver a(log, "a"), b(log, "b");
  Event<> event;
  for (Receiver* receiver : {&a, &b, &a}) event.Add({receiver, &Receiver::Hear});
  event.Remove({&a, &Receiver::Hear});
  event();
  EXPECT_EQ(log, "ab");
  event.Remove({&a, &Receiver::Hear});
  event.Remove({&a, &Receiver::Hear});
  event.Remove({&b, &Receiver::Hear});
  EXPECT_FALSE(event.HasListeners());
}

TEST(Event, MayEndDuringItsOwnRaise) {
  std::string log;
  Receiver a(log);
  auto event = std::make_unique<Event<const std::string&>>();
  event->Add({&a, [&](const std::string&) { event.reset(); }});
  event->Add({&a, [&](const std::string& text) { log += text; }});
  (*event)("x");
  EXPECT_EQ(log, "x");
}

Routine Inner(std::string& log, int frames) {
  log += "(";
  for (int i = 0; i < frames; i++) co_yield NextFrame{};
  log += ")";
}
Routine Outer(std::string& log) {
  auto nothing = Inner(log, 0);
  co_yield nothing;
  co_yield Seconds{2};
  co_yield Inner(log, 1);
  log += ".";
}

TEST(Routine, RunsNestedOnesInPlace) {
  std::string log;
  Routine routine = Outer(log);
  EXPECT_EQ(log, "");
  EXPECT_TRUE(routine.Step());
  EXPECT_EQ(log, "()");
  EXPECT_EQ(routine.Waiting().For, Wait::Until::Seconds);
  EXPECT_EQ(routine.Waiting().Length, 2);
  EXPECT_TRUE(routine.Step());
  EXPECT_EQ(routine.Waiting().For, Wait::Until::NextFrame);
  EXPECT_FALSE(routine.Step());
  EXPECT_EQ(log, "()().");
  EXPECT_FALSE(routine.Step());
}

Routine Failing() {
  co_yield NextFrame{};
  throw FormatError("inner");
}
Routine Catching(std::string& log, bool catches) {
  try {
    co_yield Failing();
  } catch (const FormatError& error) {
    log += error.what();
    if (!catches) throw;
  }
  log += "!";
}

TEST(Routine, HandsFailuresOutwards) {
  std::string log;
  Routine caught = Catching(log, true);
  EXPECT_TRUE(caught.Step());
  EXPECT_FALSE(caught.Step());
  EXPECT_EQ(log, "inner!");
  Routine uncaught = Catching(log, false);
  uncaught.Step();
  EXPECT_THROW(uncaught.Step(), FormatError);
  EXPECT_TRUE(uncaught.IsDone());
}

/// The forms of `co_yield` that the compilers free exactly once; the sanitizers watch.
Routine SafeForms(std::shared_ptr<int> owned, std::string& log) {
  struct Load : Awaited {
    explicit Load(std::shared_ptr<int> value) : Value(std::move(value)) {}
    bool IsDone() const override { return true; }
    std::shared_ptr<int> Value;
  };
  const auto load = std::make_shared<Load>(owned);
  co_yield load;
  co_yield std::make_shared<Load>(owned);
  auto chosen = *owned > 0 ? Inner(log, 1) : Inner(log, 2);
  co_yield chosen;
}

TEST(Routine, FreesWhatItHeldOnce) {
  std::string log;
  auto owned = std::make_shared<int>(1);
  for (int steps = 0; steps < 5; steps++) {  // left at each wait
    Routine routine = SafeForms(owned, log);
    for (int i = 0; i < steps; i++) routine.Step();
  }
  EXPECT_EQ(owned.use_count(), 1);
}

}  // namespace
}  // namespace Engine
