#pragma once

#include <algorithm>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/core/Errors.h"
#include "framework/core/IDisposable.h"

namespace Quarrow::Utils {

/// A member of some object, whatever its type.
class MemberValue {
 public:
  template <class T>
  explicit MemberValue(T& member) : _type(typeid(T)), _member(&member) {}
  MemberValue(std::type_index type, void* member) : _type(type), _member(member) {}

  template <class T>
  bool Is() const {
    return _type == typeid(T);
  }
  /// The member itself. Throws `InvalidOperationError` when it has another type.
  template <class T>
  T& As() const {
    if (!Is<T>()) {
      throw Engine::InvalidOperationError("Argument needs to be of type " +
                                          Engine::Readable(typeid(T).name()));
    }
    return *static_cast<T*>(_member);
  }
  std::string GetTypeName() const { return Engine::Readable(_type.name()); }

 private:
  std::type_index _type;
  void* _member;
};

/// The members that carry an annotation of type `A`, class by class. A class lists its own once:
///
///     MemberAttributes<LocalizeAttribute>::Add(&ShopScreen::_title, {"SHOP_TITLE_KEY", "Shop"});
template <class A>
class MemberAttributes {
 public:
  struct Member {
    A Attribute;
    std::type_index Type;
    std::function<void*(void* object)> Find;
  };

  /// A member may carry several.
  template <class C, class T>
  static void Add(T C::*member, std::type_identity_t<A> attribute) {
    const auto find = [member](void* object) -> void* { return &(static_cast<C*>(object)->*member); };
    Classes()[typeid(C)].push_back({std::move(attribute), typeid(T), find});
  }

  /// In the order in which they were added; they keep their addresses.
  static const std::list<Member>& Of(std::type_index type) { return Classes()[type]; }

 private:
  static std::unordered_map<std::type_index, std::list<Member>>& Classes() {
    static std::unordered_map<std::type_index, std::list<Member>> classes;
    return classes;
  }
};

/// Gives annotated members of some type their value.
template <class A>
struct IMemberAttributeObserver : virtual IDisposable {
  virtual bool Supports(const MemberValue& member, const A& attribute) const = 0;
  virtual void Apply(const MemberValue& member, const A& attribute) = 0;
  virtual std::unique_ptr<IMemberAttributeObserver> Clone() const = 0;
};

/// For members of exactly type `T`.
template <class T, class A>
struct BaseMemberAttributeObserver : IMemberAttributeObserver<A> {
  bool Supports(const MemberValue& member, const A&) const override { return member.Is<T>(); }
  void Apply(const MemberValue& member, const A& attribute) override {
    T& value = member.As<T>();
    value = ApplyType(value, attribute);
  }
  void Dispose() override {}

  /// The member's new value.
  virtual T ApplyType(const T& value, const A& attribute) = 0;
};

/// Passes every annotated member of an object to the observer for its annotation: a copy of the first
/// prototype that supported the member when the annotation was first met.
template <class A>
class MemberAttributeConfiguration : public virtual IDisposable {
 public:
  using Observer = std::shared_ptr<IMemberAttributeObserver<A>>;

  explicit MemberAttributeConfiguration(std::vector<Observer> prototypes = {})
      : _prototypes(std::move(prototypes)) {}

  /// One that is already there isn't added again.
  void AddObserver(const Observer& observer) {
    if (!observer) throw Engine::ArgumentError("observer");
    if (std::find(_prototypes.begin(), _prototypes.end(), observer) == _prototypes.end()) {
      _prototypes.push_back(observer);
    }
  }

  /// Takes the members that the object's own class declares, not those that it inherits. Null is ignored.
  template <class T>
  void Apply(T* object) {
    static_assert(std::is_polymorphic_v<T>, "the object's own class must be known at run time");
    if (!object) return;
    void* whole = dynamic_cast<void*>(object);
    for (const auto& member : MemberAttributes<A>::Of(typeid(*object))) {
      Apply(MemberValue(member.Type, member.Find(whole)), member.Attribute);
    }
  }

  /// Annotations are told apart by their address. Throws `InvalidOperationError` when no observer fits.
  void Apply(const MemberValue& member, const A& attribute) {
    auto found = _observers.find(&attribute);
    if (found == _observers.end()) {
      const auto fits = [&](const Observer& prototype) { return prototype->Supports(member, attribute); };
      const auto prototype = std::find_if(_prototypes.begin(), _prototypes.end(), fits);
      if (prototype == _prototypes.end()) {
        throw Engine::InvalidOperationError("Could not find any way to manage object of type '" +
                                            member.GetTypeName() + "'.");
      }
      found = _observers.emplace(&attribute, (*prototype)->Clone()).first;
    }
    found->second->Apply(member, attribute);
  }

  /// Forgets all observers.
  void Dispose() override {
    for (const Observer& prototype : std::exchange(_prototypes, {})) prototype->Dispose();
    for (const auto& [attribute, observer] : std::exchange(_observers, {})) observer->Dispose();
  }

 private:
  std::vector<Observer> _prototypes;
  std::map<const A*, std::unique_ptr<IMemberAttributeObserver<A>>> _observers;
};

}  // namespace Quarrow::Utils
