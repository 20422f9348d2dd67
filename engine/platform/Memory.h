#pragma once

namespace Engine {

/// Says once, when the program starts, which freed memory goes back to the system.
void SetUpMemory();

/// The first touch of memory that is new from the system takes most of the time in which a screen opens. So
/// this touches 8 MB while nobody sees it, and frees them for the screens to come.
void PrepareMemory();

}  // namespace Engine
