#include "game/battle/screen/hud/ZIZEmotesViewPresenter.h"

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

constexpr std::array kPictures{"ic-emote-cry", "ic-emote-laugh", "ic-emote-ok", "ic-emote-angry"};
constexpr float kBubbleTime = 2;
constexpr char kBubbleRoutine[] = "bubble";

ENGINE_REGISTER([] {
  Engine::Register<ZIZEmoteCardViewPresenter>("KT.BuildMap.UI.ZIZ.ZIZEmoteCardViewPresenter");
  Engine::Register<ZIZEmotesViewPresenter>("KT.BuildMap.UI.ZIZ.ZIZEmotesViewPresenter");
});

Routine ShowForAWhile(Ref<BaseViewPresenter> bubble) {
  bubble->Show();
  co_yield Seconds{kBubbleTime};
  bubble->Hide();
}

}  // namespace

void ZIZEmoteCardViewPresenter::SetEmote(int emoteIndex) {
  if (emoteIndex < 0 || emoteIndex >= static_cast<int>(EmoteType::COUNT)) return;
  const int phrase = emoteIndex - static_cast<int>(EmoteType::TEXT_1) + 1;
  _emoteLabel->GetObject()->SetIsActive(phrase > 0);
  _emoteSprite->GetObject()->SetIsActive(phrase <= 0);
  if (phrase > 0) return _emoteLabel->SetText(Localize("HUD_BATTLE_EMOTE_TEXT_" + std::to_string(phrase)));
  _emoteSprite->SetSprite(Engine::At(kPictures, emoteIndex));
  _emoteSprite->TakeNaturalSize();
}

void ZIZEmoteCardViewPresenter::OnButtonTouch() {
  Events::EmotesTouch touch;
  touch.EmoteIndex = static_cast<int>(_emoteType);
  Raise(touch);
}

void ZIZEmotesViewPresenter::Initialize() {
  ShowEmotesPanel(false);
  _playerEmoteCard->Hide();
  _enemyEmoteCard->Hide();
}

void ZIZEmotesViewPresenter::ShowEmotesPanel(bool active) {
  _isActive = active;
  _emotesPanel->SetIsActive(active);
  const auto setShown =
      active ? &BaseViewPresenter::ShowWithoutTransition : &BaseViewPresenter::HideWithoutTransition;
  (this->*setShown)();
  for (const Ref<BaseViewPresenter>& button : GetChildPresenters()) ((*button).*setShown)();
}

void ZIZEmotesViewPresenter::ShowEmote(ZIZEmoteCardViewPresenter& bubble, int emoteIndex) {
  bubble.SetEmote(emoteIndex);
  bubble.StopRoutines(kBubbleRoutine);
  bubble.Hide();
  bubble.Run(ShowForAWhile(&bubble), kBubbleRoutine);
}

}  // namespace KT::BuildMap::UI::ZIZ
