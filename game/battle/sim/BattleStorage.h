#pragma once

#include <memory_resource>
#include <type_traits>
#include <utility>

namespace Game::DeterministicBattle {

/// The memory of one battle. It grows by whole blocks and gives nothing back before the battle goes: targets,
/// senders and views refer to units that left the board long ago.
class BattleStorage {
 public:
  BattleStorage();
  BattleStorage(const BattleStorage&) = delete;
  BattleStorage& operator=(const BattleStorage&) = delete;
  ~BattleStorage();

  /// Makes an object that lives as long as the battle.
  template <class T, class... Arguments>
  T* Make(Arguments&&... arguments) {
    void* place = _blocks.allocate(sizeof(T), alignof(T));
    T* object = ::new (place) T(std::forward<Arguments>(arguments)...);
    if constexpr (!std::is_trivially_destructible_v<T>) {
      Remember(object, [](void* made) { static_cast<T*>(made)->~T(); });
    }
    return object;
  }

  /// For lists.
  std::pmr::memory_resource* GetResource() { return &_blocks; }

 private:
  struct Made {
    void* Object;
    void (*Destroy)(void*);
    Made* Before;
  };
  void Remember(void* object, void (*destroy)(void*));

  std::pmr::monotonic_buffer_resource _blocks;
  Made* _last = nullptr;
};

}  // namespace Game::DeterministicBattle
