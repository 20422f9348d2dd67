#pragma once

#include "game/hud/DetailOpener.h"
#include "game/hud/Forward.h"
#include "game/player/Forward.h"

namespace KT::BuildMap::UI {
class BaseViewPresenter;
}

/// The screens that the HUD opens, as far as it knows them. It keeps them for as long as the map is there.
namespace KT::BuildMap::UI::HUD {

struct ICardScreens {
  using Card = std::shared_ptr<Model::User::UnitCardData>;

  virtual ~ICardScreens() = default;
  virtual DetailOpener& GetDeck() = 0;
  virtual DetailOpener& GetCollection() = 0;

  virtual void ShowDragons() = 0;
  virtual void ShowSpells() = 0;
  virtual void ShowDefenses() = 0;
  /// The card may be null.
  virtual void ShowDeck(Card unitDiscovered) = 0;
  /// Their places stay empty until a sequence reveals them.
  virtual void ShowDeckWithNewCards(const std::vector<Card>& cards) = 0;
  /// Reveals one of those, and gives its widget; null where the deck has none for it.
  virtual SceneObject* ShowDiscoveredCard(const Card& card) = 0;
  virtual void CleanDiscoveredCards() = 0;
  virtual void ShowDeckWithCloseCallback(Callback<void()> onClose) = 0;
  /// Of the card's kind. `opener` is the screen to return to; null on the map.
  virtual std::shared_ptr<BaseViewController> ShowDetail(Card card, DetailOpener* opener,
                                                         OpenedDetailViewFrom from) = 0;
};

struct IAllianceScreen {
  virtual ~IAllianceScreen() = default;
  virtual void ShowView(bool forceMode) = 0;
  virtual void ShowWithCloseCallback(Callback<void()> onClose) = 0;
  virtual void ShowAllianceFromProfile(bool isMyAlliance, const std::string& allianceId) = 0;
  virtual void ShowAllianceRewardsFromProfile(const std::string& allianceId) = 0;
  virtual void ShowGiftsTab() = 0;
};

struct IChatPanel {
  virtual ~IChatPanel() = default;
  virtual void ClickedChat() = 0;
  virtual void CloseChat() = 0;
  /// Once it has slid in.
  virtual bool IsChatOpen() const = 0;
  /// Null while the chat is closed.
  virtual SceneObject* GetManaDonationButton() const = 0;
};

/// The slots of the chests that were won in battle, between the buttons of the bottom bar.
struct IChestBar {
  virtual ~IChestBar() = default;
  /// Null once its view is gone.
  virtual BaseViewPresenter* GetPresenter() const = 0;
  virtual void ShowUpdated() = 0;
  /// Takes it back from the leagues' screen, which shows the same bar, and refreshes it at once.
  virtual void ReturnToMainHud() = 0;
  virtual void HideUpdated() = 0;
  virtual void HideView() = 0;
  // These say so where the chest isn't ready.
  virtual void OpenMysteryChest() = 0;
  virtual void OpenDragonChest() = 0;
};

/// All are there for as long as the HUD is.
struct HudScreens {
  std::shared_ptr<ICardScreens> Cards;
  std::shared_ptr<IAllianceScreen> Alliance;
  std::shared_ptr<IChatPanel> Chat;
  std::shared_ptr<BaseViewController> Inbox;
  std::shared_ptr<BaseViewController> Options;
  std::shared_ptr<BaseViewController> Leaderboards;
  std::shared_ptr<BaseViewController> DovuzoVA;
  std::shared_ptr<BaseViewController> StarterMissions;
  /// Asks for a rating if one is due.
  Callback<void()> TryToAskForRating;
};

/// Those of the bottom bar.
struct BottomScreens {
  std::shared_ptr<IChestBar> ChestBar;
  std::shared_ptr<DetailOpener> Leagues;
  std::shared_ptr<BaseViewController> AllianceLevelUp;
};

/// Makes the screens, which stand above the HUD and know it.
struct IHudScreenMaker {
  virtual ~IHudScreenMaker() = default;
  virtual HudScreens MakeHudScreens(HUDBuildMapController& hud) = 0;
  virtual BottomScreens MakeBottomScreens() = 0;
  /// Adds the component that provides `IHudShop`.
  virtual Component& AddShop(SceneObject& host) = 0;
};

}  // namespace KT::BuildMap::UI::HUD
