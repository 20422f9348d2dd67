#pragma once

#include <string>
#include <string_view>

/// The directories of the shipped assets.
namespace KT::Paths {

inline constexpr char BaseFolder[] = "";
inline constexpr char BuildMapBasePath[] = "BuildMap";
inline constexpr char DirectorySeparatorChar[] = "/";
inline constexpr char KSkins[] = "Skins/";
inline constexpr char KPrefabs[] = "Prefabs/";
inline constexpr char KPrefabsFxs[] = "Prefabs/Fxs/";
inline constexpr char KPrefabsFxsCfx[] = "Prefabs/Fxs/CFX/";
inline constexpr char KPrefabsCreatures[] = "Prefabs/Creatures/";
inline constexpr char KPrefabsBuildMap[] = "Prefabs/BuildMap/";
inline constexpr char KPrefabsMisc[] = "Prefabs/Misc/";
inline constexpr char KPrefabsHabitats[] = "Prefabs/Habitats/";
inline constexpr char KPrefabsBuildingLoaders[] = "Prefabs/BuildingLoaders/";
inline constexpr char KPrefabsParticles[] = "Prefabs/Particles/";
inline constexpr char KMaterials[] = "Materials/";
inline constexpr char KMaterialsFxs[] = "Materials/Fxs/";
inline constexpr char KSkyboxes[] = "Skyboxes/";
inline constexpr char KTextures[] = "Textures/";
inline constexpr char KTexturesGui[] = "Textures/Gui/";
inline constexpr char KRetained[] = "Battle/Retained/";
inline constexpr char KTexturesGuiThumbs[] = "Textures/Gui/City/Thumbnails/";
inline constexpr char KTexturesGuiButtons[] = "Textures/Gui/Buttons/";
inline constexpr char KTexturesGuiShop[] = "Textures/Gui/Shop/";
inline constexpr char KDungeon[] = "Dungeon/";
inline constexpr char KEggs[] = "Prefabs/Eggs/";
inline constexpr char KGUIThumbnails[] = "/GUI/Thumbnails/";
inline constexpr char KTutorialImagesPath[] = "Tutorial/";
inline constexpr char KTutorialMeshesPath[] = "Tutorial/Meshes/";
inline constexpr char TexturesGuiButtonsPlaceholders[] = "Textures/Gui/Placeholders/";
inline constexpr char BuildMapBuildingsPath[] = "Prefabs/Buildings";
inline constexpr char BuildMapPrefabsPath[] = "BuildMap/Prefabs";
inline constexpr char BuildMapPrefabsBuildingsPath[] = "BuildMap/Prefabs/Buildings";
inline constexpr char BuildMapBuilding3dScenesPath[] = "Prefabs/BuildingScenes";
inline constexpr char Placeholders[] = "Prefabs/Placeholders";
inline constexpr char PrefabsBuildMapPath[] = "Prefabs/BuildMap/";

namespace Prefabs {
inline constexpr char Folder[] = "Prefabs/";
inline constexpr char BuildingScenes[] = "Prefabs/BuildingScenes/";
}  // namespace Prefabs

namespace BuildMap {
inline constexpr char Folder[] = "BuildMap/";
}  // namespace BuildMap

namespace BuildMap::Gui {
inline constexpr char Folder[] = "BuildMap/GUI/";
inline constexpr char Vuzazozuzar[] = "BuildMap/GUI/Vuzazozuzar/";
inline constexpr char Deck[] = "BuildMap/GUI/Deck/";
inline constexpr char DragonCard[] = "BuildMap/GUI/DragonCard/";
inline constexpr char DovuzoVA[] = "BuildMap/GUI/DovuzoVA/";
inline constexpr char HowToBreed[] = "BuildMap/GUI/HowToBreed/";
inline constexpr char Leagues[] = "BuildMap/GUI/Leagues/";
inline constexpr char ZIZ[] = "BuildMap/GUI/ZIZ/";
inline constexpr char Alliance[] = "BuildMap/GUI/Alliance/";
inline constexpr char Tooltips[] = "BuildMap/GUI/Tooltips/";
inline constexpr char Masks[] = "BuildMap/GUI/Masks/";
}  // namespace BuildMap::Gui

namespace Common {
inline constexpr char Folder[] = "Common/";
inline constexpr char Popups[] = "Common/Popups/";
}  // namespace Common

/// With a slash between the two, unless the first ends with one or either is empty.
inline std::string Combine(std::string_view path1, std::string_view path2) {
  std::string path(path1);
  if (!path1.empty() && !path2.empty() && !path1.ends_with('/')) path += '/';
  return path.append(path2);
}

}  // namespace KT::Paths
