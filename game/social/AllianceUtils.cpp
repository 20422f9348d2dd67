#include "game/social/AllianceUtils.h"

#include "engine/scene/World.h"
#include "framework/attributes/AttrDic.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/core/TimeUtils.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "framework/social/chat/ChatMessage.h"
#include "game/commands/PlayerCommands.h"
#include "game/commands/SendNow.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/player/UserData.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/BackendQuery.h"
#include "game/services/backend/HttpRequestFactory.h"
#include "game/services/backend/ILoginService.h"
#include "game/social/model/AllianceTournamentData.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceMember.h"
#include "game/social/service/SocialService.h"
#include "game/ui/presenters/MemberContributionPresenter.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::Utils::AllianceUtils {
namespace {

using Model::Game::AllianceData::AllianceGameData;
using Quarrow::Utils::TimeUtils::GetTimestamp;

constexpr std::int64_t kTournamentLifetime = 30;

/// Outlives the screens. Another alliance's is asked for anew.
struct Tournament {
  static Tournament& Get() { return Engine::World::Get().GetPart<Tournament>(); }
  explicit Tournament(Engine::World&) {}

  TournamentPtr Data;
  std::string AllianceId;
  std::int64_t AskedAt = 0;
  TournamentCallback Loaded;
  Callback<void()> Failed;
};

bool HasPassed(std::int64_t since, const char* setting) {
  return GetTimestamp() - since > GetRules().Globals.GetInt(setting, 86400);
}

/// A reply has its content under "result", and a notification has it at the top: the dictionary must outlive
/// what this gives.
std::shared_ptr<const AttrDic> GetContent(const AttrDic& dic, const char* key = "result") {
  if (dic.Has(key)) return dic.Get(key)->AsDic();
  return {std::shared_ptr<void>(), &dic};
}

void OnTournament(const Quarrow::Network::HttpResponse& response) {
  Tournament& tournament = Tournament::Get();
  const auto reply = BackendQuery::ReadOrNotify(response);
  if (!reply) return tournament.Failed();
  tournament.Data =
      std::make_shared<const Model::Game::AllianceTournamentData::AllianceTournamentData>(*reply->AsDic());

  Model::User::UserData& player = *ServiceLocator::GetUserData();
  const std::string& season = tournament.Data->AllianceSeason.SeasonID;
  if (player.AllianceMilestoneSeasonID != season) {
    player.AllianceMilestoneSeasonTrophiesWon = 0;
    player.AllianceMilestoneSeasonID = season;
  }
  // The callback may ask for the next one.
  const TournamentCallback loaded = tournament.Loaded;
  loaded(tournament.Data);
}

void RequestTournamentQuery() {
  Tournament& tournament = Tournament::Get();
  tournament.Data = nullptr;
  tournament.AllianceId = ServiceLocator::GetSocialService()->GetAllianceId();
  tournament.AskedAt = GetTimestamp();
  auto request = Common::Services::HttpRequestFactory::CreateHttpRequest();
  ServiceLocator::GetLoginService()->BasicSetupHttpRequest(request, "query/alliance.tournament");
  request.SetMethod(Quarrow::Network::HttpRequest::MethodType::GET);
  request.AddParam("user_id", GetUserId());
  ServiceLocator::GetHttpClient()->Send(request, {ServiceLocator::GetUserData().Get(), &OnTournament});
}

}  // namespace

const AllianceGameData& GetRules() {
  return ServiceLocator::GetGameData()->GetAllianceGameData();
}

SocialService& GetSocial() {
  return *ServiceLocator::GetSocialService();
}

std::string GetUnknownName() {
  return Localize(Keys::CHAT_USER_MESSAGE_UNKNOWN_KEY);
}

std::string GetUserId() {
  const auto login = ServiceLocator::GetLoginService();
  const auto* user = login ? login->GetLoggedUser() : nullptr;
  return user ? std::to_string(user->UserId) : std::string();
}

bool HasBeenKicked(const std::string& userId) {
  return userId.empty() || userId == GetUserId();
}

bool IsFull(const KTAlliance& alliance) {
  return std::ssize(alliance.GetMembers()) >= GetRules().GetMaxMembers();
}

int GetSuggestedAllianceLevelForTrophies(int trophies) {
  constexpr int kHighest[] = {400, 800, 1200, 1600, 9999};
  if (trophies < 0 || trophies > 9999) return 0;
  return static_cast<int>(std::ranges::lower_bound(kHighest, trophies) - std::begin(kHighest)) + 1;
}

std::string GetLocalizedMemberRank(int rank) {
  std::string role = GetRules().GetRoleNameById(rank);
  std::ranges::transform(role, role.begin(), [](unsigned char letter) { return std::toupper(letter); });
  return Localize(Keys::HUD_ALLIANCE_PREFIX_MEMBER_KEY + role + Keys::HUD_ALLIANCE_SUFFIX);
}

void ThrowGenericErrorMessage() {
  Notify(Localize("CHAT_ERROR_CONEXION_KEY"));
}

std::string DescribeRefusal(const std::string& error) {
  const std::string text = LocalizeIfKey(error);
  return text == error ? Localize("CHAT_ERROR_CONEXION_KEY") : text;
}

void ThrowInviteNotificationMessage(const Error& e) {
  Notify(e.HasError() ? DescribeRefusal(e.Msg) : Localize("HUD_ALLIANCE_INVITE_SEND_OK_KEY"));
}

