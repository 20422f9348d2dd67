#pragma once

#include "framework/core/scheduling/IUpdateScheduler.h"
#include "game/hud/HudScreens.h"

namespace KT::Model::User::Inbox {
class InboxItem;
}
namespace KT::BuildMap::UI::HUD::Presenters {
class HUDBuildMapViewPresenter;
}

namespace KT::BuildMap::UI::HUD::Controllers {

class HUDBuildMapBarsViewController;

/// The root of the home map's HUD. It runs the left column and the bars, and whoever opens a screen over the
/// map does so through it. There is one for each load of the map: `GUIController::GetHud()`.
class HUDBuildMapController final : public BaseViewController, public Quarrow::Utils::IUpdateable {
 public:
  using Card = ICardScreens::Card;
  using Detail = std::shared_ptr<BaseViewController>;
  using UnitBaseModel = Model::User::UnitBaseModel;

  explicit HUDBuildMapController(bool isVisitingOtherPlayers);
  ~HUDBuildMapController() override;
  /// Destroys its views too.
  void Uninitialize();

  Presenters::HUDBuildMapViewPresenter* GetHudView() const { return _hudView.Get(); }
  HUDBuildMapBarsViewController& GetHUDBarsController() const { return *_bars; }
  const HudScreens& GetScreens() const { return *_screens; }

  // The left column and the bars.
  void Show();
  void Hide();
  void ShowWithoutTransition();
  void HideWithoutTransition();
  // The colliders of all parts of the HUD.
  void EnableHUDButtons() { SetCollidersActive(true); }
  void DisableHUDButtons() { SetCollidersActive(false); }

  // ---- cards ----

  void OpenVuzazozuzar();
  void OnOpenDragons();
  void OnOpenSpells();
  void OnOpenDefenses();
  void OpenDeck(Card unitDiscovered = nullptr);
  void OpenDeckSpawnUnits(const std::vector<Card>& units);
  Detail OpenDeckWithDetail(const UnitBaseModel* unit, OpenedDetailViewFrom from);
  Detail OpenVuzazozuzarWithDetail(const UnitBaseModel* unit, OpenedDetailViewFrom from);
  /// Of a dragon, a spell or a defence, owned or not; null for anything else. `opener` is the screen to
  /// return to, and null on the map.
  Detail OpenGenericDetailFromSomePlace(const UnitBaseModel* unit, DetailOpener* opener,
                                        OpenedDetailViewFrom from);

  // ---- other screens ----

  void OpenAlliances(bool forceMode = false);
  void OpenAlliancesFromProfile(const std::string& allianceId, bool isMyAlliance);
  void OpenAlliancesRewardsFromProfile(const std::string& allianceId);
  void OpenAllianceFromGifts();
  // These two do nothing where the configuration or the player's progress rules them out.
  void OpenDovuzoVA();
  void OpenStarterMissions();
  bool IsChatOpen() const { return _screens->Chat->IsChatOpen(); }
  static bool IsAchievementButtonAvailable();

  // ---- the inbox ----

  void AddEntryToInbox(const Model::User::RewardModel& reward, const Model::User::Reason& reason);
  /// Pays out the item's resource, which flies from the button to its bar. False where there is no room for
  /// it.
  bool TryClaimResource(const Model::User::Inbox::InboxItem& item, const SceneObject& button);
  void RefreshLeftButtonsBadgeNumber();

  /// An effect from "Prefabs/Fxs/", at a point of the world.
  static void InstantiateFx(const Vector3& position, const std::string& fxName);
  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;
  /// Once a second: it looks whether the card shop's pool has ended.
  void Update() override;

 private:
  void InitViewData() override {}
  void CleanViewData() override {}
  void WireButtons();
  void RegisterEvents();
  void StopTicking();
  void SetCollidersActive(bool value);
  /// Takes the map away for a screen.
  template <class Screen>
  Screen& Cover(const std::shared_ptr<Screen>& screen);
  void OnOpenAlliances(Callback<void()> onClose);
  void OnMainTutorialFinished();
  void OnMapShown();
  void DownloadCardsBundles() const;

  Model::User::UserData& _userData;
  const Model::User::GameData& _gameData;
  Ref<Presenters::HUDBuildMapViewPresenter> _hudView;
  std::shared_ptr<HUDBuildMapBarsViewController> _bars;
  std::optional<HudScreens> _screens;
  /// Guards the listeners until `Uninitialize`.
  std::unique_ptr<Watched> _listening = std::make_unique<Watched>();
};

}  // namespace KT::BuildMap::UI::HUD::Controllers
