#pragma once

#include <random>

#include "engine/render/Renderer.h"
#include "engine/tween/Curve.h"

namespace Engine {

/// A number by chance between two. Files give both, or one for a fixed number.
struct Span {
  float Least = 0;
  float Most = 0;

  Span(float value = 0) : Least(value), Most(value) {}
  Span(float least, float most) : Least(least), Most(most) {}
};
void ReadValue(Span& span, const Data& data, FieldReader& reader);

/// How a particle's picture stands: towards the camera, flat on the ground, or drawn out along its way.
enum class Facing : int { Camera, Up, Way };
BOOST_DESCRIBE_ENUM(Facing, Camera, Up, Way)

/// Many small pictures that are thrown out, fly and fade.
///
/// It plays from the moment when its object is active, unless told otherwise. Playing goes on until its
/// duration is over, or without end when it loops; stopping lets the pictures in the air live out their time.
/// Calls that name children mean all systems on and below the object, inactive ones included.
class ParticleSystem final : public Renderer {
 public:
  struct Particle {
    Vector3 Position;
    Vector3 Velocity;
    float Age = 0;
    float Life = 0;
    float Size = 0;  // at its beginning
    float Angle = 0;
    float Spin = 0;
  };
  struct Burst {
    float Time = 0;
    int Count = 0;
  };

  /// Begins anew, unless it plays already.
  void Play(bool withChildren = true);
  void Stop(bool withChildren = true);
  /// Removes the pictures in the air, and plays on.
  void Clear(bool withChildren = true);

  bool IsPlaying() const { return _isPlaying; }
  /// Whether anything is seen, or still to come.
  bool IsAlive(bool withChildren = true) const;
  /// A switch of its own, beside playing.
  bool IsEmitting() const { return _emits; }
  void SetIsEmitting(bool emits) { _emits = emits; }

  /// How fast its time passes.
  float GetSpeed() const { return _speed; }
  void SetSpeed(float speed) { _speed = speed; }
  float GetStartDelay() const { return _startDelay; }
  void SetStartDelay(float seconds) { _startDelay = seconds; }
  float GetDuration() const { return _duration; }
  bool Loops() const { return _loops; }
  void SetLoops(bool loops) { _loops = loops; }
  const Span& GetLifetime() const { return _lifetime; }
  void SetLifetime(const Span& seconds) { _lifetime = seconds; }
  void SetRate(float perSecond) { _rate = perSecond; }
  void SetBursts(std::vector<Burst> bursts) { _bursts = std::move(bursts); }

  /// In the world, or in the coordinates of the object.
  const std::vector<Particle>& GetParticles() const { return _particles; }
  bool IsInWorld() const { return _isInWorld; }
  Facing GetFacing() const { return _facing; }
  float GetStretch() const { return _stretch; }
  float GetNearer() const { return _nearer; }
  float GetSize(const Particle& particle) const;
  Color GetColor(const Particle& particle) const;
  using Renderer::GetColor;

  Bounds GetBounds() const override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class Particles;

  template <class F>
  void ForEach(bool withChildren, const F& call);
  void Advance(float seconds);
  void Emit(float from, float to);
  void Throw();
  float Choose(const Span& span);
  void SetIsMoving(bool isMoving);

  float _duration = 5;
  bool _loops = true;
  bool _playsAtOnce = true;
  float _startDelay = 0;
  float _speed = 1;
  bool _emits = true;
  float _rate = 10;
  std::vector<Burst> _bursts;
  int _most = 500;
  // Of each picture.
  Span _lifetime{2};
  Span _velocity{3};
  Span _size{0.5f};
  Span _angle;
  /// In degrees per second.
  Span _spin;
  Facing _facing = Facing::Camera;
  /// How many times as high as wide a picture is.
  float _stretch = 1;
  /// Pictures are drawn so much nearer to the camera, so that the figure which they lie on doesn't swallow
  /// them.
  float _nearer = 0;
  /// In degrees, around the upward axis of the object; 180 throws them everywhere.
  float _spread = 25;
  /// Of the ball in which they begin.
  float _radius = 0;
  /// The size of a box over which their beginnings are scattered as well.
  Vector3 _area;
  Vector3 _gravity;
  /// How quickly the air slows them: at 3 they have all but stopped after a second.
  float _drag = 0;
  Color _startColor;
  Color _endColor;
  /// Where given, they stand for the two above, and blend evenly over a picture's life.
  std::vector<Color> _colors;
  /// As shares of the size at its beginning; without a curve it keeps that.
  std::shared_ptr<Curve> _sizeOverLife;
  bool _isInWorld = false;

  std::vector<Particle> _particles;
  std::minstd_rand _random;
  float _time = 0;  // below 0 during the start delay
  float _due = 0;   // parts of pictures that the rate has yet to give
  bool _isPlaying = false;
  bool _isMoving = false;  // among those that the frame moves

  BOOST_DESCRIBE_CLASS(ParticleSystem, (Renderer), (), (),
                       (_duration, _loops, _playsAtOnce, _startDelay, _speed, _emits, _rate, _bursts, _most,
                        _lifetime, _velocity, _size, _angle, _spread, _radius, _gravity, _startColor,
                        _endColor, _sizeOverLife, _isInWorld, _spin, _facing, _stretch, _area, _drag, _colors,
                        _nearer))
};
BOOST_DESCRIBE_STRUCT(ParticleSystem::Burst, (), (Time, Count))

/// A band that its object leaves behind for some seconds.
class TrailRenderer final : public Renderer {
 public:
  struct Point {
    Vector3 Position;
    double Time;
  };

  float GetSeconds() const { return _seconds; }
  void SetSeconds(float seconds) { _seconds = seconds; }
  bool IsEmitting() const { return _emits; }
  void SetIsEmitting(bool emits) { _emits = emits; }
  /// Whether the object is destroyed once it has stood still for so long that the trail has gone.
  void SetDestroysWhenEmpty(bool destroys) { _destroysWhenEmpty = destroys; }
  void Clear() { _points.clear(), _last.reset(); }
  /// In the world, the oldest first.
  const std::vector<Point>& GetPoints() const { return _points; }
  float GetStartWidth() const { return _startWidth; }
  float GetEndWidth() const { return _endWidth; }
  const Color& GetStartColor() const { return _startColor; }
  const Color& GetEndColor() const { return _endColor; }

  Bounds GetBounds() const override;
  void OnLateFrame() override;
  void OnDisable() override;

 private:
  float _seconds = 1;
  float _leastStep = 0.1f;
  float _startWidth = 0.5f;
  float _endWidth = 0;
  Color _startColor;
  Color _endColor{1, 1, 1, 0};
  bool _emits = true;
  bool _destroysWhenEmpty = false;
  std::vector<Point> _points;
  std::optional<Vector3> _last;

  BOOST_DESCRIBE_CLASS(TrailRenderer, (Renderer), (), (),
                       (_seconds, _leastStep, _startWidth, _endWidth, _startColor, _endColor, _emits,
                        _destroysWhenEmpty))
};

}  // namespace Engine
