/*
 * Turns the text of a marked member into its localized form, with one observer for each kind of
 * member. Both observers share a base template that picks the key and asks the localization. They
 * differ in where the result goes: a string comes back as a new value, while a label is changed in
 * place and returned. The localization is held by reference all the way through, so it must
 * outlive the configuration, the observers and their clones.
 */
#pragma once

#include "engine/core/Ref.h"
#include "framework/core/toolkit/MemberAttributeConfiguration.h"
#include "framework/services/locale/Localization.h"

namespace Engine {
class Label;
}

namespace Quarrow::Locale {

/// Marks a text or a label of a framework screen, which is then localized whenever the screen shows:
///
///     Utils::MemberAttributes<LocalizeAttribute>::Add(&ErrorPopup::_message, {});
struct LocalizeAttribute {
  /// Without one, the member's present text is the key.
  std::string Key;
  // Goes to the localization beside the key on each lookup, and has no part in choosing the key.
  std::string Default;
};

template <class T>
class BaseLocalizeAttributeObserver : public Utils::BaseMemberAttributeObserver<T, LocalizeAttribute> {
 public:
  explicit BaseLocalizeAttributeObserver(const Localization& localization) : _localization(localization) {}

 protected:
  // An explicit key wins over the text: with Key "ok" and text "Hello" the lookup uses "ok", and
  // with an empty Key it uses "Hello".
  std::string GetString(const std::string& text, const LocalizeAttribute& attribute) const {
    return _localization.Get(attribute.Key.empty() ? text : attribute.Key, attribute.Default);
  }

 private:
  const Localization& _localization;
};

using ILocalizeObserver = Utils::IMemberAttributeObserver<LocalizeAttribute>;

class StringLocalizeAttributeObserver final : public BaseLocalizeAttributeObserver<std::string> {
 public:
  using BaseLocalizeAttributeObserver::BaseLocalizeAttributeObserver;
  std::string ApplyType(const std::string& text, const LocalizeAttribute& attribute) override {
    return GetString(text, attribute);
  }
  // The copy shares the localization with its source, since the base holds only a reference to it.
  std::unique_ptr<ILocalizeObserver> Clone() const override {
    return std::make_unique<StringLocalizeAttributeObserver>(*this);
  }
};

class UITextLocalizeAttributeObserver final
    : public BaseLocalizeAttributeObserver<Engine::Ref<Engine::Label>> {
 public:
  using BaseLocalizeAttributeObserver::BaseLocalizeAttributeObserver;
  Engine::Ref<Engine::Label> ApplyType(const Engine::Ref<Engine::Label>& label,
                                       const LocalizeAttribute& attribute) override;
  std::unique_ptr<ILocalizeObserver> Clone() const override {
    return std::make_unique<UITextLocalizeAttributeObserver>(*this);
  }
};

/// Knows texts and labels, after whatever the given observers know.
class LocalizeAttributeConfiguration final : public Utils::MemberAttributeConfiguration<LocalizeAttribute> {
 public:
  explicit LocalizeAttributeConfiguration(const Localization& localization,
                                          std::vector<Observer> prototypes = {});
};

}  // namespace Quarrow::Locale
