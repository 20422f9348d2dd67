#include "game/services/backend/BackendGameStateProvider.h"

#include "engine/scene/Park.h"
#include "framework/attributes/StreamReaderExtensions.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/events/EventDispatcher.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/sync/ICommandQueue.h"
#include "framework/sync/StandardCommands.h"
#include "game/events/AppEvents.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/Stats.h"
#include "game/player/saved/UnknownParts.h"
#include "game/player/saved/UserDataAttrConverter.h"
#include "game/player/saved/UserDataParser.h"
#include "game/player/shop/ShopOffersUtils.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/HttpRequestFactory.h"
#include "game/services/backend/ILoginService.h"
#include "game/services/backend/SeasonWatcher.h"

namespace KT::Common::Services::Providers {
namespace {

using ::Game::Model::Tournaments::SeasonWatcher;
using Quarrow::Attributes::IStreamReader;
using Quarrow::Attributes::StreamToken;
using Quarrow::ScriptEvents::EventDispatcher;
using Element = Events::ParsingEvent::ParsedElement;

template <class ParsingEvent>
void Announce(EventDispatcher& dispatcher, Element element) {
  ParsingEvent event;
  event.Element = element;
  dispatcher.Raise(event);
}

std::shared_ptr<Quarrow::Attributes::AttrDic> ReadElement(EventDispatcher& dispatcher, IStreamReader& reader,
                                                          Element element) {
  Announce<Events::StartParsingEvent>(dispatcher, element);
  const auto value = ParseElement(reader);
  Announce<Events::EndParsingEvent>(dispatcher, element);
  return value ? value->AsDic() : nullptr;
}

}  // namespace

/// What one document gave. Later members point into earlier ones, and go before them.
struct BackendGameStateProvider::State {
  explicit State(EventDispatcher& dispatcher) : Player(Make<UserData>(Configuration, dispatcher)) {}

  GameData Configuration;
  std::shared_ptr<UserData> Player;
  Owned<SeasonWatcher> Season;
  Provided<GameData> ProvidedConfiguration{&Configuration};
  Provided<UserData> ProvidedPlayer{Player.get()};
  /// Once the player is loaded.
  std::optional<Model::Persistence::UnknownParts> Unknown;

