#pragma once

#include "game/tutorials/Forward.h"

namespace KT::Common::Tutorials {

/// Fills in what a tutorial can't know until it starts: which building to fly to, which item to point at.
///
/// It is handed a copy, and addresses that one's steps by their ids, "1", "2" and so on; a step that is
/// missing or of another kind throws. False means that there is nothing to point at, and nothing was changed.
class TutorialConfigurator {
 public:
  using BuildingInstance = Model::User::Buildings::BuildingInstance;
  using DragonInstance = Model::User::Dragons::DragonInstance;

  /// The shop opens on this one.
  static constexpr char kDefaultShopTab[] = "Dragons";

  void Init(const Model::Game::GameData& gameData, const UserData& userData);

  /// The tutorial itself, unless its type asks for a configured copy.
  std::shared_ptr<Tutorial> ConfigureTutorial(const std::shared_ptr<Tutorial>& tutorial) const;
  bool ConfigureFreeChestTutorial(Tutorial& tutorial) const;

  // ---- texts, which are shown as they are given ----

  static bool ConfigureShowPushNotificationTutorial(Tutorial& tutorial, const std::string& firstText,
                                                    const std::string& secondText);
  static bool ConfigureRewardTutorial(Tutorial& tutorial, const std::string& text,
                                      const std::string& globalKeyReward, const std::string& keyCategory);

  // ---- buildings ----

  /// For one whose upgrade to that level is running.
  bool ConfigureBoostUpgradeBuildingTutorial(Tutorial& tutorial, std::string_view buildingName,
                                             int level) const;
  /// For one below that level that isn't being upgraded.
  bool ConfigureUpgradeTutorial(Tutorial& tutorial, std::string_view buildingName, int level,
                                bool vuzazozuzarButton) const;
  bool ConfigureCollectHabitatTutorial(Tutorial& tutorial) const;
  static void ConfigureCollectTutorialForBuilding(Tutorial& tutorial, const BuildingInstance& building);
  bool ConfigureExpandTutorial(Tutorial& tutorial, std::string_view buildingName) const;
  bool ConfigureActivateFarmProductionTutorial(Tutorial& tutorial) const;

  // ---- dragons ----

  /// The one of the highest level below the given one, or null. An empty type fits all.
  const DragonInstance* GetFeedDragonInstanceByConfiguration(std::string_view dragonType, int level) const;
  bool ConfigureFeedDragonsTutorial(Tutorial& tutorial, std::string_view dragonType, int level) const;
  static bool ConfigurePlaceDragonTutorial(Tutorial& tutorial, const std::string& dragonType);
  static bool ConfigureSelectVuzazozuzarDragonButtonTutorial(Tutorial& tutorial,
                                                             const Model::User::DragonModel* targetDragon,
                                                             bool showGetItStep);

  // ---- the shop and quests ----

  static bool ConfigureBuyBuildingTutorial(Tutorial& tutorial, const std::string& tabName, int itemId,
                                           bool skipOpenShopSteps);
  /// The shop doesn't list its items by entity, so there is never one to point at.
  static bool ConfigureBuyBuildingTutorial(Tutorial&, int /*entityId*/, bool /*skipOpenShopSteps*/) {
    return false;
  }
  static bool ConfigureBuyDragonTutorial(Tutorial& tutorial, int itemId);
  static bool ConfigureFinishQuestTutorial(Tutorial& tutorial, int islandId, int nodeId);

  // ---- single steps ----

  static void SetTextIdForTextStep(Tutorial& tutorial, std::string_view stepId, const std::string& textKey,
                                   bool alreadyLocalized);
  static void SetBuildingIdForCameraStep(Tutorial& tutorial, std::string_view stepId, int buildingId);
  static void SetBuildingIdForSelectBuildingStep(Tutorial& tutorial, std::string_view stepId, int buildingId);

 private:
  /// Leads steps "1" and "2" to the first building of the name that fits.
  bool VisitFirst(Tutorial& tutorial, std::string_view name,
                  const std::function<bool(const BuildingInstance&)>& fits) const;

  const Model::Game::GameData* _gameData = nullptr;
  const UserData* _userData = nullptr;
};

}  // namespace KT::Common::Tutorials
