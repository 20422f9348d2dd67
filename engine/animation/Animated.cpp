#include "engine/animation/Animated.h"

#include "engine/core/Console.h"
#include "engine/scene/World.h"

namespace Engine {

/// What is animated in a world, in the order of enabling.
class Animations final : public Watched {
 public:
  explicit Animations(World& world) : _time(world.GetTime()) {
    world.OnAnimation.Add({this, &Animations::Run});
  }

  struct Call {
    Ref<SceneObject> Object;
    ClipEvent Event;
  };
  std::vector<Animated*> Running;
  std::vector<Call> Calls;

 private:
  void Run() {
    // Clips switch objects on and off, and others with them.
    for (Animated* animated : std::vector(Running)) {
      if (!animated->IsRunning()) continue;
      const float seconds = animated->_ignoresTimeScale ? _time.GetUnscaledDelta() : _time.GetDelta();
      Guarded("an animation", [&] { animated->Advance(seconds); });
    }
    for (const Call& call : std::exchange(Calls, {})) {
      if (call.Object)
        Guarded(call.Event.Method, [&] { call.Object->Send(call.Event.Method, call.Event.Text); });
    }
  }

  const Time& _time;
};

namespace {

Animations& GetAnimations() {
  return World::Get().GetPart<Animations>();
}

constexpr unsigned BitOf(TrackKind kind) {
  return 1u << static_cast<unsigned>(kind);
}

SceneObject* FindMoved(SceneObject& root, std::string_view path) {
  if (path.empty()) return &root;
  if (SceneObject* found = root.FindChild(path)) return found;
  const std::size_t slash = path.find('/');
  SceneObject* first = root.FindBelow(path.substr(0, slash));
  return first && slash != path.npos ? first->FindChild(path.substr(slash + 1)) : first;
}

}  // namespace

void Animated::OnEnable() {
  GetAnimations().Running.push_back(this);
}

void Animated::OnDisable() {
  std::erase(GetAnimations().Running, this);
}

void Animated::Pass(const Clip& clip, float from, float to) {
  if (clip.GetEvents().empty() || to <= from) return;
  const float length = clip.GetLength();
  const float lastRound = clip.Loops() ? std::floor(to / length) : 0;
  for (float round = clip.Loops() ? std::floor(from / length) : 0; round <= lastRound; round++) {
    for (const ClipEvent& event : clip.GetEvents()) {
      const float time = event.Time + round * length;
      if ((time > from || (time == 0 && from == 0)) && time <= to)
        GetAnimations().Calls.push_back({GetObject(), event});
    }
  }
}

// ---- poses ----

void Rig::Forget() {
  _bound.clear();
  _shown.reset();
  // What is known of the others is how they stood before they were ever moved.
  std::erase_if(_parts, [](const Part& part) { return !part.Object; });
}

const Rig::Bound& Rig::Bind(SceneObject& root, const std::shared_ptr<const Clip>& clip) {
  for (const Bound& bound : _bound) {
    if (bound.Of == clip) return bound;
  }
  Bound& bound = _bound.emplace_back(Bound{clip, {}});
  for (const Track& track : clip->GetTracks()) {
    SceneObject* object = FindMoved(root, track.Path);
    int& index = bound.Parts.emplace_back(-1);
    if (!object) continue;
    const auto known = std::find_if(_parts.begin(), _parts.end(),
                                    [object](const Part& part) { return part.Object.Get() == object; });
    index = static_cast<int>(known - _parts.begin());
    if (known == _parts.end()) {
      const Transform& at = object->GetTransform();
      const Pose rest{at.GetLocalPosition(), at.GetLocalRotation(), at.GetLocalScale()};
      _parts.push_back({object, rest, rest});
    }
    _parts[static_cast<std::size_t>(index)].Moved |= BitOf(track.Moves);
  }
  return bound;
}

void Rig::Blend(const Bound& bound, const Playing& playing) {
  std::vector<Pose>& poses = _poses;
  poses.clear();
  for (const Part& part : _parts) poses.push_back(playing.IsOnTop ? part.Now : part.Rest);
  const Clip& clip = *playing.Of;
  for (std::size_t i = 0; i < bound.Parts.size(); i++) {
    if (bound.Parts[i] < 0) continue;
    const auto index = static_cast<std::size_t>(bound.Parts[i]);
    const Track& track = clip.GetTracks()[i];
    const Vector3 value = track.GetValue(clip.GetPlace(clip.GetPlace(playing.Time) - track.Delay));
    const Pose& rest = _parts[index].Rest;
    SceneObject* object = _parts[index].Object.Get();
    switch (track.Moves) {
      case TrackKind::Position:
        poses[index].Position = rest.Position + value;
        break;
      case TrackKind::Rotation:
        poses[index].Rotation = rest.Rotation * Quaternion::FromEuler(value);
        break;
      case TrackKind::Scale:
        poses[index].Scale = Scale(rest.Scale, value);
        break;
      case TrackKind::Active:
        if (object && playing.Weight >= 0.5f) object->SetIsActive(value.X >= 0.5f);
        break;
      case TrackKind::Method:
        if (object && playing.Weight >= 0.5f) object->Send(track.Method, static_cast<double>(value.X));
        break;
    }
  }
  for (std::size_t i = 0; i < _parts.size() && i < poses.size(); i++) {
    Pose& now = _parts[i].Now;
    if (playing.Weight >= 1) {
      now = poses[i];
    } else {
      now.Position = Lerp(now.Position, poses[i].Position, playing.Weight);
      now.Rotation = Slerp(now.Rotation, poses[i].Rotation, playing.Weight);
      now.Scale = Lerp(now.Scale, poses[i].Scale, playing.Weight);
    }
  }
}

void Rig::Show(SceneObject& root, std::span<const Playing> clips, bool movesRoot) {
  // A pose that stands costs no more than this.
  std::vector<Shown> shown;
  for (const Playing& playing : clips)
    shown.push_back({playing.Of.get(), playing.Of->GetPlace(playing.Time), playing.Weight});
  if (shown == _shown) return;
  _shown = std::move(shown);
  for (const Playing& playing : clips) Bind(root, playing.Of);
  for (Part& part : _parts) part.Now = part.Rest;
  for (const Playing& playing : clips) Blend(Bind(root, playing.Of), playing);
  for (const Part& part : _parts) {
    SceneObject* object = part.Object.Get();
    if (!object) continue;
    Transform& at = object->GetTransform();
    const auto moves = [&part](TrackKind kind) { return (part.Moved & BitOf(kind)) != 0; };
    // What stays in its place shall not look as if it had moved.
    if (movesRoot || object != &root) {
      if (moves(TrackKind::Position) && at.GetLocalPosition() != part.Now.Position)
        at.SetLocalPosition(part.Now.Position);
      if (moves(TrackKind::Rotation) && at.GetLocalRotation() != part.Now.Rotation)
        at.SetLocalRotation(part.Now.Rotation);
    }
    if (moves(TrackKind::Scale) && at.GetLocalScale() != part.Now.Scale) at.SetLocalScale(part.Now.Scale);
  }
}

}  // namespace Engine