  // The members that are applied when the whole document has been read.
  std::shared_ptr<AttrDic> User;
  std::shared_ptr<AttrDic> Alliance;
  std::shared_ptr<AttrDic> Donations;
  std::shared_ptr<AttrDic> Offers;
  std::shared_ptr<Attr> Chests = Make<AttrDic>();
  std::string League;
  std::string MaxLeague;
  std::string AllianceId;
  int Trophies = 0;
  int MaxLeagueStep = 0;
  int ExtraMana = 0;
};

BackendGameStateProvider::BackendGameStateProvider(EventDispatcher& eventDispatcher,
                                                   ILoginService& loginService,
                                                   Quarrow::ServerSync::ICommandQueue& commandQueue,
                                                   Quarrow::Network::IHttpClient& httpClient,
                                                   Quarrow::Hardware::IDeviceInfo& deviceInfo)
    : _eventDispatcher(eventDispatcher),
      _loginService(loginService),
      _commandQueue(commandQueue),
      _httpClient(httpClient),
      _deviceInfo(deviceInfo) {
  using Quarrow::ServerSync::CommandQueueErrorType;
  MakeState();
  commandQueue.GeneralError.Add({this, [this](CommandQueueErrorType type, const auto&) {
                                   (type == CommandQueueErrorType::SessionLost ? GameStateDataChanged
                                                                               : GameStateSyncError)();
                                 }});
  commandQueue.CommandError.Add({this, [this](const auto&...) { GameStateSyncError(); }});
  commandQueue.SyncChange.Add({this, [this] { GameStateSyncChange(_commandQueue.IsSynced()); }});
  commandQueue.SetAutoSync({this, &BackendGameStateProvider::GetSerializedUserData});
}

BackendGameStateProvider::~BackendGameStateProvider() = default;

void BackendGameStateProvider::MakeState() {
  if (_state) _state->Season.Reset();
  Engine::Park(std::exchange(_state, std::make_shared<State>(_eventDispatcher)));
}

Model::Game::GameData& BackendGameStateProvider::GetGameData() const {
  return _state->Configuration;
}

Model::User::UserData& BackendGameStateProvider::GetUserData() const {
  return *_state->Player;
}

void BackendGameStateProvider::ProvideUserData() {
  _state->ProvidedPlayer.Reset(_state->Player.get());
}

const std::string& BackendGameStateProvider::GetAllianceId() const {
  return _state->AllianceId;
}

// ---- reading ----

bool BackendGameStateProvider::LoadGameState(IStreamReader& reader) {
  if (std::exchange(_stage, Stage::Reading) != Stage::Empty) MakeState();
  if (reader.GetToken() != StreamToken::ObjectStart) {
    SkipElement(reader);
    GameStateParsingError({true, "Invalid json format"});
    return false;
  }
  while (reader.Read() && reader.GetToken() != StreamToken::ObjectEnd) {
    if (reader.GetToken() != StreamToken::PropertyName)
      throw Engine::InvalidOperationError("Trying to parse object without property name.");
    const std::string name = GetStringValue(reader);
    reader.Read();
    if (!ReadMember(name, reader)) return false;
  }
  if (reader.GetToken() != StreamToken::ObjectEnd) {
    GameStateParsingError({false, "The document is cut off"});
    return false;
  }
  if (!_state->User) {
    GameStateParsingError({false, "The document holds no player"});
    return false;
  }
  if (!Try(false, [this] { ApplyUserData(); })) return false;
  // The saved game knows best which donations it holds.
  if (_state->Donations && _state->User->ContainsKey("UnconfirmedCards"))
    _state->Donations->Set("credited", _state->User->Get("UnconfirmedCards"));
  _state->User = nullptr;
  _stage = Stage::Loaded;
  Engine::Park(std::exchange(_announced, _state));
  AllianceDataRead(_state->Alliance, _state->Donations, _state->ExtraMana);
  if (_state->Offers)
    Shop::Offers::Utils::ShopOffersUtils::ResponseRefreshOffers(GetUserData(), _state->Offers, {}, {}, true);
  GameStateLoaded();
  return true;
}

bool BackendGameStateProvider::ReadMember(const std::string& name, IStreamReader& reader) {
  State& state = *_state;
  if (name == "config") return Try(true, [&] { ReadConfiguration(reader); });
  if (name == "user") return Try(false, [&] { ReadUser(reader); });

  if (name == "msgs") {
    ReadElement(_eventDispatcher, reader, Element::MsgsAttr);
  } else if (name == "alliance") {
    state.Alliance = ReadElement(_eventDispatcher, reader, Element::AllianceAttr);
  } else if (name == "donations") {
    state.Donations = ReadElement(_eventDispatcher, reader, Element::CardsInBox);
  } else if (name == "offers") {
    state.Offers = ReadElement(_eventDispatcher, reader, Element::Offers);
  } else if (name == "chests") {
    if (auto chests = ParseElement(reader)) state.Chests = std::move(chests);
  } else if (name == "season") {
    if (const auto season = ParseElement(reader)) state.Season.Make(*season->AsDic(), *state.Player);
  } else {
    if (name == "trophies") state.Trophies = GetIntValue(reader);
    if (name == "league") state.League = GetStringValue(reader);
    if (name == "max_league_reached") state.MaxLeague = GetStringValue(reader);
    if (name == "league_step") state.MaxLeagueStep = GetIntValue(reader);
    if (name == "alliance_id") state.AllianceId = GetStringValue(reader);
    if (name == "extra_mana") state.ExtraMana = GetIntValue(reader);
    SkipElement(reader);
  }
  return true;
}

void BackendGameStateProvider::ReadConfiguration(IStreamReader& reader) {
  Announce<Events::StartParsingEvent>(_eventDispatcher, Element::GameData);
  GetGameData().Load(reader, GetShortVersion());
  Announce<Events::EndParsingEvent>(_eventDispatcher, Element::GameData);
  _eventDispatcher.Raise(Events::GameDataLoadedEvent());
  ServiceLocator::GetAppEvents()->TriggerGameWasLoaded();
}

void BackendGameStateProvider::ReadUser(IStreamReader& reader) {
  Announce<Events::StartParsingEvent>(_eventDispatcher, Element::UserDataAttr);
  _state->User = Model::Persistence::Parsers::UserDataParsers::UserDataParser::ReadDictionary(reader);
  Announce<Events::EndParsingEvent>(_eventDispatcher, Element::UserDataAttr);
}

void BackendGameStateProvider::StopSaving() {
  // A battle has switched the automatic saves off.
  if (HasLoadedPlayer() && GetUserData().IsMainTutorialCompleted()) _commandQueue.SetAutoSyncEnabled(true);
  // The queue's farewell comes after the clean-up, and still asks for the state.
  _commandQueue.SetAutoSync({this, [last = GetSerializedUserData()] { return last; }});
  _stage = Stage::Stopped;
}

void BackendGameStateProvider::ApplyUserData() {
  const State& state = *_state;
  UserData& player = *state.Player;
  Announce<Events::StartParsingEvent>(_eventDispatcher, Element::UserData);
  player.Load(*state.User);
  _state->Unknown.emplace(state.Configuration, *state.User,
                          *Model::Persistence::AttrConverters::UserDataAttrConverter::ToAttr(player));

  const auto& leagues = state.Configuration.GetLeagues();
  const bool isTrained = player.IsBattleTrainingFinished();
  const auto* current =
      isTrained ? leagues.GetLeagueForName(state.League, state.Trophies) : leagues.GetTrainingLeagueModel();
  const auto* highest = leagues.GetLeagueForName(state.MaxLeague, state.Trophies);
  player.SetCurrentLeagueId(Engine::Require(current)->LeagueIndex);
  player.SetHighestLeagueId(std::max(Engine::Require(highest)->LeagueIndex, current->LeagueIndex));
  player.UpdateChestModel();
  player.SetCurrentLeagueRankingId(state.MaxLeagueStep);
  if (!player.IsMainTutorialCompleted()) player.LeaguesReached.clear();
  player.ComingFromBattle = UserData::ComingFromScene::None;
  player.LeagueAnimationToPerform = UserData::LeagueAnimation::None;
  player.SetTrophies(isTrained ? state.Trophies : 0);
  player.ExtraMana = state.ExtraMana;
  player.ParseChests(*state.Chests);
  if (!player.IsMainTutorialCompleted()) {
    // The lesson that was interrupted begins anew, with its chest locked.
    for (const auto& chest : player.GetChests().GetTreasureChests()) chest->OpensAtTS = -1;
  }

  const LoggedUserData& logged = *Engine::Require(_loginService.GetLoggedUser());
  player.GetCity().GetStats().PayCategory = logged.UserImportance;
  player.SetId(std::to_string(logged.UserId));
  player.GetCity().GetStats().Cheat = logged.Cheat;
  player.SetClientVersion(GetShortVersion());
  player.SetCountryCode(logged.CountryCode);
  player.SetItinerantCountryCode(logged.ItinerantCountryCode);
  if (player.IsFirstLoad) player.SetClientFirstLoadVersion(player.GetClientCurrentVersion());
  Announce<Events::EndParsingEvent>(_eventDispatcher, Element::UserData);
}

bool BackendGameStateProvider::Try(bool isGameData, const std::function<void()>& step) {
  try {
    step();
    return true;
  } catch (const std::exception& failure) {
    GameStateParsingError({isGameData, failure.what()});
    return false;
  }
}

std::string BackendGameStateProvider::GetShortVersion() const {
  return Engine::Require(_deviceInfo.GetAppInfo())->GetShortVersion();
}

// ---- saving ----

std::shared_ptr<Quarrow::Attributes::Attr> BackendGameStateProvider::GetSerializedUserData() const {
  if (!HasLoadedPlayer() || GetUserData().IsChanging()) return nullptr;
  const auto saved = Model::Persistence::AttrConverters::UserDataAttrConverter::ToAttr(GetUserData());
  _state->Unknown->AddTo(*saved);
  return saved;
}

bool BackendGameStateProvider::SaveUserData(Callback<void()> onFinishedCallback) {
  if (HasLoadedPlayer() && GetUserData().IsMainTutorialCompleted()) {
    const bool isVisiting = ServiceLocator::GetUserData().Get() != &GetUserData();
    if (isVisiting) return false;
    const auto* network = _deviceInfo.GetNetworkInfo();
    if (!network || network->GetConnectivity() != Quarrow::Hardware::INetworkInfoStatus::NotReachable) {
      ForceSaveUserData(std::move(onFinishedCallback));
      return true;
    }
  }
  onFinishedCallback();
  return false;
}

void BackendGameStateProvider::ForceSaveUserData(Callback<void()> callback) {
  const auto data = GetSerializedUserData();
  if (!data) return callback();
  _commandQueue.Add(Quarrow::ServerSync::SyncCommand(data));
  _commandQueue.Flush(std::move(callback));
  _commandQueue.Send();
  // The training goes on from its last lesson, also when the line is dead and the player closes the game.
  if (!GetUserData().IsMainTutorialCompleted()) _commandQueue.KeepUnanswered();
}

// ---- other players ----

void BackendGameStateProvider::ResetGameState() {
  _loginService.ClearUser();
  ServiceLocator::GetAppEvents()->TriggerGameWillRestart();
}

void BackendGameStateProvider::LoadUserDataFromPlayerWithUserId(std::int64_t userIdToCopy,
                                                                Callback<void()> onFinishedCallback) {
  using Quarrow::Network::HttpRequest;
  const LoggedUserData& logged = *Engine::Require(_loginService.GetLoggedUser());
  const std::string path = Quarrow::Utils::Format("copy/from/{0}/to/{1}", userIdToCopy, logged.UserId);
  HttpRequest request = HttpRequestFactory::CreateHttpRequest(
      _loginService.GetQuarrowLogin().GetBaseUrl() + path, HttpRequest::MethodType::POST);
  request.AddQueryParam("sessionId", logged.SessionId);
  _httpClient.Send(std::move(request), {this, [onFinishedCallback](const auto& response) {
                                          if (!response.HasError()) onFinishedCallback();
                                        }});
}

}  // namespace KT::Common::Services::Providers
