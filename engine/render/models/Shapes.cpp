#include "engine/render/models/Shapes.h"

#include <numbers>

#include "engine/render/models/Solid.h"

namespace Engine {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr int kFewestSides = 3, kMostSides = 64;
/// The tolerance at which a figure fills much of the screen.
constexpr float kCloseUp = 1.f / 200;
constexpr std::size_t kMostPoints = 256;

using Profile = std::vector<Vector2>;

float Share(std::size_t part, std::size_t whole) {
  return static_cast<float>(part) / static_cast<float>(whole);
}

/// Joins rings of corners, which run around the axis as x turns into z, from the bottom up.
void AddRings(Surface& surface, std::size_t rings, int sides, const auto& getPoint) {
  const auto around = static_cast<std::size_t>(sides);
  std::vector<Surface::Corner> corners;
  corners.reserve(rings * (around + 1));
  surface.Faces.reserve((rings - 1) * around);
  for (std::size_t ring = 0; ring < rings; ring++) {
    for (std::size_t side = 0; side <= around; side++) {
      const float angle = 2 * kPi * Share(side % around, around);
      corners.push_back({getPoint(ring, std::cos(angle), std::sin(angle)),
                         {Share(side, around), 1 - Share(ring, rings - 1)}});
    }
  }
  for (std::size_t ring = 0; ring + 1 < rings; ring++) {
    for (std::size_t side = 0; side < around; side++) {
      const std::size_t below = ring * (around + 1) + side, above = below + around + 1;
      surface.Faces.push_back({corners[below], corners[above], corners[above + 1], corners[below + 1]});
    }
  }
}

// ---- shapes that are turned around the upright axis ----

/// A piece of an ellipse, as fine as the solid is around.
void AddArc(Profile& profile, Vector2 center, Vector2 radii, float from, float to, int sides) {
  const auto count =
      static_cast<std::size_t>(std::max(2.f, std::ceil(sides * (to - from) / (2 * kPi) - 0.1f)));
  for (std::size_t i = 0; i <= count; i++) {
    const float angle = Lerp(from, to, Share(i, count));
    // Poles lie exactly on the axis.
    const float away = std::abs(std::cos(angle)) < 1e-4f ? 0 : std::cos(angle);
    profile.push_back(center + Vector2{radii.X * away, radii.Y * std::sin(angle)});
  }
}

Profile CutCorners(Profile profile, int times, bool isClosed) {
  for (; times > 0 && profile.size() <= kMostPoints; times--) {
    Profile cut;
    if (!isClosed) cut.push_back(profile.front());
    for (std::size_t i = 0; i + (isClosed ? 0 : 1) < profile.size(); i++) {
      for (const float share : {0.25f, 0.75f})
        cut.push_back(Lerp(profile[i], profile[(i + 1) % profile.size()], share));
    }
    if (!isClosed) cut.push_back(profile.back());
    profile = std::move(cut);
  }
  return profile;
}

Profile MakeProfile(const Solid& solid, int sides) {
  Profile profile;
  switch (solid.Shape) {
    case SolidShape::Ball:
      AddArc(profile, {}, {0.5f, 0.5f}, -kPi / 2, kPi / 2, sides);
      return profile;
    case SolidShape::Dome:
      profile.push_back({0, -0.5f});
      AddArc(profile, {0, -0.5f}, {0.5f, 1}, 0, kPi / 2, sides);
      return profile;
    case SolidShape::Capsule: {
      // Its ends stay round, however long it is.
      const float end = std::min(0.5f, 0.5f * solid.Size.X / std::max(solid.Size.Y, 1e-6f));
      AddArc(profile, {0, end - 0.5f}, {0.5f, end}, -kPi / 2, 0, sides);
      AddArc(profile, {0, 0.5f - end}, {0.5f, end}, 0, kPi / 2, sides);
      return profile;
    }
    case SolidShape::Ring:
      AddArc(profile, {0.5f - solid.Thickness / 2, 0}, {solid.Thickness / 2, 0.5f}, -kPi, kPi,
             sides > 16 ? 12 : 8);
      return profile;
    case SolidShape::Cone:
      return {{0, -0.5f}, {0.5f, -0.5f}, {0.5f * solid.Top.X, 0.5f}, {0, 0.5f}};
    default:
      if (solid.Profile.size() < 2) throw FormatError("A lathe needs a profile of at least two points");
      return CutCorners(solid.Profile, solid.Smooth, false);
  }
}

// ---- tubes ----

struct TubeRing {
  Vector3 Center;
  float Radius;
};

/// A Catmull-Rom curve through the points of the path.
std::vector<TubeRing> FollowPath(const std::vector<Vector4>& path, int sides, float tolerance) {
  const auto get = [&path](std::size_t i) { return Vector3(path[i].X, path[i].Y, path[i].Z); };
  const std::size_t last = path.size() - 1;
  const std::size_t mostSteps = last == 1 ? 1 : static_cast<std::size_t>(std::clamp(sides / 3, 2, 6));
  std::vector<TubeRing> rings;
  for (std::size_t i = 0; i < last; i++) {
    const Vector3 a = get(i), b = get(i + 1);
    const Vector3 leaving = i > 0 ? (b - get(i - 1)) / 2 : b - a;
    const Vector3 arriving = i + 1 < last ? (get(i + 2) - a) / 2 : b - a;
    // The middle of the curve lies so far from the straight way.
    const std::size_t steps = (leaving - arriving).GetLength() / 8 < tolerance ? 1 : mostSteps;
    for (std::size_t step = 0; step < steps; step++) {
      const float t = Share(step, steps), rest = 1 - t;
      const Vector3 center =
          Lerp(a, b, t * t * (3 - 2 * t)) + leaving * (t * rest * rest) - arriving * (t * t * rest);
      rings.push_back({center, Lerp(path[i].W, path[i + 1].W, t)});
    }
  }
  rings.push_back({get(last), path[last].W});
  return rings;
}

void AddTube(Surface& surface, const Solid& solid, int sides, float tolerance) {
  if (solid.Path.size() < 2) throw FormatError("A tube needs a path of at least two points");
  struct Frame {
    Vector3 Center, Across, Aside;  // the two directions are as long as the radius
  };
  const std::vector<TubeRing> rings = FollowPath(solid.Path, sides, tolerance);
  std::vector<Frame> frames;
  Vector3 across{0.98f, 0.11f, 0.17f};
  for (std::size_t i = 0; i < rings.size(); i++) {
    const TubeRing& ring = rings[i];
    const Vector3 way =
        (rings[std::min(i + 1, rings.size() - 1)].Center - rings[i > 0 ? i - 1 : 0].Center).Normalized();
    // Each ring is turned as little as possible against the one before, so that the tube doesn't twist.
    across = (across - way * Dot(across, way)).Normalized();
    const auto add = [&](float degrees) {
      const float angle = degrees * kPi / 180,
                  radius = std::abs(degrees) < 90 ? std::cos(angle) * ring.Radius : 0;
      frames.push_back({ring.Center + way * (std::sin(angle) * ring.Radius), across * radius,
                        Cross(across, way) * radius});
    };
    const bool isRound = ring.Radius / 3 >= tolerance;
    if (i == 0) add(-90);
    if (i == 0 && isRound) add(-50);
    add(0);
    if (i + 1 == rings.size() && isRound) add(50);
    if (i + 1 == rings.size()) add(90);
  }
  AddRings(surface, frames.size(), sides, [&](std::size_t ring, float x, float z) {
    return Scale(frames[ring].Center + frames[ring].Across * x + frames[ring].Aside * z, solid.Size);
  });
}

// ---- boxes ----

void AddBox(Surface& surface, const Solid& solid, float tolerance) {
  const Vector3 half = solid.Size / 2;
  const float rounding = std::max(0.f, std::min({solid.Round, half.X, half.Y, half.Z}));
  const float radius = rounding < tolerance ? 0 : rounding;
  const Vector3 inner = half - Vector3(radius, radius, radius);
  // A place on a face is a side of the inner box (-1 or 1), and how far the rounding reaches out from it.
  using Stop = std::pair<float, float>;
  const std::vector<Stop> stops =
      radius > 0 ? std::vector<Stop>{{-1, -1}, {-1, 0}, {1, 0}, {1, 1}} : std::vector<Stop>{{-1, 0}, {1, 0}};
  const Vector3 x = Vector3::Right(), y = Vector3::Up(), z = Vector3::Forward();
  const std::array<std::array<Vector3, 2>, 6> faces{{{x, y}, {-x, y}, {z, y}, {-z, y}, {x, z}, {-x, z}}};
  for (const std::array<Vector3, 2>& face : faces) {
    const Vector3 left = face[0], up = face[1], out = Cross(left, up);
    const auto getCorner = [&](std::size_t column, std::size_t row) {
      const Stop a = stops[column], b = stops[row];
      Vector3 at = Scale(out + left * a.first + up * b.first, inner) +
                   (out + left * a.second + up * b.second).Normalized() * radius;
      const auto getShare = [&](const Vector3& way) {
        const float length = std::abs(Dot(solid.Size, way));
        return length > 0 ? Dot(at, way) / length + 0.5f : 0;
      };
      const Vector2 texture{1 - getShare(left), 1 - getShare(up)};
      const float height = getShare(y);
      at.X *= Lerp(1, solid.Top.X, height);
      at.Z *= Lerp(1, solid.Top.Y, height);
      return Surface::Corner{at, texture};
    };
    for (std::size_t row = 0; row + 1 < stops.size(); row++) {
      for (std::size_t column = 0; column + 1 < stops.size(); column++) {
        surface.Faces.push_back({getCorner(column, row), getCorner(column + 1, row),
                                 getCorner(column + 1, row + 1), getCorner(column, row + 1)});
      }
    }
  }
}

// ---- plates ----

/// Positive where the way from a over b to c turns left.
float GetTurn(Vector2 a, Vector2 b, Vector2 c) {
  return (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
}

/// Cuts ears off a polygon that runs anticlockwise, until nothing is left.
std::vector<std::array<Vector2, 3>> Triangulate(Profile polygon) {
  std::vector<std::array<Vector2, 3>> triangles;
  for (std::size_t i = 0, misses = 0; polygon.size() > 2; i %= polygon.size()) {
    const std::size_t count = polygon.size();
    const Vector2 a = polygon[(i + count - 1) % count], b = polygon[i], c = polygon[(i + 1) % count];
    const auto isInside = [&](Vector2 point) {
      return point != a && point != b && point != c && GetTurn(a, b, point) >= 0 &&
             GetTurn(b, c, point) >= 0 && GetTurn(c, a, point) >= 0;
    };
    const float turn = GetTurn(a, b, c);
    if (std::abs(turn) < 1e-7f || (turn > 0 && std::none_of(polygon.begin(), polygon.end(), isInside))) {
      triangles.push_back({a, b, c});
      polygon.erase(polygon.begin() + static_cast<std::ptrdiff_t>(i));
      misses = 0;
    } else if (++misses > count) {
      throw FormatError("The profile of a plate crosses itself");
    } else {
      i++;
    }
  }
  return triangles;
}

void AddPlate(Surface& surface, const Solid& solid) {
  if (solid.Profile.size() < 3) throw FormatError("A plate needs a profile of at least three points");
  Profile polygon = CutCorners(solid.Profile, solid.Smooth, true);
  float area = 0;
  for (std::size_t i = 0; i < polygon.size(); i++)
    area += GetTurn({}, polygon[i], polygon[(i + 1) % polygon.size()]);
  if (area < 0) std::reverse(polygon.begin(), polygon.end());
  const auto back = [&solid](Vector2 at) {
    return Surface::Corner{Scale({at, -0.5f}, solid.Size), {0.5f + at.X, 0.5f - at.Y}};
  };
  const auto front = [&solid](Vector2 at) {
    return Surface::Corner{Scale({at.X * solid.Top.X, at.Y * solid.Top.Y, 0.5f}, solid.Size),
                           {0.5f - at.X, 0.5f - at.Y}};
  };
  for (const auto& [a, b, c] : Triangulate(polygon)) {
    surface.Faces.push_back({front(a), front(b), front(c), front(c)});
    surface.Faces.push_back({back(c), back(b), back(a), back(a)});
  }
  for (std::size_t i = 0; i < polygon.size(); i++) {
    const Vector2 a = polygon[i], b = polygon[(i + 1) % polygon.size()];
    surface.Faces.push_back({back(a), back(b), front(b), front(a)});
  }
}

/// The largest radius of the circles that a solid's sides go around.
float GetRadius(const Solid& solid) {
  const float size = std::max({std::abs(solid.Size.X), std::abs(solid.Size.Y), std::abs(solid.Size.Z)});
  float share = solid.Shape == SolidShape::Tube || solid.Shape == SolidShape::Lathe ? 0 : 0.5f;
  for (const Vector2& point : solid.Profile) share = std::max(share, point.X);
  for (const Vector4& point : solid.Path) share = std::max(share, point.W);
  const bool isStraight = solid.Shape == SolidShape::Cone || solid.Shape == SolidShape::Capsule;
  return share * (isStraight ? std::max(std::abs(solid.Size.X), std::abs(solid.Size.Z)) : size);
}

}  // namespace

int CountSides(const Solid& solid, float tolerance, int fewest) {
  const int sides = std::clamp(solid.Sides, kFewestSides, kMostSides);
  if (tolerance <= 0 || solid.Flat || solid.Rough > 0 || sides <= fewest) return sides;
  // The middle of one of n sides lies about r π² / 2n² inside the circle.
  const int most = tolerance <= kCloseUp ? std::min(2 * sides, kMostSides) : sides;
  const float all = static_cast<float>(most);
  const float needed = 1 / std::sqrt(2 * tolerance / (GetRadius(solid) * kPi * kPi) + 1 / (all * all));
  // An even number keeps a solid symmetrical.
  const int even = 2 * static_cast<int>(std::ceil(needed / 2));
  return std::clamp(even, fewest, most);
}

Surface MakeSurface(const Solid& solid, int sides, float tolerance) {
  if (solid.Profile.size() > kMostPoints || solid.Path.size() > kMostPoints)
    throw FormatError("A profile or a path has at most " + std::to_string(kMostPoints) + " points");
  Surface surface;
  if (solid.Shape == SolidShape::Box) {
    AddBox(surface, solid, tolerance);
  } else if (solid.Shape == SolidShape::Plate) {
    AddPlate(surface, solid);
  } else if (solid.Shape == SolidShape::Tube) {
    AddTube(surface, solid, sides, tolerance);
  } else {
    const Profile profile = MakeProfile(solid, sides);
    AddRings(surface, profile.size(), sides, [&](std::size_t ring, float x, float z) {
      return Scale({profile[ring].X * x, profile[ring].Y, profile[ring].X * z}, solid.Size);
    });
  }
  if (solid.Inside) {
    for (Surface::Face& face : surface.Faces) std::reverse(face.begin(), face.end());
  }
  return surface;
}

}  // namespace Engine
