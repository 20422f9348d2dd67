#include "game/battle/view/effects/LineRendererView.h"

#include "game/ui/effects/SpriteSheet.h"

namespace Game::DeterministicBattle::View {
namespace {

const Engine::MaterialProperty& GetUVSpeed() {
  static const Engine::MaterialProperty property("_UVspeed");
  return property;
}

}  // namespace

Beam BattleViewsHelper::CreateBeam(SceneObject& origin, const std::string& fxAttack, bool useSameZ,
                                   bool useSpriteSheet, float duration) {
  const Effect effect = ShowParticleFX(fxAttack, origin.GetTransform().GetPosition(), duration);
  if (!effect) return {};
  auto* beam = effect->Add<LineRendererView>();
  beam->Initialize(effect, &origin, useSameZ, useSpriteSheet);
  return beam;
}

void LineRendererView::Initialize(Effect effect, SceneObject* origin, bool useSameZ, bool useSpriteSheet) {
  _effect = std::move(effect);
  _effect.OnRecycle({this, [this] { Engine::Destroy(this); }});
  _origin = origin;
  _useSameZ = useSameZ;

  auto lines = GetObject()->GetAll<Engine::LineRenderer>();
  if (lines.empty()) lines = GetObject()->FindAllBelow<Engine::LineRenderer>();
  for (Engine::LineRenderer* line : lines) {
    // Until it is aimed, it has no length.
    line->SetPoints({{}, {}});
    _lines.push_back({line, line->GetSharedMaterials()});
  }
  _ownUVSpeed = GetVector();
  // A picture that runs along the line is no sheet of frames.
  if (!useSpriteSheet || _ownUVSpeed != Engine::Vector4()) return;
  for (Line& line : _lines) {
    auto* sheet = line.Shows->GetObject()->Add<KT::SpriteSheet>();
    sheet->SetFrames(2, 4, 10);
    line.Sheet = sheet;
  }
}

void LineRendererView::UdpateFx(const Vector3& pos, float startWidth, float endWidth) {
  if (!_origin || _lines.empty()) return;
  const Vector3 start = _origin->GetTransform().GetPosition();
  GetTransform().SetPosition(start);
  for (const Line& line : _lines) {
    line.Shows->SetPoint(1, {0, 0, (pos - start).GetLength()});
    line.Shows->SetWidth(startWidth, endWidth);
  }
  GetTransform().LookAt(_useSameZ ? Vector3(pos.X, start.Y, start.Z) : pos);
}

void LineRendererView::UdpateFx(const SceneObject* target, float startWidth, float endWidth) {
  if (target) UdpateFx(target->GetTransform().GetPosition(), startWidth, endWidth);
}

void LineRendererView::UdpateOriginAndTargetFx(SceneObject* origin, const SceneObject* target,
                                               float startWidth, float endWidth) {
  if (origin) _origin = origin;
  if (_origin) GetTransform().SetPosition(_origin->GetTransform().GetPosition());
  UdpateFx(target, startWidth, endWidth);
}

Engine::Vector4 LineRendererView::GetVector() const {
  if (_lines.empty()) return {};
  const auto& materials = _lines.front().Shows->GetSharedMaterials();
  return materials.empty() ? Engine::Vector4() : materials.front()->GetVector(GetUVSpeed());
}

void LineRendererView::UpdateVector(const Engine::Vector4& vectorUVSpeed) {
  for (const Line& line : _lines) line.Shows->GetMaterial().SetVector(GetUVSpeed(), vectorUVSpeed);
}

void LineRendererView::ScaleVector(float factor) {
  Engine::Vector4 speed = _ownUVSpeed;
  speed.X *= factor;
  if (speed != GetVector()) UpdateVector(speed);
}

void LineRendererView::Release(float delay) {
  Engine::Destroy(this);
  _effect.Stop(delay);
}

void LineRendererView::OnDestroy() {
  for (const Line& line : _lines) {
    Engine::Destroy(line.Sheet);
    if (line.Shows) line.Shows->SetMaterials(line.Original);
  }
}

}  // namespace Game::DeterministicBattle::View
