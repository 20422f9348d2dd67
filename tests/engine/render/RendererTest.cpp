#include "engine/render/Renderer.h"

#include <gmock/gmock.h>

#include "engine/resources/Assets.h"
#include "engine/resources/TemplateReader.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

class RendererTest : public testing::Test {
 protected:
  RendererTest() {
    SceneObject* eye = Create("eye");
    eye->GetTransform().SetPosition({0, 0, -5});
    camera = eye->Add<Camera>();
  }
  static std::shared_ptr<Model> MakeFigure() {
    return Make<Model>(Joint{
        .Solids = {{}},
        .Joints = {
            {.Name = "Neck",
             .Joints = {{.Name = "Head", .Position = {0, 2, 0}, .Solids = {{.Shape = SolidShape::Ball}}}}}}});
  }

  ManualClock clock;
  World world{clock};
  Camera* camera;
};

TEST_F(RendererTest, KeepsItsOwnMaterialApartFromTheSharedOne) {
  const auto shared = Make<Material>("Plain");
  auto* a = Create("a")->Add<ModelRenderer>();
  auto* b = Create("b")->Add<ModelRenderer>();
  for (Renderer* renderer : {a, b}) renderer->SetMaterial(shared);
  a->SetAlpha(0.5f);
  EXPECT_EQ(a->GetMaterial().GetShader(), "Plain");
  EXPECT_EQ(a->GetAlpha(), 0.5f);
  EXPECT_EQ(b->GetAlpha(), 1);
  shared->SetColor("_Color", Color::Black());
  EXPECT_EQ(b->GetColor(), Color::Black());
  EXPECT_EQ(a->GetColor(), Color().WithAlpha(0.5f));
}

TEST_F(RendererTest, IsVisibleWhileACameraSeesIt) {
  auto* renderer = Create("seen")->Add<ModelRenderer>();
  EXPECT_FALSE(renderer->IsVisible()) << "there is nothing to see";
  renderer->SetModel(MakeFigure());
  EXPECT_TRUE(renderer->IsVisible());
  renderer->GetTransform().SetPosition({0, 0, -9});
  EXPECT_FALSE(renderer->IsVisible()) << "it is behind the camera";
  renderer->GetTransform().SetPosition({});
  renderer->GetObject()->SetLayer(3);
  camera->SetMask(1);
  EXPECT_FALSE(renderer->IsVisible());
  camera->SetMask(1 | 1 << 3);
  renderer->SetIsEnabled(false);
  EXPECT_FALSE(renderer->IsVisible());
}

TEST_F(RendererTest, GivesAModelItsJoints) {
  SceneObject* object = Create("dragon");
  SceneObject* neck = Create("Neck", object);
  object->Add<ModelRenderer>()->SetModel(MakeFigure());
  ASSERT_TRUE(neck->FindChild("Head"));
  EXPECT_EQ(neck->FindChild("Head")->GetTransform().GetLocalPosition(), Vector3(0, 2, 0));
  const auto* copy = Copy(*object)->Get<ModelRenderer>();
  EXPECT_EQ(copy->GetObject()->GetChildCount(), 1);
  EXPECT_THAT(copy->GetJoints(), testing::SizeIs(3));
  EXPECT_EQ(copy->GetJoints()[2]->GetTop(), copy->GetObject());
}

TEST_F(RendererTest, ShowsALevelOfDetailByTheHeightOnTheView) {
  auto* fine = Create("fine")->Add<ModelRenderer>();
  fine->SetModel(MakeFigure());
  auto* levels = Create("levels")->Add<DetailLevels>();
  levels->SetLevels({{0.5f, {fine}}, {0.1f, {}}});
  const auto levelAt = [&](float z) {
    fine->GetTransform().SetPosition({0, 0, z});
    return levels->GetLevel(*camera);
  };
  EXPECT_THAT((std::vector{levelAt(-1), levelAt(15), levelAt(500)}), testing::ElementsAre(0, 1, 2));
  levels->Force(1);
  EXPECT_EQ(levelAt(-1), 1);
}

TEST(TextureTest, IsWrittenReadAndResized) {
  const Texture picture(2, 1, {255, 0, 0, 255, 0, 0, 255, 128});
  EXPECT_EQ(Texture::Decode(picture.EncodePng())->GetPixels(), picture.GetPixels());
  const auto wide = picture.Resize(4, 2);
  EXPECT_EQ(wide->GetWidth(), 4);
  EXPECT_EQ(wide->GetPixels()[0], 255);
  EXPECT_EQ(wide->GetPixels()[14], 255);
}

TEST(ModelTest, IsClosedAndSeenFromOutside) {
  for (const auto& [shape, name] : GetEnumEntries<SolidShape>()) {
    for (const Vector2 top : {Vector2{1, 1}, Vector2{1, 0}, Vector2{0, 0}}) {
      const Solid solid{
          .Shape = shape, .Size = {2, 4, 2}, .Top = top, .Profile = {{0, -0.5f}, {0.5f, 0}, {0, 0.5f}}};
      const Model model(Joint{.Solids = {solid}});
      const Mesh& mesh = model.GetMesh();
      // A closed surface whose triangles all look outwards encloses a volume, and its areas cancel out.
      float volume = 0;
      Vector3 areas;
      for (std::size_t i = 0; i < mesh.Indices.size(); i += 3) {
        const auto at = [&](std::size_t k) { return mesh.Vertices[mesh.Indices[i + k]].Position; };
        const Vector3 area = Cross(at(1) - at(0), at(2) - at(0)) / 2;
        EXPECT_GT(Dot(area, at(0) + at(1) + at(2)), 0) << name;
        volume += Dot(area, at(0)) / 3;
        areas += area;
      }
      EXPECT_GT(volume, 2) << name;
      EXPECT_LT(volume, 16.01f) << name;
      EXPECT_LT(areas.GetLength(), 0.01f) << name;
      EXPECT_NEAR(model.GetBounds().GetSize().Y, 4, 0.01f) << name;
    }
  }
}

TEST(ModelTest, IsReadFromItsFile) {
  Assets& assets = Assets::Get();
  const std::string text =
      R"({"type": "Model", "solids": [{"shape": "Cone", "color": "#FF0000", "top": [0, 0]}],
    "joints": [{"name": "Head", "position": [0, 1, 0], "solids": [{"size": [2, 1, 1]}]}]})";
  const auto model = std::dynamic_pointer_cast<Model>(ReadRecord(assets, Data::Parse(text, "figure.json")));
  ASSERT_TRUE(model);
  EXPECT_THAT(model->GetJointPaths(), testing::ElementsAre("", "Head"));
  EXPECT_EQ(model->GetMesh().Vertices[0].Color, Color(1, 0, 0, 1));
  EXPECT_EQ(model->GetMesh().Vertices.back().Joint, 1);
  EXPECT_EQ(model->GetBounds().Most, Vector3(1, 1.5f, 0.5f));
}

}  // namespace
}  // namespace Engine
