#include "engine/render/Shader.h"

#include "engine/core/ByName.h"
#include "engine/core/Console.h"
#include "engine/resources/Assets.h"

namespace Engine {
namespace {

struct Shaders final : Resource {
  ByName<Shader> Named;
  BOOST_DESCRIBE_CLASS(Shaders, (), (Named), (), ())
};

ENGINE_REGISTER([] { Register<Shaders>("Shaders"); });

}  // namespace

Shader Shader::Find(std::string_view name) {
  if (name.empty()) return {};
  static const std::shared_ptr<Shaders> shaders = Assets::Get().Load<Shaders>("shaders");
  const ByName<Shader>& named = Require(shaders.get())->Named;
  if (const auto found = named.find(name); found != named.end()) return found->second;
  Console::Write(LogKind::Error, "shaders.json has no shader \"" + std::string(name) + '"');
  return {};
}

}  // namespace Engine
