#include "tests/walks/runner/Lines.h"

namespace Walks {
namespace {

using Quality = Testing::Line::Quality;

constexpr double kKilobyte = 1000;
constexpr int kUsualPage = 200;

/// Delays are for one way.
const std::map<std::string, Quality> kEverydayLines = {
    {"direct", {}},
    {"home", {.Delay = 0.01, .Jitter = 0.005, .Down = 5000 * kKilobyte, .Up = 1000 * kKilobyte}},
    {"mobile", {.Delay = 0.07, .Jitter = 0.01, .Down = 200 * kKilobyte, .Up = 94 * kKilobyte}},
    {"edge", {.Delay = 0.2, .Jitter = 0.1, .Down = 20 * kKilobyte, .Up = 20 * kKilobyte, .Loss = 0.02}},
    {"hotel", {.CarriesDatagrams = false}}};

/// "delay=0.1s", "loss=5%", "down=50".
void Tune(Quality& quality, const std::string& word) {
  const std::size_t equals = word.find('=');
  const std::string name = word.substr(0, equals), value = equals == word.npos ? "" : word.substr(equals + 1);
  if (name == "delay" || name == "jitter") {
    (name == "delay" ? quality.Delay : quality.Jitter) = Act("line " + value).GetSeconds(0) / 2;
  } else if (name == "down" || name == "up") {
    (name == "down" ? quality.Down : quality.Up) = Act("line " + value).GetNumber(0) * kKilobyte;
  } else if (name == "loss" && value.ends_with('%')) {
    quality.Loss = Act("line " + value.substr(0, value.size() - 1)).GetNumber(0) / 100;
  } else {
    throw Failure("\"" + word + "\" isn't delay=0.1s, jitter=0.1s, down=200, up=90 or loss=2%");
  }
}

std::string Describe(const Testing::Line::Traffic& traffic) {
  const auto show = [](auto number, const char* unit) { return std::to_string(number) + unit; };
  return "  " + show(traffic.Down, " bytes down, ") + show(traffic.Up, " bytes up, ") +
         show(traffic.Requests, " requests on ") + show(traffic.Connections, " connections, ") +
         show(traffic.Datagrams, " datagrams\n");
}

}  // namespace

Lines::Entry& Lines::Get(const std::string& player) {
  std::unique_ptr<Entry>& entry = _lines[player];
  if (!entry) {
    entry.reset(new Entry{Testing::Line(_webPort, _datagramPort)});
    entry->Link.SetIsOpen(_areOpen);
  }
  return *entry;
}

std::string Lines::GetUrl(const std::string& player) {
  const Entry& entry = Get(player);
  return "http://" + (entry.IsChosen ? "backend.test" : entry.Link.GetHost()) + ":" +
         std::to_string(_webPort) + "/";
}

std::string Lines::Change(const std::string& player, const Act& act, double now) {
  auto& [link, isChosen, areNamesSilent] = Get(player);
  if (act.GetCount() == 0) return Describe(link.TakeTraffic());
  isChosen = true;
  const std::string& what = act[0];
  if (what == "dead") {
    link.SetIsDeadUntil(now + act.GetSeconds(1));
  } else if (what == "moved") {
    link.Move();
  } else if (what == "page") {
    link.Move();
    link.PageStatus = act.GetCount() > 1 ? static_cast<int>(act.GetNumber(1)) : kUsualPage;
    link.PageText = act.GetCount() > 2 ? act[2] : "";
  } else if (what == "nameless") {
    areNamesSilent = true;
  } else {
    const auto everyday = kEverydayLines.find(what);
    if (everyday != kEverydayLines.end()) link.Is = everyday->second;
    for (std::size_t i = everyday != kEverydayLines.end() ? 1 : 0; i < act.GetCount(); i++)
      Tune(link.Is, act[i]);
    link.PageStatus = 0;
    areNamesSilent = false;
    link.SetIsDeadUntil(now);
  }
  return {};
}

void Lines::SetAreOpen(bool areOpen) {
  _areOpen = areOpen;
  for (const auto& [player, entry] : _lines) entry->Link.SetIsOpen(areOpen);
}

bool Lines::Poll(double now) {
  bool hasMoved = false;
  for (const auto& [player, entry] : _lines) hasMoved |= entry->Link.Poll(now);
  return hasMoved;
}

}  // namespace Walks
