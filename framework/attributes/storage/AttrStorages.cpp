#include "framework/attributes/storage/AttrStorages.h"

#include "engine/core/Console.h"
#include "engine/resources/Preferences.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/core/platform/AndroidContext.h"
#include "framework/core/platform/FileUtils.h"
#include "framework/core/platform/PathsManager.h"

namespace Quarrow::Attributes {
namespace {

/// How often the files of a folder have changed, for all storages that work on it.
std::uint32_t& SyncStatus(const std::string& root) {
  static std::map<std::string, std::uint32_t> counts;
  return counts[root];
}

/// What can't be written holds for this run, and the next save tries again: a full device must not end what
/// the player does.
void WritePreferences(const std::string& key) {
  if (!Engine::Preferences::Get().Save())
    Engine::Console::Write(Engine::LogKind::Warning, "The preferences could not be written", key);
}

}  // namespace

TextAttrStorage::TextAttrStorage(SharedParser parser, SharedSerializer serializer)
    : Parser(parser ? std::move(parser) : std::make_shared<JsonAttrParser>()),
      Serializer(serializer ? std::move(serializer) : std::make_shared<JsonAttrSerializer>()) {}

// ---- preferences ----

std::shared_ptr<Attr> PlayerPrefsAttrStorage::Load(const std::string& key) {
  std::string text = Engine::Preferences::Get().GetText(Prefix + key);
  return text.empty() ? nullptr : Parser->ParseString(std::move(text));
}

void PlayerPrefsAttrStorage::Save(const std::string& key, const Attr& attr) {
  Engine::Preferences::Get().SetText(Prefix + key, Serializer->SerializeString(attr));
  WritePreferences(key);
}

void PlayerPrefsAttrStorage::Remove(const std::string& key) {
  if (!Has(key)) return;
  Engine::Preferences::Get().Delete(Prefix + key);
  WritePreferences(key);
}
bool PlayerPrefsAttrStorage::Has(const std::string& key) {
  return Engine::Preferences::Get().Has(Prefix + key);
}

// ---- files ----

FileAttrStorage::FileAttrStorage() : FileAttrStorage(Utils::PathsManager::AppPersistentDataPath()) {}

std::string FileAttrStorage::GetFile(const std::string& key) const {
  if (!Engine::IsSafePath(key)) throw Engine::ArgumentError("A key can't lead out of the storage's folder");
  return _root + "/" + key;
}

void FileAttrStorage::MarkChanged() {
  ++SyncStatus(_root);
}

std::shared_ptr<Attr> FileAttrStorage::Load(const std::string& key) {
  const std::string file = GetFile(key);
  return Utils::FileUtils::ExistsFile(file) ? Parser->Parse(Utils::FileUtils::ReadAllBytes(file)) : nullptr;
}

void FileAttrStorage::Save(const std::string& key, const Attr& attr) {
  Utils::FileUtils::WriteAllBytes(GetFile(key), Serializer->Serialize(attr), Engine::Access::OwnerOnly);
  MarkChanged();
}

void FileAttrStorage::Remove(const std::string& key) {
  Utils::FileUtils::DeleteFile(GetFile(key));
  MarkChanged();
}

bool FileAttrStorage::Has(const std::string& key) {
  return Utils::FileUtils::ExistsFile(GetFile(key));
}

const std::vector<std::string>& FileAttrStorage::GetStoredKeys() {
  if (_isListed && _syncId == SyncStatus(_root)) return _storedKeys;
  _storedKeys.clear();
  _isListed = Utils::FileUtils::ExistsDirectory(_root);
  if (!_isListed) return _storedKeys;
  _syncId = SyncStatus(_root);
  for (const std::string& file :
       Utils::FileUtils::GetFilesInDirectory(_root).value_or(std::vector<std::string>())) {
    _storedKeys.push_back(std::filesystem::path(file).filename().string());
  }
  return _storedKeys;
}

// ---- the device ----

PersistentAttrStorage::PersistentAttrStorage(SharedParser parser, SharedSerializer serializer,
                                             const std::string& deviceUid, std::string groupPrefix,
                                             std::string customPrefix)
    : TextAttrStorage(std::move(parser), std::move(serializer)),
      _groupPrefix(std::move(groupPrefix)),
      _customPrefix(std::move(customPrefix)),
      _persistentAttrStorage(
          Engine::NewPlatformObject("es.quarrow.engine.base.PersistentAttrStorage",
                                    {Base::AndroidContext::CurrentActivity(), deviceUid})) {}

Engine::PlatformObject& PersistentAttrStorage::GetObject() const {
  return *Engine::Require(_persistentAttrStorage);
}

std::shared_ptr<Attr> PersistentAttrStorage::Load(const std::string& key) {
  const auto text = GetObject().Call("getAttrForKey", {_groupPrefix, _customPrefix, key, std::string()});
  return Parser->ParseString(Engine::As<std::string>(text));
}

void PersistentAttrStorage::Save(const std::string& key, const Attr& attr) {
  GetObject().Call("setAttrForKey", {_groupPrefix, _customPrefix, key, Serializer->SerializeString(attr)});
}

void PersistentAttrStorage::Remove(const std::string& key) {
  GetObject().Call("removeAttrForKey", {_groupPrefix, _customPrefix, key});
}

bool PersistentAttrStorage::Has(const std::string& key) {
  return Engine::As<bool>(GetObject().Call("contains", {_groupPrefix, _customPrefix, key}));
}

// ---- the keychain ----

std::shared_ptr<Attr> KeychainAttrStorage::Load(const std::string& key) {
  std::optional<std::string> text = GetItem(key).GetValue();
  return text ? Parser->ParseString(*std::move(text)) : nullptr;
}

void KeychainAttrStorage::Save(const std::string& key, const Attr& attr) {
  GetItem(key).SetValue(Serializer->SerializeString(attr));
}

void KeychainAttrStorage::Remove(const std::string& key) {
  GetItem(key).Clear();
}
bool KeychainAttrStorage::Has(const std::string& key) {
  return GetItem(key).GetValue().has_value();
}

// ---- two in step ----

std::shared_ptr<Attr> TransitionAttrStorage::LoadFrom(const std::string& key) {
  try {
    return From->Load(key);
  } catch (const Engine::FormatError&) {
    // A damaged text counts as nothing stored: the copy in the other storage repairs it.
    Engine::Console::Write(Engine::LogKind::Warning, "A stored setting was damaged and is read from its copy",
                           key);
    return nullptr;
  }
}

std::shared_ptr<Attr> TransitionAttrStorage::Load(const std::string& key) {
  std::shared_ptr<Attr> attr = LoadFrom(key);
  if (!Attr::IsNullOrEmpty(attr)) {
    // What was read counts, also where its copy can't be written now. Without its identity, the login would
    // make a new player.
    Engine::Guarded("the copy of a stored setting", [&] { To->Save(key, *attr); });
    return attr;
  }
  attr = To->Load(key);
  if (!Attr::IsNullOrEmpty(attr)) From->Save(key, *attr);
  return attr;
}

void TransitionAttrStorage::Restore(const std::string& key, const std::shared_ptr<Attr>& before) {
  if (Attr::IsNullOrEmpty(before)) {
    From->Remove(key);
  } else {
    From->Save(key, *before);
  }
}

void TransitionAttrStorage::Save(const std::string& key, const Attr& attr) {
  const std::shared_ptr<Attr> before = LoadFrom(key);
  From->Save(key, attr);
  try {
    To->Save(key, attr);
  } catch (...) {
    Restore(key, before);
    throw;
  }
}

void TransitionAttrStorage::Remove(const std::string& key) {
  const std::shared_ptr<Attr> before = LoadFrom(key);
  From->Remove(key);
  try {
    To->Remove(key);
  } catch (...) {
    if (!Attr::IsNullOrEmpty(before)) From->Save(key, *before);
    throw;
  }
}

}  // namespace Quarrow::Attributes
