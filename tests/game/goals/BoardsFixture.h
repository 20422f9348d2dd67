#pragma once

#include <regex>

#include "engine/core/Console.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/text/Label.h"
#include "game/hud/MapHud.h"
#include "game/services/GameFunctionalityConfiguration.h"
#include "tests/support/FakeHttpClient.h"
#include "tests/support/FakeLoginService.h"
#include "tests/support/GameInterface.h"
#include "tests/support/PracticePlayer.h"

namespace KT {

/// A player in the second league, the game's empty interface, and a test that answers for the backend.
class BoardsFixture : public Model::User::PracticePlayer, public GameInterface {
 protected:
  BoardsFixture() {
    // There are no bundles with pictures.
    Engine::Console::SetIsPrinting(false);
    Login.User.emplace(42, "");
    Graduate(2);
    Player->SetLevel(5);
    _features.Make();
    _hud.Make();
  }
  ~BoardsFixture() override { Engine::Console::SetIsPrinting(true); }

  /// To the request with this index among those that wait. JSON may be written with ' for ".
  void Answer(const std::string& json, int index = 0) {
    Http.Answer(200, std::regex_replace(json, std::regex("'"), "\""), index);
  }

  /// What is to be read at the objects of this name that can be seen, from top to bottom.
  static std::vector<std::string> Read(const std::string& name) {
    std::vector<std::string> texts;
    for (const Label* label : Engine::FindAll<Label>()) {
      if (label->GetObject()->GetName() == name && label->GetObject()->IsActiveInHierarchy())
        texts.push_back(label->GetText());
    }
    return texts;
  }
  static bool Sees(const std::string& name) {
    return Engine::FindObject(name) || Engine::FindObject(name + "(Clone)");
  }
  static void Press(const std::string& name) {
    Engine::Require(Engine::Require(Engine::FindObject(name))->Get<Button>())->OnClick();
  }

  ::Testing::FakeHttpClient Http;
  FakeLoginService Login;

 private:
  Provided<Quarrow::Network::IHttpClient> _http{&Http};
  Provided<Common::Services::ILoginService> _login{&Login};
  Owned<Common::Services::GameFunctionalityConfiguration> _features;
  Owned<MapHud> _hud;
};

}  // namespace KT
