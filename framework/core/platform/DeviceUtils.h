#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "framework/core/Error.h"

namespace Engine {
class Texture;
}

namespace Quarrow::Utils {

namespace ImageUtils {
/// As a PNG file.
Base::Error SaveTextureToFile(const Engine::Texture& texture, const std::string& fileName);
}  // namespace ImageUtils

namespace EmailUtils {
/// Opens the device's mail program with a letter begun.
void SendEmail(const std::string& mailto, const std::string& subject, const std::string& body);
std::string EscapeUrl(const std::string& url);
}  // namespace EmailUtils

/// Lets a finger move as far on a finer screen as on a coarse one before a tap becomes a drag. It stands on
/// the object of the interface's camera.
class PixelDragThresholdCorrector final : public Engine::Component {
 public:
  static int GetThreshold(float dotsPerInch);

 private:
  void OnStart() override;
};

}  // namespace Quarrow::Utils
