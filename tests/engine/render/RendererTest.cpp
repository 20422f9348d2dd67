#include "engine/render/Renderer.h"

#include <gmock/gmock.h>

#include "engine/core/Base64.h"
#include "engine/core/Console.h"
#include "engine/render/PackedTexture.h"
#include "engine/render/Surroundings.h"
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
  const auto shared = Make<Material>("Ground");
  auto* a = Create("a")->Add<ModelRenderer>();
  auto* b = Create("b")->Add<ModelRenderer>();
  for (Renderer* renderer : {a, b}) renderer->SetMaterial(shared);
  a->SetAlpha(0.5f);
  EXPECT_EQ(a->GetMaterial().GetShader(), "Ground");
  EXPECT_EQ(a->GetAlpha(), 0.5f);
  EXPECT_EQ(b->GetAlpha(), 1);
  shared->SetColor("_Color", Color::Black());
  EXPECT_EQ(b->GetColor(), Color::Black());
  EXPECT_EQ(a->GetColor(), Color().WithAlpha(0.5f));
}

TEST_F(RendererTest, AnUnknownShaderIsAnError) {
  std::string logged;
  Console::OnLine().Add({camera, [&logged](const LogLine& line) { logged += line.Text; }});
  Material("Custom/UnlitShadows").SetShader("Custom/UnlitShadow");
  EXPECT_EQ(logged, "shaders.json has no shader \"Custom/UnlitShadow\"");
}

TEST_F(RendererTest, TheLatestAtmosphereHoldsWhileItRuns) {
  const auto add = [](const char* fields) {
    const std::string text = R"({"components": {"Atmosphere": )" + std::string(fields) + "}}";
    return Copy(*TemplateReader(Assets::Get()).Read(Data::Parse(text, "scene.json")));
  };
  SceneObject* map = add(R"({"fog": "white", "fogEnd": 90})");
  SceneObject* stage = add(R"({"ambient": "#000000"})");
  EXPECT_FALSE(Surroundings::Get().HasFog);
  Destroy(stage);
  EXPECT_TRUE(Surroundings::Get().HasFog);
  EXPECT_EQ(Surroundings::Get().Ambient, kUsualAmbient);
  Destroy(map);
  EXPECT_FALSE(Surroundings::Get().HasFog);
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
  // With a text, and two colours of which both shine through.
  const std::string painted = FromBase64(
      "iVBORw0KGgoAAAANSUhEUgAAAAIAAAABCAMAAADD/"
      "I+4AAAAA3RFWHRhAGLcSaI7AAAABlBMVEUBAgMEBQaVU29IAAAAAnRSTlMHCDcJ"
      "080AAAALSURBVHicY2BkAAAABQAC0WYzeAAAAABJRU5ErkJggg==");
  EXPECT_THAT(Texture::Decode(painted)->GetPixels(), testing::ElementsAre(4, 5, 6, 8, 1, 2, 3, 7));
  const auto wide = picture.Resize(4, 2);
  EXPECT_EQ(wide->GetWidth(), 4);
  EXPECT_EQ(wide->GetPixels()[0], 255);
  EXPECT_EQ(wide->GetPixels()[14], 255);
}

TEST(TextureTest, DamagedFilesAreNoPictures) {
  const std::string cutOff =
      Texture(1, 1, {0, 0, 0, 0}).EncodePng().substr(0, 33) + std::string("\0\0\0\0tEXt\x96\x42\xc5\x85", 12);
  const std::string gif("GIF89a\4\0k\0\x80\0\0\0\0\0\xff\xff\xff,\0\0\0\0\4\0\4\0\0\2\5\x84\xa1\xa9\xcb\5\0;",
                        38);
  // 20560 x 20560 grey pixels.
  const std::string huge = std::string("\xff\xd8\xff\xdb\0\x43\0", 7) + std::string(64, '\1') +
                           std::string("\xff\xc0\0\x0b\x08\x50\x50\x50\x50\1\1\x11\0", 13) +
                           std::string("\xff\xda\0\x08\1\1\0\0\x3f\0", 10);
  for (const std::string& file : {cutOff, gif, huge}) EXPECT_THROW(Texture::Decode(file), FormatError);
}

TEST(TextureTest, IsUnpackedByAnotherThread) {
  const Texture picture(3, 2, std::vector<std::uint8_t>(24, 128));
  std::string file = picture.EncodePng();
  const auto packed = PackedTexture::Open(std::string(file));
  ASSERT_TRUE(packed);
  EXPECT_EQ(std::pair(packed->GetWidth(), packed->GetHeight()), std::pair(3, 2));
  EXPECT_EQ(packed->Unpack(), picture.GetPixels());
  for (int time = 0; time < 2; time++) {
    const std::vector<std::uint8_t> pixels = packed->UnpackMultiplied();
    EXPECT_EQ(pixels, PackedTexture::ReadMultiplied(picture));
    EXPECT_THAT(std::vector(pixels.end() - 4, pixels.end()), testing::ElementsAre(64, 64, 64, 128));
  }
  EXPECT_EQ(packed->EncodePng(), picture.EncodePng());

  EXPECT_EQ(PackedTexture::Open("no picture"), nullptr);
  file.resize(file.size() / 2);
  Console::SetIsPrinting(false);
  const auto damaged = PackedTexture::Open(std::move(file));
  for (const auto& pixels : {damaged->Unpack(), damaged->UnpackMultiplied()})
    EXPECT_EQ(pixels, std::vector<std::uint8_t>(24, 255));
  Console::SetIsPrinting(true);
}

}  // namespace
}  // namespace Engine
