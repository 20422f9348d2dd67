#include "game/leagues/matchmaking/SearchOpponentViewController.h"

#include "engine/platform/Device.h"
#include "engine/scene/Layers.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "game/assets/AssetManager.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/leagues/matchmaking/SearchCountdown.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/views/BaseViewPresenter.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Leagues {

class SearchOpponentViewPresenter final : public BaseViewPresenter {
 public:
  Event<> CancelButtonTouch;

  void SetCountDown(float estimatedTime, const SearchCountdown::Tuning* tuning) {
    if (!_countdown) _countdown.emplace(_maxEstimatedTime);
    _countdown->Start(estimatedTime, tuning);
  }

  void OnFrame() override {
    if (!_countdown || !_countdown->IsActive()) return;
    _estimatedTime->SetText(Localize("HUD_SEARCH_OPPONENT_ESPECTED_TIME_KEY", _countdown->GetShownSeconds()));
    _countdown->Advance(GetFrameTime());
  }

 private:
  static constexpr char kSparks[] = "PFX_UI_Sparks_01";

  void AwakeEngineMsg() override {
    if (const auto* league = ServiceLocator::GetUserData()->GetCurrentLeague())
      AssetManager::GetInstance().DownloadThumbnail(_arena.Get(), league->NameArenaImage);
    ParticleUtils::DownloadParticle(kSparks, {this, [this](const std::string&) { ShowSparks(); }});
  }
  void ShowSparks() {
    ParticleUtils::LoadParticleBundle(kSparks, *_dummyParticle, Vector3::One(), {},
                                      Engine::Layers::Find("UI 3D Front"));
  }
  void OnCancelButtonTouch() { CancelButtonTouch(); }

  /// Of the league in which the battle will be.
  Ref<Engine::Picture> _arena;
  Ref<Label> _estimatedTime;
  Ref<SceneObject> _dummyParticle;
  float _maxEstimatedTime = 0;
  std::optional<SearchCountdown> _countdown;

  BOOST_DESCRIBE_CLASS(SearchOpponentViewPresenter, (BaseViewPresenter), (), (),
                       (_arena, _estimatedTime, _dummyParticle, _maxEstimatedTime, OnCancelButtonTouch))
};

namespace {

ENGINE_REGISTER([] {
  Engine::Register<SearchOpponentViewPresenter>("KT.BuildMap.UI.Leagues.SearchOpponentViewPresenter");
});

}  // namespace

void SearchOpponentViewController::ShowView() {
  BaseViewController::ShowView();
  _viewPresenter->Show();
}

void SearchOpponentViewController::InitViewData() {
  CleanViewData();
  _viewPresenter = CreateView<SearchOpponentViewPresenter>("BuildMap/GUI/Leagues/KTSearchOpponentView");
  _viewPresenter->CancelButtonTouch.Add({this, &SearchOpponentViewController::OnCancelButtonClicked});
  // A new level may be celebrated over the search, and gives the back key free in the end.
  Listen<Events::UnlockBackButton>(
      {_viewPresenter.Get(), [](const auto&) { Raise(Events::LockBackButton()); }});
  Engine::Device::Get().KeepAwake(true);
}

void SearchOpponentViewController::CleanViewData() {
  Engine::Device::Get().KeepAwake(false);
  if (_viewPresenter) Engine::Destroy(_viewPresenter->GetObject());
}

void SearchOpponentViewController::ShowEstimatedTime(int seconds, const SearchCountdown::Tuning* tuning) {
  if (_viewPresenter) _viewPresenter->SetCountDown(static_cast<float>(seconds), tuning);
}

void SearchOpponentViewController::OnCancelButtonClicked() {
  RaiseButtonSound("Exit");
  Raise(Events::BackButtonClicked());
  CancelAction();
}

}  // namespace KT::BuildMap::UI::Leagues
