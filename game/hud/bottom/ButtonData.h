#pragma once

#include "game/model/resources/Resource.h"
#include "game/player/Forward.h"
#include "game/utils/EngineNames.h"

namespace KT::Model::Game::Dragons {
struct DragonModel;
}

/// How a selected building describes the buttons that the bottom bar shows for it. Texts are in the player's
/// language already. Tutorials find a button by the name of its type and by its `ActionId`.
namespace KT::BuildMap::UI::HUD::Controllers {

/// Those from `SpellVuzazozuzar` to `Alliance` are action buttons under another name.
enum class ButtonType : int {
  Dragon,
  Egg,
  Action,
  Speedup,
  AddNest,
  Remove,
  SpellVuzazozuzar,
  DefenseVuzazozuzar,
  DragonVuzazozuzar,
  Inventory,
  Alliance,
  Habitat
};
BOOST_DESCRIBE_ENUM(ButtonType, Dragon, Egg, Action, Speedup, AddNest, Remove, SpellVuzazozuzar,
                    DefenseVuzazozuzar, DragonVuzazozuzar, Inventory, Alliance, Habitat)

struct ButtonData {
  explicit ButtonData(Controllers::ButtonType type) : ButtonType(type) {}
  virtual ~ButtonData() = default;
  /// Whether it is the button that a tutorial's step describes. The description may be null.
  virtual bool MatchesWithData(const Quarrow::Attributes::AttrDic* data) const;

  Controllers::ButtonType ButtonType;
  Callback<void()> ClickCallback;
  /// The lowest stands on the left.
  int Order = 0;
  /// Empty for the usual one.
  std::string SoundName;
};

using ButtonDataList = std::vector<std::shared_ptr<ButtonData>>;

/// One that a description must name by its id.
struct NamedButtonData : ButtonData {
  using ButtonData::ButtonData;
  bool MatchesWithData(const Quarrow::Attributes::AttrDic* data) const override;

  std::string ActionText;
  std::string ActionId;
};

struct ActionButtonData final : NamedButtonData {
  ActionButtonData() : NamedButtonData(ButtonType::Action) {}

  std::string SpriteName;
  /// A small second icon, if any.
  std::string Sprite2Name;
  bool CollectTagVisible = false;
  /// Asked in every frame.
  Callback<int()> CollectAmountFunction;
  int BadgeNumber = 0;
  /// Zero keeps the template's.
  Vector2 IconSize;
  Vector2 IconOffset;
};

struct SpeedupButtonData final : NamedButtonData {
  SpeedupButtonData() : NamedButtonData(ButtonType::Speedup) {}

  /// The gems for so many seconds; without one, the usual price of time.
  Callback<int(std::int64_t)> ComputeTimeCallback;
  /// Unix seconds.
  std::int64_t EndTS = 0;
};

struct HabitatButtonData final : NamedButtonData {
  HabitatButtonData() : NamedButtonData(ButtonType::Habitat) {}

  // A thumbnail, and a small sprite over it. Either may be empty.
  std::string TextureName;
  std::string Sprite2Name;
  std::string ActionTextLevel;
  /// The player can pay for the next level.
  bool CanUpgrade = false;
};

struct RemoveButtonData final : NamedButtonData {
  RemoveButtonData() : NamedButtonData(ButtonType::Remove) {}

  std::string SpriteName;
  int CostAmount = 0;
  Model::Game::Resource::Type CostType = Model::Game::Resource::Type::NONE;
};

struct DragonButtonData final : ButtonData {
  DragonButtonData() : ButtonData(ButtonType::Dragon) {}
  bool MatchesWithData(const Quarrow::Attributes::AttrDic* data) const override;

  std::shared_ptr<Model::User::Dragons::DragonInstance> DragonInstance;
};

struct EggButtonData final : ButtonData {
  EggButtonData() : ButtonData(ButtonType::Egg) {}
  bool MatchesWithData(const Quarrow::Attributes::AttrDic* data) const override;

  std::string ActionText;
  std::string DragonNameText;
  const Model::Game::Dragons::DragonModel* DragonModel = nullptr;
  std::string SpriteName;
};

struct AddNestButtonData final : ButtonData {
  AddNestButtonData() : ButtonData(ButtonType::AddNest) {}

  int Cost = 0;
  std::string TitleText;
  std::string SpriteName;
};

/// Whose buttons they are. A habitat goes by the name of its dragon.
struct SelectedBuilding {
  std::string Name;
  std::shared_ptr<const Model::User::Buildings::BuildingInstance> Instance;
};

/// The bar under the building's name: an upgrade, or a habitat that fills with gold. Times are Unix seconds.
struct BuildingProgress {
  std::string Sprite;
  std::int64_t StartTS = 0;
  /// The bar's share at `StartTS`.
  float StartProgress = 0;
  std::int64_t EndTS = 0;
  /// With no more than these left, finishing costs nothing.
  int SecondsToFreeSpeedUp = 0;

  /// Empty where start and end are the same.
  float GetShare(double now) const;
};

}  // namespace KT::BuildMap::UI::HUD::Controllers

namespace KT {
using BuildMap::UI::HUD::Controllers::ActionButtonData;
using BuildMap::UI::HUD::Controllers::BuildingProgress;
using BuildMap::UI::HUD::Controllers::ButtonData;
using BuildMap::UI::HUD::Controllers::ButtonDataList;
using BuildMap::UI::HUD::Controllers::ButtonType;
using BuildMap::UI::HUD::Controllers::DragonButtonData;
using BuildMap::UI::HUD::Controllers::HabitatButtonData;
using BuildMap::UI::HUD::Controllers::SelectedBuilding;
using BuildMap::UI::HUD::Controllers::SpeedupButtonData;
}  // namespace KT
