#pragma once

#include "game/model/resources/Resource.h"
#include "game/ui/cards/ReplicatorWidget.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::Common::UI::Popups::Presenters {

/// What a node of a quest pays: a picture or a chest, with the amount, and the stars of a card.
class QuestNodeReward final : public Component {
 public:
  using Rarity = Model::Game::Dragons::DragonTypes::Rarity;

  /// The chest's model arrives later. `activeDummy` says whether its place is in view.
  void Show(const Model::Game::Resource& reward, bool activeDummy);
  void ShowRarity(Rarity rarity);
  /// Null for a reward without a model.
  SceneObject* GetModel3DObject() const { return _model3DObject.Get(); }

 private:
  Ref<Picture> _resourceTexture;
  Ref<Label> _resourceLabel;
  Ref<SceneObject> _chest3DDummy;
  Ref<RarityIconReplicatorWidget> _dragonStars;
  Ref<SceneObject> _model3DObject;

  BOOST_DESCRIBE_CLASS(QuestNodeReward, (), (), (),
                       (_resourceTexture, _resourceLabel, _chest3DDummy, _dragonStars))
};

/// One node on the path of a quest. Its owner tells it what to show.
class PopupWidgetQuestNodeGoal final : public BaseViewPresenter {
 public:
  Label& GetDifficultyLabel() const { return *_difficultyLabel; }
  QuestNodeReward& GetReward() const { return *_reward; }
  QuestNodeReward& GetReward2() const { return *_reward2; }

  void SetIsGoalEnabled(bool isEnabled);
  void SetLock() { SetIsGoalEnabled(false); }
  void SetTick(bool active);
  void SetIsCurrent(bool isCurrent);
  /// Colours the background too, so it comes before `SetIsCurrent`.
  void SetIsCompleted(bool isCompleted);
  /// Either may be null, which leaves its place as it is.
  void SetGoal(const Model::Game::Resource* reward, const Model::Game::Resource* reward2, bool activeDummy);

 private:
  Ref<Label> _difficultyLabel;
  Ref<SceneObject> _tickSprite;
  Ref<SceneObject> _lockSprite;
  Ref<Sprite> _background;
  Ref<SceneObject> _glowSprite;
  Ref<Sprite> _starSprite;
  Ref<QuestNodeReward> _reward;
  Ref<QuestNodeReward> _reward2;

  BOOST_DESCRIBE_CLASS(PopupWidgetQuestNodeGoal, (BaseViewPresenter), (), (),
                       (_difficultyLabel, _tickSprite, _lockSprite, _background, _glowSprite, _starSprite,
                        _reward, _reward2))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT {
using Common::UI::Popups::Presenters::PopupWidgetQuestNodeGoal;
}
