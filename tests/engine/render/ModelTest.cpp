#include <gmock/gmock.h>

#include "engine/core/Palette.h"
#include "engine/render/Renderer.h"
#include "engine/resources/Assets.h"
#include "engine/resources/TemplateReader.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

std::shared_ptr<Model> Read(const std::string& members) {
  const Data data = Data::Parse(R"({"type": "Model", )" + members + "}", "figure.json");
  return std::dynamic_pointer_cast<Model>(ReadRecord(Assets::Get(), data));
}

/// A body with a pair of wings, each with a slot for a claw.
const std::string kBase = R"("base": {"type": "Part", "colors": {"skin": "leaf", "wing": "skin"}, "joints": [
  {"name": "Body", "position": [0, 1, 0], "solids": [{"color": "skin"}], "joints": [
    {"name": "WingRight", "position": [1, 0, 0], "mirror": true,
     "solids": [{"color": "wing 50%"}, {"slot": "claw", "position": [1, 0, 0]}]}]}]})";

TEST(ModelTest, EveryShapeIsClosedAndSeenFromOutsideAlsoWhenMirrored) {
  for (const auto& [shape, name] : GetEnumEntries<SolidShape>()) {
    for (const Vector2 top : {Vector2{1, 1}, Vector2{1, 0}, Vector2{0, 0}}) {
      const Solid solid{.Shape = shape,
                        .Position = {3, 0, 0},
                        .Size = {2, 4, 2},
                        .Top = top,
                        .Profile = {{0, -0.5f}, {0.5f, 0}, {0, 0.5f}},
                        .Path = {{0, -0.2f, 0, 0.3f}, {0, 0.2f, 0, 0.3f}},
                        .Mirror = true};
      const Model model(Joint{.Solids = {solid}});
      const Mesh mesh = BuildMesh(model.GetSkeleton());
      // A closed surface whose triangles all look outwards encloses a volume, and its areas cancel out.
      float volume = 0;
      Vector3 areas;
      for (std::size_t i = 0; i < mesh.Indices.size(); i += 3) {
        const auto at = [&](std::size_t k) { return mesh.Vertices[mesh.Indices[i + k]].Position; };
        const Vector3 area = Cross(at(1) - at(0), at(2) - at(0)) / 2;
        volume += Dot(area, at(0)) / 3;
        areas += area;
      }
      EXPECT_GT(volume / 2, 1) << name;
      EXPECT_LT(volume / 2, 16.01f) << name;
      EXPECT_LT(areas.GetLength(), 0.01f) << name;
      EXPECT_NEAR(model.GetBounds().GetSize().Y, 4, 0.01f) << name;
    }
  }
}

TEST(ModelTest, ReachesAsFarAsItsMesh) {
  for (const auto& [shape, name] : GetEnumEntries<SolidShape>()) {
    for (const float rough : {0.f, 0.3f}) {
      const Solid solid{.Shape = shape,
                        .Size = {2, 4, 3},
                        .Profile = {{0, -0.5f}, {0.5f, 0}, {0, 0.5f}},
                        .Path = {{0, -0.2f, 0, 0.3f}, {0, 0.2f, 0, 0.3f}},
                        .Rough = rough};
      const Quaternion turn = Quaternion::FromEuler({30, 40, 50});
      const Solid within{.Size = 0.1f};
      const Model model(Joint{.Joints = {{"Arm", {1, 2, 3}, turn, 2, {solid, within}}}});
      const Matrix arm = Matrix::Place({1, 2, 3}, turn, Extent(2));
      Bounds reach;
      for (const Mesh::Vertex& vertex : BuildMesh(model.GetSkeleton()).Vertices)
        reach.Add(arm.TransformPoint(vertex.Position));
      EXPECT_LT((model.GetBounds().Least - reach.Least).GetLength(), 0.001f) << name << ' ' << rough;
      EXPECT_LT((model.GetBounds().Most - reach.Most).GetLength(), 0.001f) << name << ' ' << rough;
    }
  }
}

