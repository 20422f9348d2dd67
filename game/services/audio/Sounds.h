#pragma once

/// The playlists and the groups of the sound bank that code asks for by name.
namespace KT::Sounds {

// Playlists
inline constexpr char MusicBuildmap[] = "main";
inline constexpr char DefaultBattleMusic[] = "BattleTheme1";
inline constexpr char OneMinuteMusic[] = "Battle1MinuteLeft";
inline constexpr char SuddenDeathMusic[] = "BattleLastMinute";
inline constexpr char ThirtySecondsMusic[] = "BattleLast30";

// Groups
inline constexpr char SelectCardSound[] = "BattleSelectCard";
inline constexpr char DeployCardSound[] = "BattleDeployCard";
inline constexpr char OneMinuteLeftSound[] = "Battle1MinuteLeft";
inline constexpr char ExtraTimeSound[] = "BattleExtraTime";
inline constexpr char FullManaSound[] = "BattleFullMana";
inline constexpr char DobleManaSound[] = "BattleDobleMana";
inline constexpr char SuddenDeathSound[] = "BattleSuddenDeath";
inline constexpr char ThirtySecondsSound[] = "BattleLast30PopUp";
inline constexpr char LastTenSecondsSound[] = "BattleLast10";
inline constexpr char WinBattleDragonPointSound[] = "BattleDragonPoint";
inline constexpr char VictorySound[] = "VictoryJingle";
inline constexpr char DefeatSound[] = "DefeatJingle";
inline constexpr char DrawSound[] = "BattleDrawJingle";
inline constexpr char CastleShotSound[] = "BattleCastleShot";
inline constexpr char DragonDieSound[] = "DragonDeath";
inline constexpr char CastleImpactSound[] = "BattleCastleImpact";
inline constexpr char UnitDiscoverChestCard[] = "DiscoverCardFX";
inline constexpr char SummonGetDragonFX[] = "SummonFX";
inline constexpr char SummonGetFragment[] = "SummonTry";
inline constexpr char SummonGetRune[] = "RunesFX";
inline constexpr char SpawnChestBronze[] = "SpawnChestBronze";
inline constexpr char SpawnChestMystery[] = "SpawnChestMystery";
inline constexpr char SpawnChestSilver[] = "SpawnChestSilver";
inline constexpr char SpawnChestGold[] = "SpawnChestGold";
inline constexpr char SpawnChestDiamond[] = "SpawnChestDiamond";
inline constexpr char SpawnChestEgg[] = "SpawnChestEgg";
inline constexpr char ShowCommonCard[] = "ShowCommonCard";
inline constexpr char ShowRareCard[] = "ShowRareCard";
inline constexpr char ShowEpicCard[] = "ShowEpicCard";
inline constexpr char ShowLegendaryCard[] = "ShowLegendaryCard";
inline constexpr char BattleDragonFlagPopUp[] = "BattleDragonFlagPopUp";
inline constexpr char CardReadyEvolve[] = "CardReadyEvolve";
inline constexpr char CardIncreaseNumber[] = "CardIncreaseNumber";
inline constexpr char BattleVsMessage[] = "BattleVsMessage";
inline constexpr char EvolveDragon[] = "EvolveDragon";
inline constexpr char SelectDragonCard[] = "SelectDragonCard";
inline constexpr char ChangeDragonCard[] = "ChangeDragonCard";
inline constexpr char WinningFlagShow[] = "WinningFlagShow";
inline constexpr char WinningFlagArrive[] = "WinningFlagArrive";
inline constexpr char BattleFlagParticles[] = "BattleFlagParticles";
inline constexpr char BattleUserInfo[] = "BattleUserInfo";
inline constexpr char PreBattleJingle[] = "PreBattleJingle";
inline constexpr char BattleAddCards[] = "BattleAddCards";
inline constexpr char DragonDeath[] = "DragonDeath";
inline constexpr char DeployFlag[] = "DeployFlag";
inline constexpr char CrowdApplause[] = "CrowdApplause";
inline constexpr char DragonDiscoveredAnimation[] = "DragonDiscoveredAnimation";
inline constexpr char DragonDiscovered[] = "DragonDiscovered";
inline constexpr char DragonDiscoveredMeteor[] = "DragonDiscoveredMeteor";
inline constexpr char DragonDiscoveredMeteorImpact[] = "DragonDiscoveredMeteorImpact";
inline constexpr char LeagueNodeCompleted[] = "LeagueNodeCompleted";
inline constexpr char LvlUpFX[] = "LvlUpFX";
inline constexpr char LvlUpJingle[] = "LvlUpJingle";
inline constexpr char CollectXP[] = "CollectXP";
inline constexpr char CollectScrolls[] = "CollectScrolls";
inline constexpr char UserLvlUp[] = "UserLvlUp";
inline constexpr char NewLeagueJingle[] = "NewLeagueJingle";
inline constexpr char DeckNewCards[] = "DeckNewCards";
inline constexpr char ButtonSlideAlliance[] = "ButtonSlideAlliance";
inline constexpr char PopupOpen[] = "PopupOpen";
inline constexpr char UnlockCardFX[] = "UnlockCardFX";
inline constexpr char Button_Exit[] = "Button_Exit";
inline constexpr char Button_Bottom[] = "Button_Bottom";

}  // namespace KT::Sounds