std::string AllianceWelcomeTextForMessage(const Quarrow::Social::BaseChatMessage& message) {
  const auto& settings = GetRules().Globals;
  const auto& service = ServiceLocator::GetSocialService();
  const bool isOwn = message.MessageData && message.MessageData->PlayerId == GetUserId();
  const AlliancePtr alliance = isOwn && service ? service->GetAllianceData() : nullptr;
  if (!alliance) return Localize(settings.GetString("UserWelcomeMessage", "HUD_MEMBER_WELCOME_MESSAGE"));
  if (!alliance->Message.empty()) return alliance->Message;
  return Localize(settings.GetString("DefaultAllianceWelcomeMessage", "HUD_ALLIANCE_WELCOME_MESSAGE"));
}

bool HasExpiredRequest(std::int64_t timeStampCandidate) {
  return HasPassed(timeStampCandidate, AllianceGameData::kExpirationTimeToSendJoinRequest);
}

bool HasExpiredGift(std::int64_t timeStampGift) {
  return HasPassed(timeStampGift, AllianceGameData::kGiftDecayTime);
}

ChangedMember ParseChangeMember(const AttrDic& dic) {
  const auto content = GetContent(dic);
  return {content->Get<std::string>("user_id"), content->Get<int>("new_role")};
}

std::string ParseAllianceId(const AttrDic& dic) {
  return GetContent(dic)->Get<std::string>("id");
}

std::string ParseAllianceLongId(const AttrDic& dic) {
  return GetContent(dic)->Get<std::string>("alliance_id");
}

std::string ParseKickMember(const AttrDic& dic) {
  return GetContent(dic)->Get<std::string>("user_id");
}

AllianceEdit ParseEditAlliance(const AttrDic& dic) {
  const auto content = GetContent(dic);
  const auto properties = GetContent(*content, "properties");
  const auto getNumber = [&](const char* key) {
    return properties->Has(key) ? properties->Get<int>(key) : KTAlliance::kInvalidParameter;
  };
  return {.Description = properties->Get<std::string>("description"),
          .Message = properties->Get<std::string>("welcome_message"),
          .Location = properties->Get<std::string>("location"),
          .CountryCode = properties->Get<std::string>("country_code"),
          // At the top of a notification, "type" is the notification's own.
          .TypeAlliance = properties.get() == &dic ? KTAlliance::kInvalidParameter : getNumber("type"),
          .RequiredTrophies = getNumber("minimum_score"),
          .Avatar = getNumber("avatar")};
}

std::int64_t GetFinalChestTime() {
  const auto service = ServiceLocator::GetSocialService();
  const auto* chest = service ? service->GetAllianceChestData() : nullptr;
  return chest ? std::max<std::int64_t>(chest->FinishTime - GetTimestamp(), 0) : 0;
}

std::string GetFinalChestTimeString() {
  return GameTimeUtils::FormatTime(static_cast<float>(GetFinalChestTime()), false);
}

std::string GetFinalCompactChestTimeFormatted() {
  return GameTimeUtils::FormatTimeForChests(static_cast<float>(GetFinalChestTime()));
}

int GetTotalChestContributionsForAlliance() {
  const auto service = ServiceLocator::GetSocialService();
  const AlliancePtr alliance = service ? service->GetAllianceData() : nullptr;
  return alliance ? alliance->TotalDailyContributions : 0;
}

std::vector<MemberItem> GetAllianceChestMembers() {
  std::vector<MemberItem> ranking;
  const AlliancePtr alliance = ServiceLocator::GetSocialService()->GetAllianceData();
  if (!alliance) return ranking;
  const std::string own = GetUserId();
  for (const auto& member : alliance->GetMembers()) {
    const auto* data = member->GetComponent<KTAllianceMemberBasicData>();
    ranking.push_back({.Name = member->GetName().empty() ? member->GetUid() : member->GetName(),
                       .ActualTrophies = member->GetScore(),
                       .ActualQuantity = data ? data->DailyChestContributions : 0,
                       .IsYou = member->GetUid() == own});
  }
  std::ranges::stable_sort(ranking, std::greater(), [](const MemberItem& member) {
    return std::pair(member.ActualQuantity, member.ActualTrophies);
  });
  for (int position = 0; MemberItem & member : ranking) member.Position = ++position;
  return ranking;
}

const TournamentPtr& GetAllianceTournamentData() {
  return Tournament::Get().Data;
}

void RequestAlliancesTournament(TournamentCallback callback, bool forceRequest, Callback<void()> failed) {
  const auto service = ServiceLocator::GetSocialService();
  if (!service || !service->HaveAlliance()) return;
  Tournament& tournament = Tournament::Get();
  tournament.Loaded = std::move(callback);
  tournament.Failed = std::move(failed);
  const std::int64_t now = GetTimestamp();
  const bool isFresh = tournament.Data && tournament.AllianceId == service->GetAllianceId() &&
                       now - tournament.AskedAt <= kTournamentLifetime &&
                       now < tournament.Data->AllianceSeason.SeasonEnd;
  if (forceRequest || !isFresh) return RequestTournamentQuery();
  const TournamentCallback loaded = tournament.Loaded;
  loaded(tournament.Data);
}

void RequestForceEndSeasonCommand(const std::string& seasonId,
                                  Quarrow::ServerSync::CommandCallback forceSeasonEnd) {
  if (seasonId.empty()) return;
  const auto* user = Engine::Require(ServiceLocator::GetLoginService()->GetLoggedUser());
  Commands::SendNow(Commands::ForceSeasonEndCommand(seasonId, static_cast<std::int64_t>(user->UserId)),
                    std::move(forceSeasonEnd));
}

}  // namespace KT::Utils::AllianceUtils