TEST(ModelTest, RecoloursItsBaseFillsItsSlotsAndChangesItsJoints) {
  const auto model = Read(kBase + R"(, "colors": {"skin": "ember"},
    "parts": {"claw": {"type": "Part", "joints": [{"name": "ClawRight", "solids": [{"color": "skin"}]}]}},
    "changes": {"WingRight": {"move": [1, 2, 0], "mirror": true}})");
  ManualClock clock;
  World world(clock);
  auto* renderer = Create("dragon")->Add<ModelRenderer>();
  renderer->SetModel(model);
  const auto getPlace = [&](const char* path) {
    return Require(renderer->GetObject()->FindChild(path))->GetTransform().GetPosition();
  };
  EXPECT_EQ(getPlace("Body/WingRight/ClawRight"), Vector3(3, 3, 0));
  EXPECT_EQ(getPlace("Body/WingLeft/ClawLeft"), Vector3(-3, 3, 0));

  const Bone& wing = model->GetSkeleton().Bones.at(0).Bones.at(0);
  const Color ember = Palette::GetColor("ember");
  EXPECT_THAT(wing.Solids.at(0).Colors, ElementsAre(ember.WithAlpha(0.5f)));
  EXPECT_THAT(wing.Bones.at(0).Solids.at(0).Colors, ElementsAre(ember));
}

TEST(ModelTest, RepeatsAndScattersASolid) {
  const auto model =
      Read(R"("solids": [{"repeat": {"count": 3, "step": [2, 0, 0]}, "at": [[0, 0, 0], [0, 0, 10]]}])");
  EXPECT_EQ(model->GetSkeleton().Solids.size(), 6u);
  EXPECT_EQ(model->GetBounds().Most, Vector3(4.5f, 0.5f, 10.5f));
}

TEST(ModelTest, HasFewerSidesWhereItIsSeenSmall) {
  const auto model = Read(R"("solids": [{"shape": "Ball", "sides": 20}])");
  const auto count = [&](float tolerance) {
    return BuildMesh(model->GetSkeleton(), tolerance).GetTriangleCount();
  };
  EXPECT_LT(count(0.05f), count(0) / 3);
  EXPECT_GT(count(0.001f), count(0));
}

TEST(ModelTest, HasARoughOutlineWithoutWhatLiesOnIt) {
  const auto model = Read(
      R"("solids": [{"shape": "Tube", "path": [[0, 0, 0, 0.1], [0, 1, 0, 0.1], [0, 2, 0, 0.01]]}, {"round": 0.1},
                    {"position": [0, 0.5, 0], "outline": false}])");
  const Mesh outline = BuildOutline(model->GetSkeleton(), 0.2f);
  EXPECT_EQ(outline.GetTriangleCount(), 12u + 18u) << "a sharp box, and a tube with three sides";
  EXPECT_EQ(outline.OutlinedIndices, outline.Indices.size());
}

TEST(ModelTest, IsDrawnWithoutWhatAnOpaqueBallHides) {
  const auto countBox = [](const std::string& color, const std::string& position) {
    const auto count = [](const std::string& solids) {
      return BuildMesh(Read(R"("solids": [)" + solids + "]")->GetSkeleton(), 0.01f).GetTriangleCount();
    };
    const std::string ball = R"({"shape": "Ball", "size": 4, "color": ")" + color + "\"}";
    return count(ball + R"(, {"position": )" + position + "}") - count(ball);
  };
  EXPECT_EQ(countBox("sky", "[0, 0, 0]"), 0u);
  EXPECT_EQ(countBox("sky", "[0, 1.8, 0]"), 10u) << "only its bottom is hidden";
  EXPECT_EQ(countBox("sky 50%", "[0, 0, 0]"), 12u);
}

TEST(ModelTest, FaultsSayWhatIsWrong) {
  const std::vector<std::pair<std::string, std::string>> cases{
      {R"("solids": [{"color": "skni"}])", "\"skni\""},
      {R"("colors": {"a": "b", "b": "a"}, "solids": [{"color": "a"}])", "\"a\""},
      {kBase + R"(, "changes": {"Tail": {}})", "no joint \"Tail\""},
      {R"("parts": {"x": {"type": "Part", "solids": [{"slot": "x"}]}}, "solids": [{"slot": "x"}])",
       "contains itself"},
      {R"("solids": [{"repeat": {"count": 2000000000}}])", "too many"},
      {R"("solids": [{"part": {"type": "Part", "joints": [{"name": "J"}]}, "repeat": {"count": 64}}])",
       "joints"},
      {R"("solids": [{"shape": "Tube"}])", "needs a path"}};
  for (const auto& one : cases) {
    EXPECT_THAT([&] { Read(one.first); }, testing::ThrowsMessage<FormatError>(HasSubstr(one.second)))
        << one.first;
  }
}

}  // namespace
}  // namespace Engine
