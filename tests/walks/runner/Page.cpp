#include "tests/walks/runner/Page.h"

#include <regex>

#include "engine/ui/text/Label.h"
#include "game/ui/lists/UIWrapGrid.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"
#include "tests/walks/runner/Sight.h"

namespace Walks {
namespace {

using namespace Engine;

struct Kind {
  /// What is seen while it is open, and all of it.
  const char* Sign;
  const char* Whole;
  std::vector<std::string> Way;
  /// Parts that say something else each time: what is new, where a list stands, what mates give in the course
  /// of minutes, or how the whole world does.
  std::vector<std::string> Changing = {};
};

/// Those that lie over others come first.
const std::vector<Kind>& GetKinds() {
  static const std::vector<Kind> kinds = {
      {"PopupInboxView/window",
       "PopupInboxView",
       {"PopupInboxView/Close", "InboxBtn"},
       {"badge", "newBadge"}},
      {"PopupLeaderboardsView/window",
       "PopupLeaderboardsView",
       {"PopupLeaderboardsView/Close", "LeaderboardsBtn"},
       {"list", "ownRow", "podium"}},
      {"backgroundView/tournament", "KTAllianceView", {"allianceTournament"}},
      {"beside/lobby", "KTAllianceView", {"allianceInfo"}},
      {"members/gridMemberList", "KTAllianceView", {"allianceMember"}},
      {"beside/gifts", "KTAllianceView", {"giftsTab"}},
      {"LeagueNRewardsView/leagues",
       "LeagueNRewardsView",
       {"LeagueNRewardsView/Close", "ZIZButton"},
       {"news", "ready"}},
      {"ChatPanel/chatContainer",
       "ChatPanel",
       {"ChatButton", "ChatButton"},
       {"newMessageContainer", "pendingNotificationContainer", "received", "amountCardsUser"}}};
  return kinds;
}

bool IsSeen(const Kind& kind) {
  const auto isSeen = [](const SceneObject* object) { return Sight::IsVisible(*object); };
  return std::ranges::any_of(Sight::Find(kind.Sign), isSeen);
}

bool IsInSight(const Kind& kind) {
  const auto isReached = [](const SceneObject* object) { return Sight::AimAt(*object).Obstacle.empty(); };
  const Kind& chat = GetKinds().back();
  // An open chat covers the buttons that lead back.
  return IsSeen(kind) && (&kind == &chat || !IsSeen(chat)) &&
         std::ranges::any_of(Sight::Find(kind.Way.front()), isReached);
}

std::string WithoutTimes(const std::string& text) {
  using namespace KT::Utils::GameTimeUtils;
  static const std::string unit = "\\d+(" + GetDayKey() + '|' + GetHourKey() + '|' + GetMinuteKey() + '|' +
                                  GetSecondKey() + '|' + KT::Localize("CHAT_USER_MESSAGE_MIN_KEY") +
                                  ")(?![a-z])";
  static const std::string time = unit + "( ?" + unit + ")*";
  static const std::regex times(KT::Localize("CHAT_USER_MESSAGE_AGO_1ARG_KEY", time) + '|' + time +
                                "|\\b\\d+(:\\d\\d)+\\b");
  return std::regex_replace(text, times, "");
}

void CollectTexts(const SceneObject& object, const std::vector<std::string>& changing,
                  std::vector<std::string>& texts) {
  if (!object.IsActive() || std::ranges::find(changing, object.GetName()) != changing.end()) return;
  const Label* label = object.Get<Label>();
  if (label && label->IsRunning() && label->GetShownAlpha() >= Sight::kFaintest) {
    const std::string text = WithoutTimes(Sight::GetShownText(*label));
    if (text.find_first_not_of(' ') != text.npos) texts.push_back(text);
  }
  std::vector<SceneObject*> children = object.GetChildren();
  if (const auto* list = object.Get<KT::UIWrapGrid>())
    std::ranges::sort(children, {}, [list](const auto* item) { return list->GetIndexForElement(*item); });
  for (const SceneObject* child : children) CollectTexts(*child, changing, texts);
}

}  // namespace

Page::Page(std::string name, std::vector<std::string> way, std::vector<std::string> changing)
    : _name(std::move(name)), _way(std::move(way)), _changing(std::move(changing)) {
  // A popup opens with its first tabs.
  for (const SceneObject* mark : Sight::Find(_name + "/mark")) {
    const auto* caption = mark->GetParent()->FindBelow<Label>();
    if (caption && Sight::IsVisible(*mark)) _way.push_back(_name + "/" + Sight::GetShownText(*caption));
  }
}

std::optional<Page> Page::FindInSight() {
  const auto found = std::ranges::find_if(GetKinds(), IsInSight);
  return found == GetKinds().end() ? std::nullopt
                                   : std::optional(Page(found->Whole, found->Way, found->Changing));
}

void Page::Rewind() const {
  for (const SceneObject* whole : Sight::Find(_name)) {
    for (KT::UIWrapGrid* list : whole->FindAllBelow<KT::UIWrapGrid>()) {
      list->ScrollToElement(0);
      list->UpdateGrid();
    }
  }
}

std::vector<std::string> Page::Read() const {
  std::vector<std::string> texts;
  for (const SceneObject* whole : Sight::Find(_name)) CollectTexts(*whole, _changing, texts);
  return texts;
}

}  // namespace Walks
