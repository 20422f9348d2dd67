#pragma once

#include "engine/ui/widgets/Picture.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// Three tabs, of which those that aren't selected are covered. The template's buttons call the four touches.
/// No template uses it.
class SwitchController final : public Component {
 public:
  enum class ButtonsState : int { AllDragons, YourTeam, Defenses };

  Event<> ObjectATouch;
  Event<> ObjectBTouch;
  Event<> ObjectCTouch;
  Event<> ObjectDPressed;

  void EnableButton(ButtonsState index);
  void ChangeButtonToDragons() { EnableButton(ButtonsState::AllDragons); }
  void ChangeButtonToYourTeam() { EnableButton(ButtonsState::YourTeam); }
  void ChangeButtonToDefenses() { EnableButton(ButtonsState::Defenses); }

  void OnObjectATouch() { Touch(ButtonsState::AllDragons, ObjectATouch); }
  void OnObjectBTouch() { Touch(std::nullopt, ObjectBTouch); }
  void OnObjectCTouch() { Touch(ButtonsState::YourTeam, ObjectCTouch); }
  void OnObjectDTouch() { Touch(ButtonsState::Defenses, ObjectDPressed); }

 private:
  void Touch(std::optional<ButtonsState> tab, const Event<>& touched);

  std::vector<Ref<SceneObject>> _disabledButtons;

  BOOST_DESCRIBE_CLASS(SwitchController, (), (OnObjectATouch, OnObjectBTouch, OnObjectCTouch, OnObjectDTouch),
                       (), (_disabledButtons))
};

/// Fills a picture with a thumbnail, which the template may name already.
class TextureDownloader final : public Component {
 public:
  /// In place of the one that it shows or waits for.
  void DownloadAsset(const std::string& assetName);
  Picture* GetTexture() const { return _texture.Get(); }
  void OnWake() override;

 private:
  void OnBuilt(const Engine::GivenFields&) override;

  /// That on its object, unless the template names another.
  OptionalRef<Picture> _texture;
  bool _showSpinner = true;
  std::string _assetName;

  BOOST_DESCRIBE_CLASS(TextureDownloader, (), (), (), (_texture, _showSpinner, _assetName))
};

}  // namespace KT
