#pragma once

#include <typeindex>

#include "engine/core/Callback.h"
#include "framework/core/io/INetworkShareable.h"

namespace Quarrow::Lockstep {

/// Something that a player does to the battle.
class ILockstepCommand : public IO::INetworkShareable {
 public:
  virtual std::unique_ptr<ILockstepCommand> Clone() const = 0;
};

/// Base of a command that is cloned by copying.
template <class T>
class LockstepCommand : public ILockstepCommand {
 public:
  std::unique_ptr<ILockstepCommand> Clone() const override {
    return std::make_unique<T>(static_cast<const T&>(*this));
  }
};

/// A class of commands; a command matches its own class and those that it derives from.
class CommandClass {
 public:
  template <class T>
  static CommandClass Of() {
    return {typeid(T),
            [](const ILockstepCommand& command) { return dynamic_cast<const T*>(&command) != nullptr; }};
  }
  bool Matches(const ILockstepCommand& command) const {
    return _index == typeid(command) || _derives(command);
  }
  friend bool operator==(const CommandClass& a, const CommandClass& b) { return a._index == b._index; }

 private:
  CommandClass(std::type_index index, bool (*derives)(const ILockstepCommand&))
      : _index(index), _derives(derives) {}

  std::type_index _index;
  bool (*_derives)(const ILockstepCommand&);
};

/// Carries out a command for the player with that number.
template <class T>
class ILockstepCommandLogicOf {
 public:
  virtual ~ILockstepCommandLogicOf() = default;
  virtual void Apply(const T& data, std::uint8_t playerNum) = 0;
};
using ILockstepCommandLogic = ILockstepCommandLogicOf<ILockstepCommand>;

/// The logic that a callback is.
template <class T>
class ActionLockstepCommandLogic final : public ILockstepCommandLogicOf<T> {
 public:
  using Action = Engine::Callback<void()>;
  using DataAction = Engine::Callback<void(const T&)>;
  using PlayerAction = Engine::Callback<void(const T&, std::uint8_t)>;

  explicit ActionLockstepCommandLogic(Action action) : _action(std::move(action)) {}
  explicit ActionLockstepCommandLogic(DataAction action) : _dataAction(std::move(action)) {}
  explicit ActionLockstepCommandLogic(PlayerAction action) : _playerAction(std::move(action)) {}

  void Apply(const T& data, std::uint8_t playerNum) override {
    _action();
    _dataAction(data);
    _playerAction(data, playerNum);
  }

 private:
  Action _action;
  DataAction _dataAction;
  PlayerAction _playerAction;
};

/// Hands commands of class T to the logic made for them, and ignores all others.
template <class T>
class LockstepCommandLogic final : public ILockstepCommandLogic {
 public:
  using Inner = ILockstepCommandLogicOf<T>;

  /// Without an inner one it does nothing.
  explicit LockstepCommandLogic(std::shared_ptr<Inner> inner) : _inner(std::move(inner)) {}
  template <class Action>
  requires std::constructible_from<ActionLockstepCommandLogic<T>, Action>
  explicit LockstepCommandLogic(Action action)
      : _inner(std::make_shared<ActionLockstepCommandLogic<T>>(std::move(action))) {}

  void Apply(const ILockstepCommand& data, std::uint8_t playerNum) override {
    const T* command = dynamic_cast<const T*>(&data);
    if (command && _inner) _inner->Apply(*command, playerNum);
  }

 private:
  std::shared_ptr<Inner> _inner;
};

}  // namespace Quarrow::Lockstep
