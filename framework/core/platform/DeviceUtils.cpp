/*
 * Saves textures as PNG files, opens letters in the mail program and sets how far a pointer must
 * move before a drag begins. The threshold is set once, when the component starts, on the pointer
 * object that `Engine::Pointer::Get` hands out.
 */
#include "framework/core/platform/DeviceUtils.h"

#include "engine/core/Text.h"
#include "engine/platform/Platform.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/UICamera.h"
#include "framework/core/platform/FileUtils.h"

namespace Quarrow::Utils {

ENGINE_REGISTER([] {
  Engine::Register<PixelDragThresholdCorrector>("Quarrow.Utils.PixelDragThresholdCorrector");
});

Base::Error ImageUtils::SaveTextureToFile(const Engine::Texture& texture, const std::string& fileName) {
  // Whatever encoding or writing throws, such as the `IOError` for a read-only target, reaches the
  // caller as a returned error.
  try {
    const std::string file = texture.EncodePng();
    FileUtils::WriteAllBytes(fileName, {reinterpret_cast<const std::uint8_t*>(file.data()), file.size()});
    return {};
  } catch (const std::exception& error) {
    return Base::Error(std::string("Could not write the file. ") + error.what());
  }
}

void EmailUtils::SendEmail(const std::string& mailto, const std::string& subject, const std::string& body) {
  Engine::OpenUrl("mailto:" + mailto + "?subject=" + EscapeUrl(subject) + "&body=" + EscapeUrl(body));
}

std::string EmailUtils::EscapeUrl(const std::string& url) {
  return Engine::EscapeUrl(url);
}

// Whole-number division rounds down: 420 dots per inch give 420 * 6 / 210 = 12 pixels, 160 give
// 960 / 210 = 4, and below 35 the result is 0.
int PixelDragThresholdCorrector::GetThreshold(float dotsPerInch) {
  constexpr int kBaseThreshold = 6, kBaseDensity = 210;
  return static_cast<int>(dotsPerInch) * kBaseThreshold / kBaseDensity;
}

void PixelDragThresholdCorrector::OnStart() {
  if (!Get<Engine::UICamera>()) return;
  Engine::Pointer::Get().SetDragThreshold(static_cast<float>(GetThreshold(Engine::Screen::GetDotsPerInch())));
}

}  // namespace Quarrow::Utils
