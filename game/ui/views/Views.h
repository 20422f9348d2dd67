#pragma once

#include <memory>
#include <string>

#include "engine/scene/SceneObject.h"
#include "game/utils/EngineNames.h"

/// From a template's path to a view on the screen. A missing template or presenter is a fault of the shipped
/// assets: it is logged, and thrown.
namespace KT::Views {

const SceneObject& LoadTemplate(const std::string& path);

/// A copy of the template under the scene's interface root.
SceneObject& Create(const std::string& path);

/// Keeps a controller alive for as long as its view is there, and until the end of that frame. So whoever
/// opens a screen may forget it, and a scene change releases it without a word.
void KeepAlive(SceneObject& view, std::shared_ptr<void> controller);

[[noreturn]] void ReportMissingPresenter(const char* typeName);

template <class Presenter>
Presenter& GetPresenter(const SceneObject& view) {
  if (Presenter* presenter = view.Get<Presenter>()) return *presenter;
  ReportMissingPresenter(typeid(Presenter).name());
}

}  // namespace KT::Views
