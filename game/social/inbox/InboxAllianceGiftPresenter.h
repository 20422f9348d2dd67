#pragma once

#include "engine/ui/layout/Grid.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "game/model/alliances/AllianceGifts.h"
#include "game/social/inbox/GiftArgs.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI {

/// A gift for a mate's progress. It can be claimed while its time runs, and cleared away afterwards. When the
/// time ends before the player's eyes, it claims itself.
class InboxAllianceGiftPresenter final : public BaseViewPresenter {
 public:
  // Without these the buttons do nothing.
  Callback<void(const ClaimGiftsArgs&)> ClaimButtonTouch;
  Callback<void(const ClearGiftsArgs&)> ClearButtonTouch;

  void Init(GiftPtr message);
  /// Shows the state of the gift. Until the buttons may be pressed again, it shows that it waits.
  void ReloadData(bool canPressButton);

  void SpawnParticle();
  /// Those that a claimed gift lists.
  void MoveResourcesToHUD();

  void OnFrame() override { UpdateTime(); }

 private:
  void AwakeEngineMsg() override;
  std::string GetSubject() const;
  void ShowRewards();
  void UpdateTime();
  /// Whether a button may ask for something now; it then waits for the answer.
  bool StartWaiting();
  void Claim();
  void OnButtonClaimTouch();
  void OnButtonClearTouch();

  Vector3 _tickParticleScale{0.1f, 0.1f, 0.5f};
  Ref<Picture> _itemTex;
  Ref<Label> _titleLbl;
  Ref<Label> _descriptionLbl;
  Ref<Label> _timeLbl;
  Ref<SceneObject> _buttonClaim;
  Ref<SceneObject> _buttonClear;
  Ref<SceneObject> _timeWidget;
  Ref<SceneObject> _expiredWidget;
  Ref<Engine::Grid> _gridRewards;
  Ref<SceneObject> _tick;
  Ref<SceneObject> _exclamation;
  Ref<SceneObject> _loadingSpinner;
  Ref<SceneObject> _rewardTemplate;

  GiftPtr _message;
  /// Null for a type that the configuration doesn't know.
  const Model::Game::AllianceGifts::AllianceGiftModel* _giftModel = nullptr;
  bool _canPressButton = true;
  bool _updateTime = false;
  std::int64_t _previousTime = 0;

  BOOST_DESCRIBE_CLASS(InboxAllianceGiftPresenter, (BaseViewPresenter), (), (),
                       (_tickParticleScale, _itemTex, _titleLbl, _descriptionLbl, _timeLbl, _buttonClaim,
                        _buttonClear, _timeWidget, _expiredWidget, _gridRewards, _tick, _exclamation,
                        _loadingSpinner, _rewardTemplate, OnButtonClaimTouch, OnButtonClearTouch))
};

}  // namespace KT::BuildMap::UI
