#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/attributes/IAttrParser.h"
#include "framework/core/IDisposable.h"
#include "framework/core/platform/KeychainItem.h"

namespace Engine {
class PlatformObject;
}

namespace Quarrow::Attributes {

/// Keeps trees under text keys from one run to the next, each as a text. A key that has nothing loads
/// as an absent node or as an EMPTY value: ask `Attr::IsNullOrEmpty`. A text that was damaged throws.
class IAttrStorage {
 public:
  virtual ~IAttrStorage() = default;
  virtual std::shared_ptr<Attr> Load(const std::string& key) = 0;
  virtual void Save(const std::string& key, const Attr& attr) = 0;
  virtual void Remove(const std::string& key) = 0;
  virtual bool Has(const std::string& key) = 0;
};

/// A storage that turns trees into texts itself: JSON, unless it is told otherwise.
class TextAttrStorage : public IAttrStorage {
 public:
  using SharedParser = std::shared_ptr<const IAttrParser>;
  using SharedSerializer = std::shared_ptr<const IAttrSerializer>;

  SharedParser Parser;
  SharedSerializer Serializer;

 protected:
  /// Null stands for JSON.
  explicit TextAttrStorage(SharedParser parser = {}, SharedSerializer serializer = {});
};

/// In the preferences, which go with the app.
class PlayerPrefsAttrStorage final : public TextAttrStorage {
 public:
  explicit PlayerPrefsAttrStorage(std::string prefix = {}) : Prefix(std::move(prefix)) {}
  std::shared_ptr<Attr> Load(const std::string& key) override;
  void Save(const std::string& key, const Attr& attr) override;
  void Remove(const std::string& key) override;
  bool Has(const std::string& key) override;

  /// Stands before each key.
  std::string Prefix;
};

/// In a folder, a file for each key, readable by its owner only. A key with "/" in it stands in a folder
/// below.
class FileAttrStorage final : public TextAttrStorage {
 public:
  /// The app's persistent folder.
  FileAttrStorage();
  explicit FileAttrStorage(std::string root) : _root(std::move(root)) {}
  FileAttrStorage(SharedParser parser, SharedSerializer serializer, std::string root)
      : TextAttrStorage(std::move(parser), std::move(serializer)), _root(std::move(root)) {}

  std::shared_ptr<Attr> Load(const std::string& key) override;
  void Save(const std::string& key, const Attr& attr) override;
  void Remove(const std::string& key) override;
  bool Has(const std::string& key) override;

  /// The keys directly in the folder. They are listed anew after a change by any storage of this folder.
  const std::vector<std::string>& GetStoredKeys();

 private:
  std::string GetFile(const std::string& key) const;
  void MarkChanged();

  std::string _root;
  std::vector<std::string> _storedKeys;
  std::uint32_t _syncId = 0;
  bool _isListed = false;
};

/// In what the device keeps for the app even when it is removed. A key that has nothing loads as EMPTY.
class PersistentAttrStorage final : public TextAttrStorage, public virtual IDisposable {
 public:
  PersistentAttrStorage(const std::string& deviceUid, std::string customPrefix)
      : PersistentAttrStorage({}, {}, deviceUid, {}, std::move(customPrefix)) {}
  PersistentAttrStorage(SharedParser parser, SharedSerializer serializer, const std::string& deviceUid,
                        std::string groupPrefix, std::string customPrefix);
  std::shared_ptr<Attr> Load(const std::string& key) override;
  void Save(const std::string& key, const Attr& attr) override;
  void Remove(const std::string& key) override;
  bool Has(const std::string& key) override;
  /// After this it can't be used any more.
  void Dispose() override { _persistentAttrStorage.reset(); }

 private:
  Engine::PlatformObject& GetObject() const;

  std::string _groupPrefix;
  std::string _customPrefix;
  std::shared_ptr<Engine::PlatformObject> _persistentAttrStorage;
};

/// In the keychain of an iPhone. Elsewhere every call throws.
class KeychainAttrStorage final : public TextAttrStorage {
 public:
  KeychainAttrStorage(std::string prefix, std::string accessGroup, std::string service)
      : Prefix(std::move(prefix)), AccessGroup(std::move(accessGroup)), Service(std::move(service)) {}
  std::shared_ptr<Attr> Load(const std::string& key) override;
  void Save(const std::string& key, const Attr& attr) override;
  void Remove(const std::string& key) override;
  bool Has(const std::string& key) override;

  std::string Prefix;
  std::string AccessGroup;
  std::string Service;

 private:
  IosKeychain::KeychainItem GetItem(const std::string& key) const {
    return {Prefix + key, AccessGroup, Service};
  }
};

/// Reads from one storage first and keeps another in step with it. A change that the second refuses is undone
/// in the first.
class TransitionAttrStorage final : public IAttrStorage {
 public:
  TransitionAttrStorage(IAttrStorage& from, std::shared_ptr<IAttrStorage> to)
      : From(&from), To(std::move(to)) {}
  std::shared_ptr<Attr> Load(const std::string& key) override;
  void Save(const std::string& key, const Attr& attr) override;
  void Remove(const std::string& key) override;
  bool Has(const std::string& key) override { return From->Has(key) || To->Has(key); }

  /// Belongs to someone else, and outlives this storage.
  IAttrStorage* From;
  std::shared_ptr<IAttrStorage> To;

 private:
  std::shared_ptr<Attr> LoadFrom(const std::string& key);
  void Restore(const std::string& key, const std::shared_ptr<Attr>& before);
};

}  // namespace Quarrow::Attributes
