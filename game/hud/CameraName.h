#pragma once

/// The cameras of the home map, by the names of their objects.
namespace KT::BuildMap::Cameras::CameraName {

/// The one that the player moves.
inline constexpr char CAMERA_PERSPECTIVE[] = "CAMERA_PRESPECTIVE";
inline constexpr char CAMERA_INTRO[] = "CAMERA_INTRO";
inline constexpr char CAMERA_TRANSITION[] = "CAMERA_TRANSITION";

// A scene may have these as well.
inline constexpr char CAMERA_FREE[] = "CAMERA_FREE";
inline constexpr char CAMERA_ORBIT[] = "CAMERA_ORBIT";
inline constexpr char CAMERA_ROTATE_AROUND[] = "CAMERA_ROTATE_AROUND";
inline constexpr char CAMERA_SECONDARY[] = "CAMERA_SECONDARY";
inline constexpr char CAMERA_ISLANDS_IPAD[] = "CAMERA_ISLANDS_IPAD";
inline constexpr char CAMERA_ISLANDS_IPHONE[] = "CAMERA_ISLANDS_IPHONE";

}  // namespace KT::BuildMap::Cameras::CameraName

namespace KT {
namespace CameraName = BuildMap::Cameras::CameraName;
}
