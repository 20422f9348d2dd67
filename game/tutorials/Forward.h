#pragma once

#include "game/player/Forward.h"
#include "game/services/Forward.h"
#include "game/utils/EngineNames.h"

// The classes of the tutorials, by name only.

namespace KT::Common::Services {
class GlobalsModel;
enum class GameFunctionalityType : int;
}  // namespace KT::Common::Services

namespace KT::BuildMap::UI::Tutorial::Controllers {
class TutorialViewController;
}

namespace KT::BuildMap::UI::Tutorial::Presenters {
class TutorialArrowView;
class TutorialViewPresenter;
}  // namespace KT::BuildMap::UI::Tutorial::Presenters

namespace KT::Model::Game {
class EventCondition;
}

namespace KT::Model::Game::Tutorials {
class AlliancesTutorialManager;
class Tutorial;
struct TutorialObjective;
struct TutorialStartCondition;
struct TutorialStep;
struct TutorialStepShowText;

using KT::Common::Services::GameFunctionalityType;
using KT::Common::Services::GlobalsModel;
using Model::User::UserData;
using Quarrow::Attributes::AttrDic;
using Quarrow::ScriptEvents::EventDispatcher;
}  // namespace KT::Model::Game::Tutorials

namespace KT::Common::Tutorials {
class TutorialConfigurator;
class TutorialStepController;

using namespace Model::Game::Tutorials;
using BuildMap::UI::Tutorial::Controllers::TutorialViewController;
using BuildMap::UI::Tutorial::Presenters::TutorialArrowView;
}  // namespace KT::Common::Tutorials
