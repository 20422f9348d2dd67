#pragma once

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/model/resources/Resource.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// A coin, a gem or a star that pops up and flies across the interface, to its counter or away from it. All
/// places are in the interface's world.
class CollectParticle : public Component {
 public:
  /// The counter that a piece belongs to.
  struct Counter {
    Vector3 Icon;
    /// When a piece has arrived.
    Callback<void()> Pulse;
  };

  /// How many are alive. Each counts from its wake to its end, however that comes.
  static int GetCount();
  static void SetCount(int count);

  /// It pops up the smaller, the larger `scaleFactor` is; 2 is its own size.
  virtual void InitCollect(const Counter& counter, const Vector3& origin, float scaleFactor,
                           Model::Game::Resource::Type type, int quantity, float factorTimeMovement);
  /// From the counter to `end`, within so many seconds.
  void InitSpend(const Counter& counter, const Vector3& end, float time);
  /// Its arrival.
  void Destroy();

  void OnWake() override { SetCount(GetCount() + 1); }
  void OnDestroy() override { SetCount(GetCount() - 1); }

 private:
  Routine Fly(Vector3 origin, Vector3 end, float size, float popSeconds, float flightSeconds);

  OptionalRef<Sprite> _sprite;
  Callback<void()> _pulse;

  BOOST_DESCRIBE_CLASS(CollectParticle, (), (), (), (_sprite))
};

namespace FX {

/// For what has no counter: its icon and amount rise and fade.
class CollectQuantityParticle final : public CollectParticle {
 public:
  void InitCollect(const Counter& counter, const Vector3& origin, float scaleFactor,
                   Model::Game::Resource::Type type, int quantity, float factorTimeMovement) override;

 private:
  Ref<Sprite> _resourceSprite;
  Ref<Label> _quantityLabel;
  Ref<Widget> _container;
  Vector3 _offset{0, 150, 0};

  BOOST_DESCRIBE_CLASS(CollectQuantityParticle, (CollectParticle), (), (),
                       (_resourceSprite, _quantityLabel, _container, _offset))
};

/// The same with a downloaded picture. It isn't counted.
class CollectTextureQuantityParticle final : public Component {
 public:
  void InitCollect(const Vector3& origin, int quantity, const std::string& textureName, float delay);

 private:
  Ref<Picture> _resourceTexure;
  Ref<Label> _quantityLabel;
  Ref<Widget> _container;
  Vector3 _offset{0, 150, 0};

  BOOST_DESCRIBE_CLASS(CollectTextureQuantityParticle, (), (), (),
                       (_resourceTexure, _quantityLabel, _container, _offset))
};

}  // namespace FX
}  // namespace KT
