/*
 * Looks the description up by its key on each call, so the model stores only the key.
 */
#include "game/model/vuzazozuzar/VuzazozuzarCollection.h"

#include "game/utils/LocalizationUtils.h"

namespace KT::Model::Game::Vuzazozuzar {

std::string VuzazozuzarCollection::GetDescription() const {
  return Quarrow::Locale::LocalizationUtils::GetLocalizedString(DescriptionKey);
}

}  // namespace KT::Model::Game::Vuzazozuzar
