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

const JsonAttrParser kParser;
const JsonAttrSerializer kSerializer;

/// How often the files of a folder have changed, for all storages that work on it.
std::uint32_t& SyncStatus(const std::string& root) {
  static std::map<std::string, std::uint32_t> counts;
  return counts[root];
}

}  // namespace

// ---- preferences ----

std::shared_ptr<Attr> PlayerPrefsAttrStorage::Load(const std::string& key) {
  std::string text = Engine::Preferences::Get().GetText(_prefix + key);
  return text.empty() ? nullptr : kParser.ParseString(std::move(text));
}

void PlayerPrefsAttrStorage::Save(const std::string& key, const Attr& attr) {
  Engine::Preferences& preferences = Engine::Preferences::Get();
  preferences.SetText(_prefix + key, kSerializer.SerializeString(attr));
  if (!preferences.Save()) throw Utils::IOError("Could not write the preferences.");
}

void PlayerPrefsAttrStorage::Remove(const std::string& key) {
  Engine::Preferences::Get().Delete(_prefix + key);
}
bool PlayerPrefsAttrStorage::Has(const std::string& key) {
  return Engine::Preferences::Get().Has(_prefix + key);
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
  return Utils::FileUtils::ExistsFile(file) ? kParser.Parse(Utils::FileUtils::ReadAllBytes(file)) : nullptr;
}

void FileAttrStorage::Save(const std::string& key, const Attr& attr) {
  Utils::FileUtils::WriteAllBytes(GetFile(key), kSerializer.Serialize(attr), Engine::Access::OwnerOnly);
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

PersistentAttrStorage::PersistentAttrStorage(const std::string& deviceUid, std::string customPrefix,
                                             std::string groupPrefix)
    : _groupPrefix(std::move(groupPrefix)),
      _customPrefix(std::move(customPrefix)),
      _persistentAttrStorage(
          Engine::NewPlatformObject("es.quarrow.engine.base.PersistentAttrStorage",
                                    {Base::AndroidContext::CurrentActivity(), deviceUid})) {}

Engine::PlatformObject& PersistentAttrStorage::GetObject() const {
  return *Engine::Require(_persistentAttrStorage);
}

std::shared_ptr<Attr> PersistentAttrStorage::Load(const std::string& key) {
  const auto text = GetObject().Call("getAttrForKey", {_groupPrefix, _customPrefix, key, std::string()});
  return kParser.ParseString(Engine::As<std::string>(text));
}

void PersistentAttrStorage::Save(const std::string& key, const Attr& attr) {
  GetObject().Call("setAttrForKey", {_groupPrefix, _customPrefix, key, kSerializer.SerializeString(attr)});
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
  return text ? kParser.ParseString(*std::move(text)) : nullptr;
}

void KeychainAttrStorage::Save(const std::string& key, const Attr& attr) {
  GetItem(key).SetValue(kSerializer.SerializeString(attr));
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
    return _from.Load(key);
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
    _to->Save(key, *attr);
    return attr;
  }
  attr = _to->Load(key);
  if (!Attr::IsNullOrEmpty(attr)) _from.Save(key, *attr);
  return attr;
}

void TransitionAttrStorage::Restore(const std::string& key, const std::shared_ptr<Attr>& before) {
  if (Attr::IsNullOrEmpty(before)) {
    _from.Remove(key);
  } else {
    _from.Save(key, *before);
  }
}

void TransitionAttrStorage::Save(const std::string& key, const Attr& attr) {
  const std::shared_ptr<Attr> before = LoadFrom(key);
  _from.Save(key, attr);
  try {
    _to->Save(key, attr);
  } catch (...) {
    Restore(key, before);
    throw;
  }
}

void TransitionAttrStorage::Remove(const std::string& key) {
  const std::shared_ptr<Attr> before = LoadFrom(key);
  _from.Remove(key);
  try {
    _to->Remove(key);
  } catch (...) {
    if (!Attr::IsNullOrEmpty(before)) _from.Save(key, *before);
    throw;
  }
}

}  // namespace Quarrow::Attributes
