#include <set>

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "engine/ui/widgets/Atlas.h"
#include "game/map/scene/IslandController.h"
#include "game/model/GlobalsModel.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "tests/assets/BundledAssets.h"

namespace KT {
namespace {

using namespace Engine;
using testing::Contains;

class ClipListener final : public Component {
 public:
  std::vector<std::string> Heard;

 private:
  void OnAnimationEvent(const std::string& name) { Heard.push_back(name); }

  BOOST_DESCRIBE_CLASS(ClipListener, (), (), (), (OnAnimationEvent))
};
ENGINE_REGISTER([] { Register<ClipListener>("Test.ClipListener"); });

/// Holds places, chests, pictures and sounds against what the configuration and the code ask of them.
class WorldAssets : public BundledAssets {
 protected:
  SceneObject& PlaceShipped(const std::string& path) {
    return *Copy(*Require(Assets::Get().LoadTemplate(path)));
  }

  void ExpectBuilding(const std::string& name, int width) {
    SceneObject& building = Place(name);
    const BoxCollider* touched = Require(building.Get<BoxCollider>());
    EXPECT_FLOAT_EQ(touched->GetSize().X, static_cast<float>(width)) << name;
    EXPECT_FLOAT_EQ(touched->GetCenter().X, static_cast<float>(width) / 2) << name;
    ExpectChildren(building, {name + "_Base", "PFX_Activation"});
    EXPECT_TRUE(Require(building.FindBelow<Animator>())->Hold("BuildingActivationState")) << name;
  }

  /// The clip ends in time, and what its events name exists.
  void ExpectEnd(SceneObject& figure, ClipListener& listener, const std::string& end, float seconds) {
    listener.Heard.clear();
    Play(seconds);
    EXPECT_THAT(listener.Heard, Contains(end));
    for (const std::string& event : listener.Heard) {
      const std::string named = event.substr(event.find('_') + 1);
      if (event.starts_with("PlaySound_")) ExpectSound(named);
      if (event.find("Particles_") == 4) ExpectChildren(figure, {named});
    }
  }

  void ExpectSound(const std::string& name) { EXPECT_TRUE(bank->FindGroup(name)) << name; }

