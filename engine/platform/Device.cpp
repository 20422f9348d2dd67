#include "engine/platform/Device.h"

#include <unistd.h>

#include <random>
#include <thread>

#include "engine/core/Files.h"

namespace Engine {
namespace {

/// Preferences may be deleted by the client; the phone would still know itself.
std::string GetLastingId() {
  const std::filesystem::path file = Folders::Get().Persistent / "device-id";
  std::string id = ReadFile(file).value_or("");
  if (id.size() == 16) return id;
  std::random_device random;
  id.clear();
  while (id.size() < 16) id += "0123456789abcdef"[random() % 16];
  WriteFile(file, id, Access::OwnerOnly);
  return id;
}

}  // namespace

Device& Device::Get() {
  static Device device;
  return device;
}

Device::Device() : Id(GetLastingId()), ProcessorCount(static_cast<int>(std::thread::hardware_concurrency())) {
  const std::int64_t page = sysconf(_SC_PAGESIZE);
  TotalMemory = page * sysconf(_SC_PHYS_PAGES);
  FreeMemory = page * sysconf(_SC_AVPHYS_PAGES);
  std::error_code failed;
  const std::filesystem::space_info space = std::filesystem::space(Folders::Get().Persistent, failed);
  TotalStorage = failed ? 0 : static_cast<std::int64_t>(space.capacity);
  FreeStorage = failed ? 0 : static_cast<std::int64_t>(space.available);
}

}  // namespace Engine
