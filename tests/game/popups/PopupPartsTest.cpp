#include "engine/render/Texture.h"
#include "engine/resources/Project.h"
#include "game/popups/hints/PopupInfoViewPresenter.h"
#include "game/popups/widgets/PopupWidgets.h"
#include "tests/game/assets/BundlesFixture.h"
#include "tests/game/ui/WidgetFixture.h"

namespace KT {
namespace {

using PopupParts = WidgetFixture;

TEST_F(PopupParts, APopupsRowsStandBelowEachOtherAndItsButtonsFollowThePrice) {
  auto& bars = Add<PopupWidgetBars>(R"({"template": "Common/Popups/PopupWidgetBars"})");
  bars.AddProgressBar();
  const float first = bars.GetLastProgressBar().GetTransform().GetLocalPosition().Y;
  bars.AddProgressBar();
  bars.AddProgressBar();
  EXPECT_EQ(bars.GetLastProgressBar().GetTransform().GetLocalPosition().Y, first - 200);
  EXPECT_EQ(bars.GetLastProgressBar().GetBarFillSprite()->GetWidth(), 420);

  auto& buttons =
      Add<PopupWidgetButtonsUpgrade>(R"({"template": "Common/Popups/PopupWidgetButtonsUpgrade"})");
  buttons.SetUpgradeWithResourcesButtonData(Model::Game::Resource::Type::GEMS, 40, 60)
      .SetUpgradeWithGemsButtonData(40);
  EXPECT_FALSE(buttons.GetUpgradeButton().GetObject()->IsActive());
  EXPECT_EQ(buttons.GetUpgradeGemsButton().GetTransform().GetLocalPosition().X, 200);
}

class Hints : public BundlesFixture {
 protected:
  Hints() { Engine::SetUpProject(world, Engine::Assets::Get()); }
};

TEST_F(Hints, HintsGoRoundAndThePopupDestroysItself) {
  using Common::UI::Popups::Presenters::PopupInfoViewPresenter;
  Ship("picture", Pack("picture", "picture.png", Engine::Texture(2, 2).EncodePng()));
  Start();
  const Ref<SceneObject> view = Engine::AddChild(
      *root->GetObject(), *Engine::Assets::Get().LoadTemplate("Common/Popups/PopupInfoView"));
  auto& popup = *view->Get<PopupInfoViewPresenter>();
  popup.Show("Hints", {{"a", "picture"}, {"b", "picture"}, {"c", "picture"}});
  popup.OnLeftButtonTouched();
  RunFrames(10);
  EXPECT_EQ(view->FindBelow("paginationLbl")->Get<Label>()->GetText(), "3/3");
  EXPECT_TRUE(view->FindBelow<Picture>()->GetTexture());
  popup.OnRightButtonTouched();
  EXPECT_EQ(view->FindBelow("hintLbl")->Get<Label>()->GetText(), "a");
  popup.OnExitButtonClicked();
  RunFrames(10);
  EXPECT_FALSE(view);
}

}  // namespace
}  // namespace KT
