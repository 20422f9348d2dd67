/*
 * Keeps a small stored record of the player's answers and of the prompts shown in the current day,
 * and uses it to decide whether to ask again. A request passes through the day reset, the earlier
 * answer, the number of chests, the daily limit and the network before the popup is shown. The
 * popup's answer comes back through OnRequestResult. Nothing from the record is cached: each read
 * loads it and each change saves it whole.
 */
#include "game/services/prompts/KTActiveNotifications.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/storage/AttrStorages.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/core/text/Format.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"

namespace KT::Common::Services {
namespace {

namespace TimeUtils = Quarrow::Utils::TimeUtils;
using Quarrow::Attributes::AttrDic;
using Quarrow::Rating::RateRequestResult;

// The members of the stored record.
constexpr const char* kAccepted = "AcceptPushNotificationKey";
constexpr const char* kDelayed = "DelayedPushNotificationKey";
constexpr const char* kDeclined = "DeclinePushNotificationKey";
constexpr const char* kPromptsOfTheDay = "PushNotificationPromptsLastDay";
constexpr const char* kStartOfTheDay = "PushNotificationDateStartLastDayKey";
// These texts are the names in saved records. If one changes, the value saved under the old name
// is no longer found.
constexpr const char* kChestOpened = "ChestOpenendKey";

constexpr double kDayInSeconds = 86400;

}  // namespace

void KTActiveNotifications::Init(const Model::Game::GameData& gameData) {
  // Replaces the default of no limit, so the daily limit holds only after this call.
  MaxPromptsPerDay = 3;
  PushNotificationStartChestNumber = gameData.GetGlobals().GetInt("BattlesWonToNotificationPermissions", 4);
}

void KTActiveNotifications::SetGUI(std::shared_ptr<Quarrow::Rating::IAppRaterGUI> gui) {
  // Compares the old popup with the new one while storing it, so setting the same popup again
  // doesn't hook it up twice. Null just detaches.
  if (std::exchange(_gui, gui) != gui && gui) gui->SetAppRater(this);
}

// ---- asking ----

void KTActiveNotifications::RequestPrompt(bool canPrompt) {
  // Done even when prompting isn't allowed, so that the first day starts with the first request.
  if (!HasInfo()) ResetStatistics();
  if (canPrompt && PushNotificationsConditionsHaveBeenMet() && IsConnectedToNetwork()) ShowRateView();
}

bool KTActiveNotifications::PushNotificationsConditionsHaveBeenMet() {
  CheckDayReset();
  // Only a yes ends the asking; a delay or a refusal doesn't count here.
  if (HasActiveNofitications()) return false;
  // With a start number of 4, three opened chests are too few and the fourth is enough.
  if (GetChestOpenedNumber && GetChestOpenedNumber() < PushNotificationStartChestNumber) return false;
  // With a limit of 3, counts of 0, 1 and 2 let a prompt through and 3 doesn't.
  return MaxPromptsPerDay < 0 || LoadInfo()->Get<int>(kPromptsOfTheDay) < MaxPromptsPerDay;
}

bool KTActiveNotifications::IsConnectedToNetwork() const {
  using Status = Quarrow::Hardware::INetworkInfoStatus;
  const auto* network = _deviceInfo.GetNetworkInfo();
  // A device without network information is treated as offline, like one whose status is unknown.
  const Status status = network ? network->GetConnectivity() : Status::Unknown;
  return status != Status::NotReachable && status != Status::Unknown;
}

void KTActiveNotifications::ShowRateView() {
  // Counted only if the popup reports that it was shown, so a missing or refusing popup uses up
  // none of the day's prompts.
  if (_gui && _gui->Show(true)) Store(kPromptsOfTheDay, LoadInfo()->Get<int>(kPromptsOfTheDay) + 1);
}

void KTActiveNotifications::OnRequestResult(RateRequestResult result) {
  // Returns early, leaving the other two flags as they were. Likewise, a later delay or refusal
  // doesn't clear a stored yes.
  if (result == RateRequestResult::Accept) return Store(kAccepted, true);
  Store(kDelayed, result == RateRequestResult::Delay);
  Store(kDeclined, result == RateRequestResult::Decline);
}

void KTActiveNotifications::ForceNotificationType(bool isHatching) {
  OnRequestResult(isHatching ? RateRequestResult::Delay : RateRequestResult::Decline);
}

// ---- the record ----

bool KTActiveNotifications::HasInfo() const {
  return _storage.Has(PushNotificationInfoKey);
}

// Never returns null, so callers can read from the result at once. A missing record and a damaged
// one both come back as an empty dictionary.
std::shared_ptr<AttrDic> KTActiveNotifications::LoadInfo() const {
  try {
    if (const auto info = _storage.Load(PushNotificationInfoKey)) return info->AsDic();
  } catch (const Engine::FormatError&) {
    // A damaged record costs the player a question or two more.
  }
  return Engine::Make<AttrDic>();
}

template <class T>
void KTActiveNotifications::Store(const char* member, T value) {
  // The whole record is loaded and saved again so that the other members survive. After a damaged
  // record, the new one holds just this member.
  const auto info = LoadInfo();
  info->SetValue(member, value);
  _storage.Save(PushNotificationInfoKey, *info);
}

bool KTActiveNotifications::HasActiveNofitications() const {
  return LoadInfo()->Get<bool>(kAccepted);
}

void KTActiveNotifications::ChestOpenend() {
  // Only the first call writes to the storage.
  if (!ChestHasBeenOpened()) Store(kChestOpened, true);
}

bool KTActiveNotifications::ChestHasBeenOpened() const {
  return LoadInfo()->Get<bool>(kChestOpened);
}

void KTActiveNotifications::CheckDayReset() {
  // The day runs from its stored start, not from midnight. If it began at 1000000, a check at
  // 1086400 changes nothing, while one at 1086401 clears the count and starts the new day at that
  // moment.
  if (!HasInfo() ||
      TimeUtils::GetTimestampDouble() - LoadInfo()->Get<double>(kStartOfTheDay) <= kDayInSeconds)
    return;
  Store(kPromptsOfTheDay, 0);
  Store(kStartOfTheDay, TimeUtils::GetTimestamp());
}

void KTActiveNotifications::ResetStatistics() {
  // Built from an empty dictionary and not through Store, so one save is enough, and the
  // opened-chest flag goes too.
  AttrDic info;
  for (const char* answer : {kAccepted, kDelayed, kDeclined}) info.SetValue(answer, false);
  info.SetValue(kPromptsOfTheDay, 0);
  info.SetValue(kStartOfTheDay, TimeUtils::GetTimestampDouble());
  _storage.Save(PushNotificationInfoKey, info);
}

void KTActiveNotifications::RemoveKeys() {
  // The first key takes the whole record with its members; the others are removed as separate keys
  // of the storage.
  for (const char* key : {PushNotificationInfoKey, kAccepted, kDelayed, kDeclined, kPromptsOfTheDay,
                          kStartOfTheDay, kChestOpened})
    _storage.Remove(key);
}

std::string KTActiveNotifications::ToString() const {
  return Quarrow::Utils::Format("Config:\nMaxPromptsPerDay={0}]\nStatistics:[{1}]", MaxPromptsPerDay,
                                *LoadInfo());
}

}  // namespace KT::Common::Services
