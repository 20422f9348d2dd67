#pragma once

#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/core/Errors.h"

namespace Quarrow::Attributes {
class AttrDic;
}

namespace Quarrow::Social {

using Attributes::AttrDic;

/// A player as alliances, chat and rankings show one: a set of components, at most one of each class, which
/// different modules read from the same document.
class SocialPlayer final {
 public:
  struct IComponent {
    virtual ~IComponent() = default;
    /// For engineers.
    virtual std::string ToString() const = 0;
  };

  /// Every player that a factory made has this one.
  struct BasicData final : IComponent {
    std::string ToString() const override;

    std::string Uid;
    std::string Name;
    int Level = 0;
    int Score = 0;
  };

  /// Takes the place of one of exactly the same class.
  void AddComponent(std::shared_ptr<IComponent> component);
  /// Null when there is none of exactly this class: a component isn't found under its base.
  template <class T>
  T* GetComponent() const {
    return static_cast<T*>(Find(typeid(T)));
  }
  template <class T>
  bool HasComponent() const {
    return Find(typeid(T)) != nullptr;
  }

  // Of the `BasicData`; they throw without it.
  const std::string& GetUid() const { return GetBasicData().Uid; }
  const std::string& GetName() const { return GetBasicData().Name; }
  int GetLevel() const { return GetBasicData().Level; }
  int GetScore() const { return GetBasicData().Score; }

  std::string ToString() const;

 private:
  const BasicData& GetBasicData() const { return *Engine::Require(GetComponent<BasicData>()); }
  IComponent* Find(const std::type_info& type) const;

  std::vector<std::shared_ptr<IComponent>> _components;
};

using PlayerPtr = std::shared_ptr<SocialPlayer>;

/// Makes players from documents, by asking each module that has something to say of a player.
class SocialPlayerFactory final {
 public:
  struct IFactory {
    virtual ~IFactory() = default;
    /// Null when the document holds nothing of this kind.
    virtual std::shared_ptr<SocialPlayer::IComponent> CreateElement(const AttrDic& dic) const = 0;
  };

  /// Has the factory of `SocialPlayer::BasicData`.
  SocialPlayerFactory();

  /// Players made from now on have its component.
  void AddFactory(std::shared_ptr<const IFactory> factory) { _factories.push_back(std::move(factory)); }
  PlayerPtr CreateSocialPlayer(const AttrDic& dic) const;
  void ParseSocialPlayer(SocialPlayer& player, const AttrDic& dic) const;

 private:
  std::vector<std::shared_ptr<const IFactory>> _factories;
};

}  // namespace Quarrow::Social
