#pragma once

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Sprite.h"
#include "framework/core/math/Fix64.h"
#include "game/model/cards/DragonStatPoints.h"
#include "game/player/Forward.h"
#include "game/utils/EngineNames.h"

namespace KT::Model::Game::Dragons {
struct DragonAbilitiesModel;
}

namespace KT::BuildMap::UI::Vuzazozuzar::Presenters {

/// One stat of a card, with what the next level adds to it: the kit's `ui/stat`. A stat that names other
/// dragons has a button that opens their tooltip. What the template lacks is left out.
class VuzazozuzarDetailStatPresenter final : public Component {
 public:
  using EUnitStatType = Model::Game::Dragons::DragonStatPoints::EUnitStatType;
  using Card = std::shared_ptr<Model::User::UnitCardData>;

  /// A stat for which the configuration has no icon leaves the row as it is.
  void ShowStatInfo(EUnitStatType stat, Card baseUnit, int unitLevel, bool showIncrement,
                    const std::vector<Card>& childrenUnit = {});
  void ShowSkillInfo(const Model::Game::Dragons::DragonAbilitiesModel& dragonAbility);
  /// A title without a value.
  void ShowStatInfoForced(const std::string& key);
  /// Fills rows with the stats of these names, as far as the rows go. Returns how many it has filled.
  static std::size_t ShowStats(std::span<VuzazozuzarDetailStatPresenter* const> rows,
                               std::span<const std::string> names, const Card& unit, int unitLevel,
                               bool showIncrement, const std::vector<Card>& childrenUnit = {});
  void OnInfoButtonTouch();

  EUnitStatType GetStatType() const { return _stat; }
  /// Such stats are written in tenths of a second, and the others as whole numbers.
  bool IsTime() const;
  Label* GetTitle() const { return _title.Get(); }
  Label* GetValue() const { return _value.Get(); }
  Sprite* GetSpriteSkill() const { return _spriteSkill.Get(); }
  Sprite* GetSpriteSkillBackground() const { return _spriteSkillBackground.Get(); }

  // For the level-up to count from, as they are written, set whenever an increase is asked for. The second
  // pair is the upper end of a damage that grows.
  Fix64 StatValue;
  Fix64 IncrementStat;
  Fix64 StatValue2;
  Fix64 IncrementStat2;

 private:
  void ShowPartyMember(const Model::Game::Dragons::DragonAbilitiesModel& entry);
  /// Empty where the next level changes nothing.
  std::string MeasureIncrease();

  OptionalRef<Label> _title;
  OptionalRef<Label> _value;
  OptionalRef<SceneObject> _readyToUpgrade;
  OptionalRef<SceneObject> _infoBtn;
  OptionalRef<Sprite> _spriteSkill;
  OptionalRef<Sprite> _spriteSkillBackground;
  EUnitStatType _stat = EUnitStatType::None;
  Card _parentUnit;
  std::vector<Card> _childrenUnit;
  int _level = -1;
  bool _showsIncrement = false;
  /// Which member of a party the stat is about.
  int _partyGroupIndex = 0;

  BOOST_DESCRIBE_CLASS(VuzazozuzarDetailStatPresenter, (), (OnInfoButtonTouch), (),
                       (_title, _value, _readyToUpgrade, _infoBtn, _spriteSkill, _spriteSkillBackground))
};

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Presenters

namespace KT {
using BuildMap::UI::Vuzazozuzar::Presenters::VuzazozuzarDetailStatPresenter;
}
