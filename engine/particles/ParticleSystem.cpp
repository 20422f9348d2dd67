/*
 * Moves particle systems and trails through time and measures the space they fill. A world's
 * `Particles` part lists the systems that have something to do, and advances them with the
 * animation: particles in the air age and fly first, then new ones are thrown. Playing or enabling
 * puts a system on that list; being disabled, or running dry after a stop, takes it off. Trails
 * need no list, as they renew their points in their own late frame.
 */
#include "engine/particles/ParticleSystem.h"

#include <numbers>

#include "engine/core/Console.h"
#include "engine/render/Blend.h"
#include "engine/scene/World.h"

namespace Engine {

/// The systems of a world that have something to do.
class Particles final : public Watched {
 public:
  explicit Particles(World& world) : _time(world.GetTime()) {
    world.OnAnimation.Add({this, &Particles::Run});
  }

  // Plain pointers, each at most once: `SetIsMoving` keeps the list, and a system must be disabled
  // before it goes away.
  std::vector<ParticleSystem*> Moving;

 private:
  void Run() {
    // Backwards, since `Advance` may take its own system off the list; only places already visited
    // then move up.
    for (std::size_t i = Moving.size(); i-- > 0;) Moving[i]->Advance(_time.GetDelta());
  }

  const Time& _time;
};

namespace {

ENGINE_REGISTER([] {
  Register<ParticleSystem>("ParticleSystem");
  Register<TrailRenderer>("TrailRenderer");
});

}  // namespace

void ReadValue(Span& span, const Data& data, FieldReader&) {
  if (data.GetKind() == Data::Kind::List) {
    if (data.GetCount() != 2) data.Fail("a number or two");
    span = {static_cast<float>(data[0].AsDouble()), static_cast<float>(data[1].AsDouble())};
  } else {
    span = static_cast<float>(data.AsDouble());
  }
}

template <class F>
void ParticleSystem::ForEach(bool withChildren, const F& call) {
  if (!withChildren) return call(*this);
  for (ParticleSystem* system : GetObject()->FindAllBelow<ParticleSystem>(Search::Everything)) call(*system);
}

void ParticleSystem::Play(bool withChildren) {
  ForEach(withChildren, [](ParticleSystem& system) {
    if (system._isPlaying) return;
    system._isPlaying = true;
    // Time counts up from below 0: with a delay of 2 it begins at -2, and nothing is thrown until
    // it passes 0.
    system._time = -system._startDelay;
    system._due = 0;
    // A system that isn't running only notes that it plays; `OnEnable` lists it later.
    system.SetIsMoving(system.IsRunning());
  });
}

void ParticleSystem::Stop(bool withChildren) {
  ForEach(withChildren, [](ParticleSystem& system) { system._isPlaying = false; });
}

void ParticleSystem::Clear(bool withChildren) {
  ForEach(withChildren, [](ParticleSystem& system) { system._particles.clear(); });
}

bool ParticleSystem::IsAlive(bool withChildren) const {
  if (!withChildren) return _isPlaying || !_particles.empty();
  const std::vector<ParticleSystem*> all = GetObject()->FindAllBelow<ParticleSystem>(Search::Everything);
  return std::any_of(all.begin(), all.end(),
                     [](const ParticleSystem* system) { return system->IsAlive(false); });
}

void ParticleSystem::OnEnable() {
  Renderer::OnEnable();
  _random.seed(static_cast<unsigned>(GetObject()->GetId()));
  if (_playsAtOnce) Play(false);
  SetIsMoving(IsAlive(false));
}

void ParticleSystem::OnDisable() {
  SetIsMoving(false);
  // Where only the component is switched off, particles and playing stay as they are and go on
  // when it is enabled again.
  if (!GetObject()->IsActiveInHierarchy()) {
    _isPlaying = false;
    _particles.clear();
  }
  Renderer::OnDisable();
}

void ParticleSystem::SetIsMoving(bool isMoving) {
  if (_isMoving == isMoving) return;
  _isMoving = isMoving;
  std::vector<ParticleSystem*>& moving = World::Get().GetPart<Particles>().Moving;
  if (isMoving) {
    moving.push_back(this);
  } else {
    std::erase(moving, this);
  }
}

void ParticleSystem::Advance(float seconds) {
  seconds *= _speed;
  // The exponent slows equally however time is cut into frames: a drag of 3 leaves about 5% of the
  // speed after a second, in one step or in sixty.
  const float slowing = std::exp(-_drag * seconds);
  for (Particle& particle : _particles) {
    particle.Age += seconds;
    particle.Angle += particle.Spin * seconds;
    particle.Velocity = particle.Velocity * slowing + _gravity * seconds;
    particle.Position += particle.Velocity * seconds;
  }
  std::erase_if(_particles, [](const Particle& particle) { return particle.Age >= particle.Life; });
  if (_isPlaying) {
    const float from = _time;
    _time += seconds;
    const float end = _loops ? _time : std::min(_time, _duration);
    if (_emits && _time > 0) Emit(std::max(from, 0.f), end);
    if (!_loops && _time >= _duration) _isPlaying = false;
  }
  if (!IsAlive(false)) SetIsMoving(false);
}

void ParticleSystem::Emit(float from, float to) {
  _due += _rate * (to - from);
  // Whole particles are thrown and the rest waits: a rate of 10 over 0.25 seconds gives 2.5, so 2
  // now and 0.5 kept for the next step.
  int count = static_cast<int>(_due);
  _due -= static_cast<float>(count);
  const float round = std::max(_duration, 0.01f);
  const float first = std::floor(from / round), last = _loops ? std::floor(to / round) : 0;
  for (const Burst& burst : _bursts) {
    for (float lap = first; lap <= last; lap++) {
      const float time = burst.Time + lap * round;
      // The start is left out and the end counts, so no burst falls into two steps; only one at
      // time 0 needs the exception. With a duration of 5, a looping burst at 1 comes again at 6,
      // in the step from 5.9 to 6.1.
      if ((time > from || (time == 0 && from == 0)) && time <= to) count += burst.Count;
    }
  }
  // What exceeds the limit is dropped, not made up for later.
  for (; count > 0 && static_cast<int>(_particles.size()) < _most; count--) Throw();
}

float ParticleSystem::Choose(const Span& span) {
  return Lerp(span.Least, span.Most, std::uniform_real_distribution<float>(0, 1)(_random));
}

void ParticleSystem::Throw() {
  constexpr float kPi = std::numbers::pi_v<float>;
  const float turn = Choose({0, 2 * kPi});
  // Even over the cap of a ball.
  const float up = Choose({std::cos(_spread * kPi / 180), 1});
  const float aside = std::sqrt(std::max(0.f, 1 - up * up));
  const Vector3 direction{aside * std::cos(turn), up, aside * std::sin(turn)};
  Particle& particle = _particles.emplace_back();
  // The cube root fills the ball evenly; a plain share would crowd the beginnings at its centre.
  particle.Position = direction * (_radius * std::cbrt(Choose({0, 1})));
  particle.Velocity = direction * Choose(_velocity);
  // Kept above 0, as the age is divided by it.
  particle.Life = std::max(0.001f, Choose(_lifetime));
  particle.Size = Choose(_size);
  particle.Angle = Choose(_angle);
  particle.Spin = Choose(_spin);
  particle.Position += Scale(_area, {Choose({-0.5f, 0.5f}), Choose({-0.5f, 0.5f}), Choose({-0.5f, 0.5f})});
  // Particles in the world are converted once, here, so later moves of the object leave them
  // behind; the others stay in its coordinates and follow it.
  if (!_isInWorld) return;
  const Transform& transform = GetTransform();
  particle.Position = transform.ToWorld(particle.Position);
  particle.Velocity = transform.GetRotation() * particle.Velocity;
}

float ParticleSystem::GetSize(const Particle& particle) const {
  return _sizeOverLife ? particle.Size * _sizeOverLife->GetValue(particle.Age / particle.Life)
                       : particle.Size;
}

Color ParticleSystem::GetColor(const Particle& particle) const {
  const float share = particle.Age / particle.Life;
  return _colors.empty() ? Lerp(_startColor, _endColor, share) : Blend(_colors, share);
}

Bounds ParticleSystem::GetBounds() const {
  Bounds bounds;
  for (const Particle& particle : _particles) {
    const Vector3 half = Vector3::One() * (GetSize(particle) * std::max(_stretch, 1.f) / 2);
    bounds.Add(particle.Position - half);
    bounds.Add(particle.Position + half);
  }
  return _isInWorld ? bounds : bounds.In(GetTransform().GetMatrix());
}

// ---- trails ----

void TrailRenderer::OnDisable() {
  Clear();
  Renderer::OnDisable();
}

void TrailRenderer::OnLateFrame() {
  const double now = World::Get().GetTime().GetNow();
  std::erase_if(_points, [this, now](const Point& point) { return now - point.Time > _seconds; });
  const Vector3 position = GetTransform().GetPosition();
  // The first point comes at once, later ones only after a long enough step, so an object at rest
  // adds none and its trail runs out.
  if (_emits && (!_last || (position - *_last).GetLength() >= _leastStep)) {
    _last = position;
    _points.push_back({position, now});
  }
  // `_last` outlives the points, and so tells a trail that has run out from one that has yet to
  // begin.
  if (_destroysWhenEmpty && _last && _points.empty()) Destroy(GetObject());
}

Bounds TrailRenderer::GetBounds() const {
  Bounds bounds;
  const Vector3 half = Vector3::One() * (std::max(_startWidth, _endWidth) / 2);
  for (const Point& point : _points) {
    bounds.Add(point.Position - half);
    bounds.Add(point.Position + half);
  }
  return bounds;
}

}  // namespace Engine
