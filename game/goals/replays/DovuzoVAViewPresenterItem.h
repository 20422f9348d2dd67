#pragma once

#include "game/ui/views/BaseViewPresenter.h"

namespace Quarrow::Attributes {
class AttrDic;
}

namespace KT::BuildMap::UI::DovuzoVA {

/// One side of a recorded battle: who fought, and with what. A list uses it for battle after battle.
class ReplayPlayerPresenter final : public Component {
 public:
  /// From a player's entry in the replay list. Cards that the configuration lacks are left out.
  void Show(const Quarrow::Attributes::AttrDic& player);
  int GetBanners() const { return _banners; }

 private:
  /// The template's button.
  void OnPlayerClick();

  Ref<Picture> _allianceIcon;
  Ref<Label> _allianceName;
  Ref<Label> _playerName;
  Ref<Label> _trophies;
  Ref<Label> _rank;
  Ref<SceneObject> _cards;
  Ref<SceneObject> _defenses;
  Ref<SceneObject> _extraManaGrp;
  Ref<Label> _extraMana;
  std::string _playerId;
  std::string _allianceId;
  int _banners = 0;

  BOOST_DESCRIBE_CLASS(ReplayPlayerPresenter, (), (), (),
                       (_allianceIcon, _allianceName, _playerName, _trophies, _rank, _cards, _defenses,
                        _extraManaGrp, _extraMana, OnPlayerClick))
};

/// A row of the replay list. Once the player has watched a battle, it tells how that ended.
class DovuzoVAViewPresenterItem final : public BaseViewPresenter {
 public:
  using Match = std::shared_ptr<Quarrow::Attributes::AttrDic>;

  Event<DovuzoVAViewPresenterItem&> WatchButtonTouch;

  /// An entry of the replay list.
  void Init(Match matchData);
  const Match& GetMatch() const { return _matchData; }
  const std::string& GetMatchID() const { return _matchID; }
  void SetIsLoading(bool isLoading);

  void OnFrame() override { ShowAge(); }

 private:
  void ShowAge();
  void OnWatchBattleClick();

  Ref<ReplayPlayerPresenter> _player;
  Ref<ReplayPlayerPresenter> _opponent;
  Ref<Label> _labelViews;
  Ref<Label> _labelTime;
  Ref<Label> _labelResult;
  Ref<SceneObject> _resultGrp;
  Ref<SceneObject> _versus;
  Ref<SceneObject> _buttonWatch;
  Ref<SceneObject> _loading;
  Match _matchData;
  std::string _matchID;
  std::int64_t _time = 0;
  std::int64_t _shownAge = 0;

  BOOST_DESCRIBE_CLASS(DovuzoVAViewPresenterItem, (BaseViewPresenter), (), (),
                       (_player, _opponent, _labelViews, _labelTime, _labelResult, _resultGrp, _versus,
                        _buttonWatch, _loading, OnWatchBattleClick))
};

}  // namespace KT::BuildMap::UI::DovuzoVA
