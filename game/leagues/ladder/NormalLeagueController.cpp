#include "game/leagues/ladder/NormalLeagueController.h"

#include "engine/scene/Layers.h"
#include "engine/tween/Tween.h"
#include "engine/ui/TweenPlayer.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/assets/AssetManager.h"
#include "game/events/Dispatch.h"
#include "game/events/ProgressEvents.h"
#include "game/leagues/ladder/LeagueCards.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Leagues {
namespace {

ENGINE_REGISTER([] { Engine::Register<NormalLeagueController>("KT.Leagues.NormalLeagueController"); });

constexpr char kNameParticleGreyLegendary[] = "PFX_League_Legendary_02";
constexpr char kNameParticleLegendary[] = "PFX_League_Legendary";
constexpr char kFlashParticle[] = "PFX_Unlock_League_02";
constexpr Color kSubTitleColor{1, 0xD0 / 255.f, 0x87 / 255.f, 1};
constexpr Color kGrey{0.5f, 0.5f, 0.5f, 1};
constexpr float kTimeToFlashIn = 0.2f;
constexpr float kTimeToFlashOut = 0.1f;
constexpr float kTimeToWaitUntilLeagueFlow = 1;

using ShowType = LeagueCards::ShowType;

}  // namespace

void NormalLeagueController::Init(const LeagueModel& league, LeagueState stateToShow, bool isTrainingLeague) {
  _league = &league;
  ParticleUtils::DownloadParticle(kFlashParticle);
  _containerTitleTraining->SetIsActive(isTrainingLeague);
  _containerTitleNormal->SetIsActive(!isTrainingLeague);
  if (isTrainingLeague) {
    _trainingLeagueName->SetText(
        Localize(league.ThemeNameLeagueKey.empty() ? league.NameLeagueKey : league.ThemeNameLeagueKey));
  } else {
    _leagueName->SetText(Localize(league.ThemeNameLeagueKey));
    _leagueSubName->SetText(Localize(league.NameLeagueKey));
    _trophiesRequired->SetText(std::to_string(league.PromotionTrophies) + "+");
  }

  // A page is used again for other leagues.
  _arena->SetTexture(nullptr);
  AssetManager::GetInstance().DownloadThumbnail(_arena.Get(), league.NameArenaImage);
  const bool isGrey = stateToShow == LeagueState::PRESENT_FAKE || stateToShow == LeagueState::FUTURE;
  ActivateRibbon(!isGrey);
  ActivateAnimations(stateToShow == LeagueState::PRESENT || stateToShow == LeagueState::PRESENT_FAKE);
  if (_legendaryGlow) {
    ShowLegendaryParts();
  } else {
    AssetManager::GetInstance().DownloadThumbnail(_emblem.Get(), league.LeagueLogoBundle, {}, true);
  }
  _cardsGrid->ShowCardLeagues(league, isGrey ? ShowType::DisabledModeNoTxt : ShowType::Leagues);
}

void NormalLeagueController::ShowLegendaryParts() {
  using Model::Game::Leagues::LeagueModelList;
  const bool isGrey = ServiceLocator::GetUserData()->GetCurrentLeagueId() != _league->LeagueIndex;
  _legendaryGlow->SetIsActive(!isGrey);
  _emblem->SetColor((isGrey ? kGrey : Color::White()).WithAlpha(_emblem->GetAlpha()));
  AssetManager::GetInstance().DownloadThumbnail(_emblem.Get(), LeagueModelList::kTextureLegendary, {}, true);

  const std::string name = isGrey ? kNameParticleGreyLegendary : kNameParticleLegendary;
  const auto show = [this, name](const std::string&) {
    if (_legendaryParticle) return;
    _legendaryParticle = ParticleUtils::LoadParticleBundle(name, *_legendaryParticlesContainer,
                                                           Vector3::One(), {}, GetObject()->GetLayer());
  };
  ParticleUtils::DownloadParticle(name, {this, show});
}

void NormalLeagueController::ActivateAnimations(bool activate) {
  _glowActualLeague->SetIsActive(activate);
  for (const auto& tween : _idleAnimations) {
    tween->SetIsEnabled(activate);
    // A title at rest hangs straight.
    if (!activate) tween->Show(0.5f);
  }
}

void NormalLeagueController::ActivateRibbon(bool activate) {
  for (const auto& title : {_containerTitleNormal, _containerTitleTraining}) {
    ServiceLocator::GetGUIController()->ChangeAtlas(*title, !activate);
  }
  _leagueSubName->SetColor(activate ? kSubTitleColor : Color::White());
  _arena->SetColor((activate ? Color::White() : kGrey).WithAlpha(_arena->GetAlpha()));
  if (!_legendaryGlow) _emblem->SetColor((activate ? Color::White() : kGrey).WithAlpha(_emblem->GetAlpha()));
}

void NormalLeagueController::AnimatePromoteLeague(bool showParticles, bool unlockLeague) {
  if (unlockLeague) {
    Events::ReachLeagueNotifyEvent reached;
    reached.League = _league->LeagueIndex;
    Raise(reached);
    RaiseSound("LeagueNodeCompleted");
    if (showParticles) Run(Unlock());
  }
  _cardsGrid->ShowCardsAsType(ShowType::Leagues);
}

Routine NormalLeagueController::Unlock() {
  ParticleUtils::LoadParticleBundle(kFlashParticle, *GetObject(), Vector3::One(), {},
                                    Engine::Layers::Find("UI 3D Front"));
  _whiteFlashSprite->GetObject()->SetIsActive(true);
  const auto flash = Tween::Fade(*_whiteFlashSprite, Engine::Between(0.f, 1.f), {kTimeToFlashIn});
  co_yield flash;
  const auto fade = Tween::Fade(*_whiteFlashSprite, 0.f, {kTimeToFlashOut});
  co_yield fade;
  _whiteFlashSprite->GetObject()->SetIsActive(false);
  co_yield Seconds{kTimeToWaitUntilLeagueFlow};
  // Whoever listens closes the screen, and this object with it.
  Unlocked();
}

}  // namespace KT::Leagues