  const std::shared_ptr<SoundBank> bank = Assets::Get().Load<SoundBank>("audio/bank");
};

TEST_F(WorldAssets, LeaguesHaveAnArenaAnIslandACloudAnIconAndMusic) {
  const auto& leagues = config.GetLeagues();
  std::map<std::string, Vector3> islands;
  for (const auto* island : PlaceShipped("scenes/ENV_newmap_03").FindAllBelow<BuildMap::IslandController>())
    islands[island->GetLeagueId()] = island->GetTransform().GetPosition();
  for (const auto& league : leagues.GetLeaguesDataList()) {
    ExpectChildren(Place(league.BattleSceneBundle), {"Sun", "Tiles", "Horizon"});
    ExpectPortrait(league.LeagueLogoBundle);
    EXPECT_TRUE(bank->FindPlaylist(league.MusicPlaylist));
  }
  for (const auto& cloud : leagues.LeagueCloudsDataList) {
    EXPECT_TRUE(Place(cloud.AssetName).GetChildren().at(0)->FindBelow<ModelRenderer>()) << cloud.AssetName;
    EXPECT_NEAR(islands.at(cloud.LeagueNameId).X, static_cast<int>(cloud.PositionCloud.x), 2)
        << cloud.AssetName;
    EXPECT_NEAR(islands.at(cloud.LeagueNameId).Z, static_cast<int>(cloud.PositionCloud.z), 2)
        << cloud.AssetName;
  }
  ExpectPortrait(leagues.GetTrainingLeagueModel()->LeagueLogoBundle);
  for (const auto& battle : leagues.GetTrainingLeagueModel()->Battles) {
    ExpectChildren(Place(battle.Arena), {"ENV_ArenaBeginnerTiles_01"});
    EXPECT_TRUE(bank->FindPlaylist(battle.MusicPlaylist));
  }
}

TEST_F(WorldAssets, ACastleShowsAsManyBannersAsItHasLeft) {
  for (const char* path : {"models/battle/castle_player", "models/battle/castle_enemy"}) {
    SceneObject& castle = PlaceShipped(path);
    ExpectChildren(castle, {"D1", "D13"});
    for (int lost = 0; lost <= 3; lost++) {
      if (lost > 0) castle.Get<Animator>()->SetTrigger("Castle" + std::to_string(lost));
      Play(2);
      for (int turret = 1; turret <= 3; turret++) {
        const float scale =
            castle.FindBelow("Turret" + std::to_string(turret))->GetTransform().GetLocalScale().Y;
        EXPECT_NEAR(scale, turret > lost ? 1 : 0, 0.01)
            << path << ", turret " << turret << ", " << lost << " lost";
      }
    }
  }
}

TEST_F(WorldAssets, BuildingsFitTheirFootprintsAndHabitatsHaveARoute) {
  std::map<std::string, int> widths;
  std::set<std::string> thumbnails, habitats;
  for (const auto& building : config.GetBuildings()) {
    if (!building.IsHabitat()) widths[building.GetAssetName()] = building.Width;
    if (!building.AssetNameLocked.empty()) widths[building.AssetNameLocked] = building.Width;
    if (!building.Thumb.empty()) thumbnails.insert(building.Thumb);
    if (!building.IsHabitat() && !building.IsSpell() && !building.IsDefense())
      thumbnails.insert(building.GetAssetThumbnailName());
  }
  for (const auto& dragon : config.GetDragons()) {
    if (!dragon.AssetName.empty()) habitats.insert(dragon.AssetName);
  }
  for (const std::string& name : habitats) {
    widths[name] = 3;
    thumbnails.insert(name + "_thumb");
    const SceneObject* routes = Require(Place(name).FindChild("Patrols/EARTH"));
    EXPECT_GE(routes->GetChildren().at(0)->GetChildren().size(), 3u) << name;
  }
  for (const auto& [name, width] : widths) ExpectBuilding(name, width);
  for (const std::string& name : thumbnails) ExpectPortrait(name);
  Place(config.GetGlobals().GetString("assetNameCastleUpgrade", ""));
}

TEST_F(WorldAssets, ChestsArriveAndOpenBeforeTheScreenStopsWaiting) {
  for (const auto& chest : config.GetChests()) {
    SCOPED_TRACE(chest.PrefabName);
    ExpectPortrait(chest.ThumbName);
    ExpectSound(chest.GetSpawnSound());
    ExpectSound(chest.GetOpenSound());
    ExpectChildren(Place(chest.PrefabName), {"Lid"});

    SceneObject& moving = Place(chest.PrefabName + "_Anim");
    EXPECT_TRUE(moving.Get<BoxCollider>());
    SceneObject& body = *Require(moving.FindChild("PRP_Chest_01"));
    ClipListener& listener = *body.Add<ClipListener>();
    ExpectEnd(moving, listener, "Anim_PRP_Chest_Start_END", 2);
    EXPECT_TRUE(body.Get<Animator>()->GetMachine()->FindState(0, "Anim_PRP_Chest_Idle"));
    body.Get<Animator>()->SetTrigger("OpenChest");
    ExpectEnd(moving, listener, "Anim_PRP_Chest_Exit_END", 4);
    Destroy(&moving);
  }
}

TEST_F(WorldAssets, RewardCardsTurnOverAndLeave) {
  using Model::Game::Rewards::RewardType;
  for (const std::string& name : config.GetChests().RaritiesConfig.GetCardPrefabsByType(RewardType::Dragon))
    EXPECT_TRUE(Place(name).FindBelow<Renderer>()) << name;

  const std::pair<const char*, const char*> cases[] = {{"Flip", "ToInbox"}, {"Skip", "ToCenter"}};
  for (const auto& [turn, leave] : cases) {
    SceneObject& card = Place(Model::Chests::ChestRaritiesConfig::kCardDefaultPrefab);
    ExpectChildren(card, {"PFX_Card_01"});
    ClipListener& listener = *card.Add<ClipListener>();
    const auto getFacing = [&] { return (card.GetTransform().GetRotation() * Vector3::Forward()).Z; };
    card.Get<Animator>()->SetTrigger("Start");
    Play(1);
    EXPECT_GT(getFacing(), 0.9f);
    card.Get<Animator>()->SetTrigger(turn);
    if (turn == std::string("Flip")) ExpectEnd(card, listener, "PRP_Card_01_flip_END", 0.4f);
    Play(1);
    EXPECT_LT(getFacing(), -0.9f) << turn;
    card.Get<Animator>()->SetTrigger(leave);
    ExpectEnd(card, listener, "PRP_Card_01_exit_01_END", 0.4f);
  }
}

TEST_F(WorldAssets, StagesHaveAGroundBelowTheirDummy) {
  const std::pair<std::string, const char*> cases[] = {
      {config.GetDragons().begin()->GetFeedScreenPath(), "FeedDummy"},
      {config.GetSpells().begin()->GetFeedScreenPath(), "ENV_SceneSpells_Dummy"},
      {config.GetBattleTowers().begin()->GetFeedScreenPath(), "ENV_SceneDefences_Dummy"}};
  for (const auto& [stage, dummy] : cases)
    ExpectChildren(*Require(Place(stage).FindBelow(dummy)), {"Ground"});
}

TEST_F(WorldAssets, PicturesAndIconsExist) {
  std::set<std::string> pictures{"gr-alliance-badge_none",  "gr-chest-full_thumb", "gr-chest-wooden_thumb",
                                 "gr-chest-alliance_thumb", "ic-goldcoins",        "ic-gems",
                                 "res_gold_01_thumb",       "res_cash_01_thumb"};
  for (int badge = 0; badge < 10; badge++) pictures.insert("gr-alliance-badge_" + std::to_string(badge));
  for (const std::string rarity : {"mistery", "bronze", "silver", "gold"})
    pictures.insert({"ic-" + rarity + "-gold_thumb", "ic-" + rarity + "-gems_thumb"});
  for (const auto& item : config.GetShopData().ShopItemsData) pictures.insert(item.ResourceImageName);
  for (const auto& country : config.GetAllianceGameData().Countries) pictures.insert(country.FlagThumb);
  for (const auto& gift : config.GetAllianceGameData().AllianceGifts) pictures.insert(gift.IconName);
  for (const std::string& name : pictures) ExpectPortrait(name);

  const auto atlas = Assets::Get().Load<Atlas>("atlases/interface");
  for (const auto& stat : config.GetZIZCombat().ZIZDetailStatsIcons)
    EXPECT_TRUE(atlas->Find(stat.Icon)) << stat.Icon;
  for (const auto& battle : config.GetLeagues().GetTrainingLeagueModel()->Battles)
    EXPECT_TRUE(atlas->Find(battle.MilestoneThumb)) << battle.MilestoneThumb;
}

TEST_F(WorldAssets, CardsHaveTheirSoundsAndNoAttackGoesOnForEver) {
  // Their views stop what they start.
  const std::set<std::string> steadyWeapons{"MachineGun", "Inferno", "Helishark", "Pyro"};
  const auto expectSounds = [&](const auto& cards) {
    for (const auto& card : cards) {
      for (const std::string& name :
           {card.AttackSound, card.AttackImpactSound, card.SpawnSound, card.ChargeSound}) {
        if (name.empty()) continue;
        ASSERT_TRUE(bank->FindGroup(name)) << name;
        EXPECT_EQ(bank->FindGroup(name)->Loops,
                  steadyWeapons.contains(card.BehaviorSet) && name == card.AttackSound)
            << name;
      }
    }
  };
  expectSounds(config.GetDragons());
  expectSounds(config.GetSpells());
  expectSounds(config.GetBattleTowers());
}

/// The texts in quotation marks that directly follow a beginning, anywhere in a source file.
std::vector<std::string> FindQuoted(const std::string& source, const std::string& beginning) {
  std::vector<std::string> texts;
  const std::string opening = beginning + '"';
  for (auto place = source.find(opening); place != source.npos; place = source.find(opening, place)) {
    place += opening.size();
    texts.push_back(source.substr(place, source.find('"', place) - place));
  }
  return texts;
}

// Walks hear only the sounds along their way.
TEST_F(WorldAssets, SoundsThatTheCodeNamesExist) {
  const auto game = std::filesystem::canonical(Folders::Get().Assets / "../tests").parent_path() / "game";
  for (const std::string& name : FindQuoted(ReadFile(game / "services/audio/Sounds.h").value(), "[] = "))
    EXPECT_TRUE(bank->FindGroup(name) || bank->FindPlaylist(name)) << name;
  for (const auto& file : std::filesystem::recursive_directory_iterator(game)) {
    if (file.path().extension() != ".cpp") continue;
    const std::string source = ReadFile(file.path()).value();
    for (const std::string& name : FindQuoted(source, "RaiseSound(")) ExpectSound(name);
    for (const std::string& name : FindQuoted(source, "RaiseButtonSound(")) ExpectSound("Button_" + name);
  }
}

}  // namespace
}  // namespace KT
