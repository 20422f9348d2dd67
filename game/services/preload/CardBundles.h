#pragma once

#include <string>
#include <vector>

#include "game/player/Forward.h"
#include "game/services/preload/DownloadClass.h"

/// Which bundles a card needs. A card that brings dragons into battle needs theirs too.
namespace KT::Common::Services {

/// The names to fetch long before a battle: each once, in the order in which they were first needed.
class PreDownloadList {
 public:
  explicit PreDownloadList(const Model::User::GameData& gameData) : _gameData(gameData) {}

  void Add(const Model::User::DragonModel& dragon);
  void Add(const Model::User::SpellModel& spell);
  void Add(const Model::User::BattleTowerModel& tower);
  const std::vector<std::string>& GetNames() const { return _names; }

 private:
  void AddNames(const std::vector<std::string>& names);

  const Model::User::GameData& _gameData;
  std::vector<std::string> _names;
  std::vector<const Model::User::DragonModel*> _expanding;
};

/// What one battle fetches and pools. It begins with the effects of every battle. A name that two cards need
/// stands here twice, and is pooled twice.
class BattleDownloadList {
 public:
  explicit BattleDownloadList(const Model::User::GameData& gameData);

  void Add(const Model::User::DragonModel& dragon);
  void Add(const Model::User::SpellModel& spell);
  void Add(const Model::User::BattleTowerModel& tower);
  const std::vector<DownloadClass>& GetEntries() const { return _entries; }
  /// Each once.
  std::vector<std::string> GetNames() const;

 private:
  void AddUnpooled(ObjectType type, const std::string& name);
  void AddPooled(ObjectType type, const std::vector<std::string>& names, int quantity);

  const Model::User::GameData& _gameData;
  std::vector<DownloadClass> _entries;
  std::vector<const Model::User::DragonModel*> _expanding;
};

}  // namespace KT::Common::Services
