#pragma once

#include "game/player/Forward.h"
#include "game/services/Forward.h"
#include "game/utils/EngineNames.h"

// The classes of the home map by name only, and the short names that its code uses.

namespace Quarrow::TileMap {
class Building;
struct BuildingSelectedEvent;
struct BuildingTouchEvent;
}  // namespace Quarrow::TileMap
namespace Quarrow::TileMap::Camera {
class ICameraController;
class PanZoomRotationCameraController;
}  // namespace Quarrow::TileMap::Camera
namespace Quarrow::TileMap::Services {
class MapTouchController;
}
namespace KT::Battle::Creatures {
class CreatureController;
}
namespace KT::BuildMap::TileMap {
class BuildingController;
class BuildingPresenter;
}  // namespace KT::BuildMap::TileMap

namespace KT {
using Battle::Creatures::CreatureController;
using BuildMap::BuildMapController;
using BuildMap::Services::BuildingManager;
using BuildMap::TileMap::BuildingController;
using BuildMap::TileMap::BuildingPresenter;
using Quarrow::TileMap::Camera::CameraManager;
using Quarrow::TileMap::Camera::ICameraController;
using Quarrow::TileMap::Camera::PanZoomRotationCameraController;
using Quarrow::TileMap::Services::MapTouchController;
}  // namespace KT

namespace KT::BuildMap {

using Model::Game::Resource;
using Model::Game::Buildings::BuildingModel;
using Model::Game::Dragons::DragonModel;
using Model::Game::User::UnitBaseModel;
using Model::User::UserData;
using Model::User::Buildings::BuildingInstance;
using Model::User::Dragons::DragonInstance;
using Quarrow::Attributes::AttrDic;

/// Whether the map is another player's.
bool IsVisiting();

}  // namespace KT::BuildMap
