#include "tests/walks/runner/Roamer.h"

#include <algorithm>
#include <sstream>

#include "tests/walks/runner/Act.h"

namespace Walks {
namespace {

constexpr int kActsOfATrip = 200;
constexpr int kTriesToReturn = 150;
/// In a lively world.
constexpr int kActsAlone = 20;
/// Acts without a network, or without an answer, at most.
constexpr unsigned kLongestOutage = 12;

bool Has(const std::string& text, const char* part) {
  return text.find(part) != text.npos;
}

bool IsBattle(const std::string& name) {
  return Has(name, "Hand/tray");
}

/// The map rests, or a lesson waits for a press.
bool LeadsOn(const std::string& name) {
  return Has(name, "/ZIZButton") || Has(name, "copies/");
}

/// Leads from the map to a page that others change.
bool LeadsToOthers(const std::string& name) {
  static const char* kButtons[] = {"/AllianceButton", "/ChatButton", "/InboxBtn", "/LeaderboardsBtn",
                                   "/ZIZButton"};
  return std::ranges::any_of(kButtons, [&name](const char* button) { return Has(name, button); });
}

/// A tab of such a page, or what comes up over the alliance's tabs.
bool IsTab(const std::string& name) {
  static const char* kTabs[] = {"page/tabs/", "tabs/defaultTab", "tabsGrid/", "paper/Continue"};
  return std::ranges::any_of(kTabs, [&name](const char* tab) { return Has(name, tab); });
}

}  // namespace

void Roamer::Roam(int acts) {
  for (int i = 1; i <= acts; i++) {
    Act();
    if (_isLively && i % kActsAlone == 0) MeetOthers();
    if (i % kActsOfATrip == 0 || i == acts) ReturnToMap();
  }
}

void Roamer::Act() {
  if (_isLively && Pick(4) == 0) Stir();
  if (!_remedy.empty() && Pick(kLongestOutage) == 0) RestoreLine();
  const unsigned mood = Pick(1000);
  if (mood < 60) {
    _perform("back");
  } else if (mood < 100) {
    _perform("drag " + PickPoint() + " " + PickPoint());
  } else if (mood < 120) {
    static const char* kLines[] = {"Wren", "[ff0000]{0}%s\\n", "龍が来た", "x", ""};
    _perform("type \"" + std::string(kLines[Pick(std::size(kLines))]) + "\"");
    if (Pick(2) == 0) _perform("key Enter");
  } else if (mood < 200) {
    Wait(30);
  } else if (mood < 215) {
    Leave();
  } else if (mood < 225) {
    DisturbLine("backend silent", "backend well");
  } else if (mood < 240) {
    ChangeLine();
  } else {
    Press(Look());
  }
}

void Roamer::Stir() {
  switch (Pick(12)) {
    case 0:
      SlowDown();
      break;
    case 1:
      DisturbLine("backend closed", "backend well");
      break;
    case 2:
      if (Pick(4) == 0) _perform("backend changed");
      break;
    default:
      LetOthersAct();
  }
}

/// Requests are under way when the next press comes.
void Roamer::SlowDown() {
  _perform("line mobile delay=" + std::to_string(Pick(6) + 1) + "s");
}

void Roamer::LetOthersAct() {
  static const char* kDeeds[] = {"accept", "apply", "ask",  "finish",  "give",   "invite", "join", "leave",
                                 "open",   "win",   "rise", "promote", "refuse", "reward", "write"};
  // Most happens to members.
  const bool isEnd = Pick(40) == 0;
  _perform(std::string("others ") + (isEnd ? "dismiss" : kDeeds[Pick(std::size(kDeeds))]));
}

void Roamer::MeetOthers() {
  ReturnToMap();
  for (const auto isOnTheWay : {LeadsToOthers, IsTab, IsTab}) {
    std::vector<Choice> choices = Look();
    std::erase_if(choices, [&](const Choice& choice) { return !isOnTheWay(choice.Name); });
    if (!choices.empty()) _perform("tap " + choices[Pick(static_cast<unsigned>(choices.size()))].Point);
    _perform("wait 2s");
  }
  SlowDown();
  for (unsigned deeds = Pick(4) + 1; deeds > 0; deeds--) {
    LetOthersAct();
    Wait(40);
  }
  _perform("line home");
  _perform("reopen");
  SlowDown();
}

void Roamer::Press(const std::vector<Choice>& choices) {
  const bool isFighting = std::ranges::any_of(choices, IsBattle, &Choice::Name);
  if (isFighting && Pick(3) == 0) {
    _perform(Pick(4) == 0 ? "fight 4m" : "fight 5s");
    return;
  }
  if (choices.empty()) {
    _perform("tap " + PickPoint());
    return;
  }
  std::vector<const Choice*> freshest;
  int fewest = std::numeric_limits<int>::max();
  for (const Choice& choice : choices) {
    const int presses = _presses[choice.Name];
    if (presses < fewest) freshest.clear();
    fewest = std::min(fewest, presses);
    if (presses == fewest) freshest.push_back(&choice);
  }
  const Choice& choice = Pick(4) == 0 ? choices[Pick(static_cast<unsigned>(choices.size()))]
                                      : *freshest[Pick(static_cast<unsigned>(freshest.size()))];
  _presses[choice.Name]++;
  _perform("tap " + choice.Point);
  // An impatient finger strikes twice, or again while the screen still moves.
  if (Pick(8) == 0) _perform("tap " + choice.Point);
  if (Pick(3) != 0) Wait(12);
}

void Roamer::Wait(unsigned tenths) {
  const unsigned time = Pick(tenths) + 1;
  _perform("wait " + std::to_string(time / 10) + "." + std::to_string(time % 10) + "s");
}

void Roamer::Leave() {
  switch (Pick(5)) {
    case 0:
      _perform("kill");
      Restart();
      break;
    case 1:
      _perform("background " + std::to_string(Pick(600) + 1) + "s");
      break;
    case 2:
      _perform("background " + std::to_string(Pick(12) + 1) + "h");
      break;
    case 3:
      _perform("wait " + std::to_string(Pick(30) + 1) + "h");
      break;
    default:
      DisturbLine("offline", "online");
  }
}

void Roamer::Restart() {
  RestoreLine();
  _perform("start");
  _perform("wait 5s");
}

void Roamer::ChangeLine() {
  // What doesn't pass by itself ends with the next quality.
  static const char* kTroubles[] = {"line page", "line page 403", "line page 404", "line nameless"};
  static const char* kChanges[] = {"line home",  "line mobile",  "line edge",
                                   "line moved", "line dead 4s", "line dead 40s"};
  if (Pick(3) == 0) {
    DisturbLine(kTroubles[Pick(std::size(kTroubles))], "line home");
  } else {
    _perform(kChanges[Pick(std::size(kChanges))]);
  }
}

void Roamer::DisturbLine(const char* disturbance, const char* remedy) {
  RestoreLine();
  _perform(disturbance);
  _remedy = remedy;
}

void Roamer::RestoreLine() {
  if (!_remedy.empty()) _perform(std::exchange(_remedy, {}));
}

void Roamer::ReturnToMap() {
  RestoreLine();
  _perform("line home");
  for (int i = 0; i < kTriesToReturn; i++) {
    const std::vector<Choice> choices = Look();
    if (std::ranges::any_of(choices, LeadsOn, &Choice::Name)) return;
    if (std::ranges::any_of(choices, IsBattle, &Choice::Name)) {
      _perform("fight 5m");
    } else if (i % 3 == 0) {
      _perform("back");
    } else {
      Press(choices);
    }
    _perform("wait 1s");
  }
  throw Failure("The player is stuck: neither the back key nor the buttons lead to the map");
}

std::vector<Roamer::Choice> Roamer::Look() {
  std::string list = _perform("list");
  if (Has(list, "  ended")) {
    // It was asked whether it wants to leave the game.
    _perform("quit");
    Restart();
    list = _perform("list");
  }
  // Nothing but the line ever goes wrong here.
  if (Has(list, "\"Out of step")) throw Failure("The game blames itself for the line");
  std::vector<Choice> choices;
  std::istringstream lines(list);
  for (std::string line; std::getline(lines, line);) {
    std::istringstream words(line);
    std::string kind;
    Choice choice;
    if (words >> kind >> choice.Point >> choice.Name && kind == "press") choices.push_back(std::move(choice));
  }
  return choices;
}

std::string Roamer::PickPoint() {
  return std::to_string(Pick(1280)) + "," + std::to_string(Pick(720));
}

}  // namespace Walks
