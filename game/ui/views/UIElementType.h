#pragma once

namespace KT {

/// What a tutorial's arrow can point at. `Manual` is an object given by its path.
// clang-format off
enum class UIElementType : int {
  Manual, Alliances, ShopButton, ShopTab, ShopItem, BottomButton, FeedButton, FeedBackButton, ZIZButton,
  NewDragonOkButton, UpgradeButton, VuzazozuzarBackButton, PlaceDragonButton, DeselectDragonTeamButton,
  SelectDragonTeamButton, ShopCollectFreeChestButton, ClaimedChest, NextUnclaimedCard, RebuildButton,
  InboxButton, ClaimInboxItemButton, BoatRowButton, VuzazozuzarButton, VuzazozuzarDragonButton,
  ExitPopupCraftButton, BattleChest, BattleChestMap, BackButton, LevelUpDragonButton, LevelUpEndDragonButton,
  BattleButton, RightButtonLeague, DeckVuzazozuzarButton, DeckVuzazozuzarDragon, DeckVuzazozuzarSwitchDragon,
  EndScreenOKButton, OpenChest, UseDragonToDeckButton, DefenseButton, OpenAllianceInfo, JoinAlliance,
  DeckDragon0, DeckSlotEmpty, Chat, ManaDonationButton, HookButton
};
// clang-format on

}  // namespace KT
