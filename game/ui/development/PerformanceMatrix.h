#pragma once

#include "engine/ui/layout/ScrollView.h"
#include "game/utils/EngineNames.h"

namespace KT::Common::UI {

/// A table of what each figure of the scene costs to draw, the costliest on top. The map's camera is paused
/// while it is open.
class PerformanceMatrix final : public Component {
 public:
  struct PerformanceMatrixData {
    std::string PrefabType;
    std::string Entity;
    int PolyCount = 0;
    bool Animated = false;
    int BonesCount = 0;
    /// Taken to be the number of different materials.
    int DrawCalls = 0;
  };

  static PerformanceMatrix* Create();
  /// Models without joints count only while a camera sees them.
  static PerformanceMatrixData GetMeshData(const SceneObject& go);

  void ReloadData();
  void ShowData();
  /// The cheapest first.
  const std::vector<PerformanceMatrixData>& GetData() const { return _data; }
  void OnCloseButtonClicked();

  void OnStart() override;
  void OnFrame() override;

 private:
  void Add(std::string kind, std::string entity, const SceneObject& object);

  Ref<Engine::ScrollView> _scrollView;
  Ref<SceneObject> _header;
  std::vector<PerformanceMatrixData> _data;

  BOOST_DESCRIBE_CLASS(PerformanceMatrix, (), (OnCloseButtonClicked), (), (_scrollView, _header))
};

}  // namespace KT::Common::UI
