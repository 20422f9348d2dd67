/*
 * Replaces a label's text with its localized form, and fills the configuration with one observer
 * for strings and one for labels, both over the same localization.
 */
#include "framework/services/locale/LocalizeAttribute.h"

#include "engine/ui/text/Label.h"

namespace Quarrow::Locale {

Engine::Ref<Engine::Label> UITextLocalizeAttributeObserver::ApplyType(const Engine::Ref<Engine::Label>& label,
                                                                      const LocalizeAttribute& attribute) {
  // A null label passes through untouched. Otherwise the change is made inside the label, so the
  // reference that came in is also the one returned.
  if (label) label->SetText(GetString(label->GetText(), attribute));
  return label;
}

LocalizeAttributeConfiguration::LocalizeAttributeConfiguration(const Localization& localization,
                                                               std::vector<Observer> prototypes)
    : MemberAttributeConfiguration(std::move(prototypes)) {
  AddObserver(std::make_shared<StringLocalizeAttributeObserver>(localization));
  AddObserver(std::make_shared<UITextLocalizeAttributeObserver>(localization));
}

}  // namespace Quarrow::Locale
