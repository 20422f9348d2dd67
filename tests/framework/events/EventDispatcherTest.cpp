/*
 * Checks whom EventDispatcher calls for an event, in what order, and what becomes of changes and
 * failures on the way. Raise goes through the default listeners, then the listeners of the event's
 * exact type, then the child dispatchers. A listener pairs a receiver with a method or lambda;
 * Hearer is that receiver and logs its calls, so the log shows their order and number.
 */
#include "framework/events/EventDispatcher.h"

#include <gtest/gtest.h>

namespace Quarrow::ScriptEvents {
namespace {

struct Base : EventObject {};
struct Derived : Base {
  int Number = 7;
};
struct Record {
  std::string Text;
};
struct Unheard {};

struct Hearer : Engine::Watched {
  void HearBase(const Base&) { Log += "b"; }
  void HearDerived(const Derived& event) { Log += std::to_string(event.Number); }
  void HearRecord(const Record& event) { Log += event.Text; }
  // As<Base> also accepts a Derived, unlike the typed lists, which go by the exact type.
  void HearAny(const AnyEvent& event) { Log += event.As<Base>() ? "B" : event.As<Record>() ? "R" : "?"; }
  void Fail(const AnyEvent&) { throw std::runtime_error("failed"); }
  std::string Log;
};

TEST(EventDispatcher, GoesByTheExactTypeOfTheEvent) {
  EventDispatcher dispatcher;
  Hearer hearer;
  AddListener<Base>(dispatcher, {&hearer, &Hearer::HearBase});
  AddListener<Derived>(dispatcher, {&hearer, &Hearer::HearDerived});
  AddListener<Record>(dispatcher, {&hearer, &Hearer::HearRecord});
  dispatcher.AddDefaultListener({&hearer, &Hearer::HearAny});
  EventDispatcher child;
  child.AddDefaultListener({&hearer, &Hearer::HearAny});
  dispatcher.AddDispatcher(&child);

  struct Case {
    AnyEvent Event;
    const char* Heard;
  };
  const Derived derived;
  // The first event is passed as a Base but is a Derived: B from the default listener, 7 from the
  // typed one, B from the child, and no b. A shared_ptr goes by the type it points to.
  const Case cases[] = {
      {static_cast<const Base&>(derived), "B7B"},
      {Base(), "BbB"},
      {std::make_shared<Record>(Record{"text"}), "RtextR"},
      {Unheard(), "??"},
  };
  for (const Case& each : cases) {
    hearer.Log.clear();
    dispatcher.Raise(each.Event);
    EXPECT_EQ(hearer.Log, each.Heard);
  }
  EXPECT_TRUE(dispatcher.RemoveDispatcher(&child));
  EXPECT_FALSE(dispatcher.RemoveDispatcher(&child));
  EXPECT_THROW(dispatcher.Raise(std::shared_ptr<Record>()), Engine::ArgumentError);
}

TEST(EventDispatcher, KeepsAListenerOnce) {
  EventDispatcher dispatcher;
  Hearer hearer;
  // Listeners are compared by receiver and method, so one built anew equals the one already held,
  // for adding as for removing.
  for (int i = 0; i < 2; i++) AddListener<Record>(dispatcher, {&hearer, &Hearer::HearRecord});
  dispatcher.Raise(Record{"a"});
  EXPECT_EQ(hearer.Log, "a");
  EXPECT_TRUE(RemoveListener<Record>(dispatcher, {&hearer, &Hearer::HearRecord}));
  EXPECT_FALSE(RemoveListener<Record>(dispatcher, {&hearer, &Hearer::HearRecord}));
  EXPECT_FALSE(RemoveListener<Derived>(dispatcher, {&hearer, &Hearer::HearDerived}));
  dispatcher.Raise(Record{"b"});
  EXPECT_EQ(hearer.Log, "a");
}

TEST(EventDispatcher, HearsANewReceiverInThePlaceOfADeadOne) {
  EventDispatcher dispatcher;
  std::optional<Hearer> hearer(std::in_place);
  AddListener<Record>(dispatcher, {&*hearer, &Hearer::HearRecord});
  // emplace destroys the receiver and builds another in the same storage, so the address alone
  // cannot tell them apart. The new one must not inherit the old registration, nor may that block
  // its own.
  hearer.emplace();
  dispatcher.Raise(Record{"unheard"});
  AddListener<Record>(dispatcher, {&*hearer, &Hearer::HearRecord});
  dispatcher.Raise(Record{"heard"});
  EXPECT_EQ(hearer->Log, "heard");
}

TEST(EventDispatcher, TakesChangesOfTheTypedListFromDefaultListenersOnly) {
  EventDispatcher dispatcher;
  Hearer first, second;
  const IEventDispatcher::DefaultListener later(&second, &Hearer::HearAny);
  dispatcher.AddDefaultListener({&first, [&](const AnyEvent&) {
                                   dispatcher.RemoveDefaultListener(later);
                                   AddListener<Record>(dispatcher, {&first, &Hearer::HearRecord});
                                 }});
  dispatcher.AddDefaultListener(later);
  AddListener<Record>(dispatcher, {&first, [&](const Record&) {
                                     AddListener<Record>(dispatcher, {&second, &Hearer::HearRecord});
                                   }});
  // The typed list is read after the default listeners have run, so first hears 1 through the
  // listener just added. later is removed but still called in this raise. second is added while
  // the typed list runs and has to wait for the next raise.
  dispatcher.Raise(Record{"1"});
  EXPECT_EQ(first.Log, "1");
  EXPECT_EQ(second.Log, "R");
  dispatcher.Raise(Record{"2"});
  EXPECT_EQ(second.Log, "R2");
}

TEST(EventDispatcher, HandsFailuresToItsHandlersOrToTheRaiser) {
  EventDispatcher dispatcher;
  Hearer hearer;
  dispatcher.AddDefaultListener({&hearer, &Hearer::Fail});
  AddListener<Record>(dispatcher, {&hearer, &Hearer::HearRecord});
  // Without a handler the failure ends the raise before the typed listener is reached; with one,
  // the raise goes on.
  EXPECT_THROW(dispatcher.Raise(Record{"a"}), std::runtime_error);
  EXPECT_EQ(hearer.Log, "");
  int failures = 0;
  dispatcher.ExceptionThrown.Add({&hearer, [&](std::exception_ptr) { failures++; }});
  dispatcher.Raise(Record{"a"});
  EXPECT_EQ(hearer.Log, "a");
  EXPECT_EQ(failures, 1);
}

TEST(EventDispatcher, ConnectsOneTypeToAnother) {
  EventDispatcher dispatcher;
  Hearer hearer;
  AddListener<Record>(dispatcher, {&hearer, &Hearer::HearRecord});
  // The returned link is the listener registered for Derived, which is what undoes the connection.
  const auto link = Connect<Derived, Record>(
      dispatcher, [](const Derived& event) { return Record{"n" + std::to_string(event.Number)}; });
  dispatcher.Raise(Derived());
  EXPECT_EQ(hearer.Log, "n7");
  EXPECT_TRUE(RemoveListener<Derived>(dispatcher, link));
}

struct EventBridge : IEventsBridge, Engine::Watched {
  explicit EventBridge(std::string& log) : Log(log) {}
  void Load(IEventDispatcher&) override { Log += "l"; }
  void Dispose() override { Log += "d"; }
  std::string& Log;
};

TEST(EventDispatcher, LoadsABridgeOnceAndDisposesItOnlyOnDispose) {
  std::string log;
  EventBridge bridge(log);
  EventDispatcher dispatcher;
  dispatcher.AddBridges({&bridge, nullptr, &bridge});
  EXPECT_EQ(log, "l");
  // Clear lets go of the bridge without disposing it, so the Dispose after it finds none. The
  // dispatcher still works after Dispose and loads the bridge again when it is added.
  dispatcher.Clear();
  dispatcher.Dispose();
  EXPECT_EQ(log, "l");
  dispatcher.AddBridge(&bridge);
  dispatcher.Dispose();
  EXPECT_EQ(log, "lld");
}

}  // namespace
}  // namespace Quarrow::ScriptEvents
