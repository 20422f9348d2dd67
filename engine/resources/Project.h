#pragma once

#include <string>
#include <vector>

namespace Engine {

class Assets;
class World;

/// Reads `project.json`, the names that the whole client shares: its layers, and its scenes in their order. A
/// world then loads its scenes from `scenes/` by these names, and others from the bundles that are open.
/// Throws when the file is missing or faulty.
void SetUpProject(World& world, Assets& assets);

}  // namespace Engine
