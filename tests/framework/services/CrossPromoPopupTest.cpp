#include "engine/resources/Assets.h"
#include "engine/resources/Project.h"
#include "engine/resources/TemplateReader.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/layout/ScrollView.h"
#include "engine/ui/widgets/Picture.h"
#include "framework/services/crosspromotion/CrossPromoPopupController.h"
#include "tests/framework/services/CampaignFixture.h"

namespace Quarrow::CrossPromotion {
namespace {

constexpr const char* kPopup = R"({
  "name": "popup", "Panel": {},
  "CrossPromoPopupController": {"cellContainer": "list", "cellPrototype": "cell", "separatorCellRatio": 0.1},
  "children": [
    {"name": "activityView"},
    {"name": "mainContainer", "Widget": {"size": [800, 600]}, "children": [
      {"name": "titleImage", "Picture": {}},
      {"name": "closeButton", "Widget": {}, "Button": {}},
      {"name": "list", "Panel": {"clipping": "Hard", "fill": 0}, "ScrollView": {}, "children": [
        {"name": "separatorPrototype", "Widget": {}},
        {"name": "cell", "Picture": {}, "Button": {},
         "CrossPromoCellController": {"scrollContainer": "list", "bannerImage": "cell", "buttonContainer": "buttonImage", "buttons": ["cell"]},
         "children": [
           {"name": "iconImage", "Picture": {}},
           {"name": "buttonImage", "Picture": {}},
           {"name": "newGameFlag", "Widget": {"anchors": [{"target": "cell", "relative": 1, "offset": -100}, {"target": "cell", "relative": 1},
                                                          {"target": "cell", "relative": 1, "offset": -50}, {"target": "cell", "relative": 1}]}}]}]}]}]})";

class CrossPromoPopupTest : public CampaignFixture {
 protected:
  CrossPromoPopupTest() {
    Engine::SetUpProject(World, Engine::Assets::Get());
    Run();
    Engine::SceneObject* root = Engine::Copy(*Engine::Assets::Get().LoadTemplate("ui/interface"));
    const auto prefab =
        Engine::TemplateReader(Engine::Assets::Get()).Read(Engine::Data::Parse(kPopup, "popup"));
    Popup = Engine::Copy(*prefab, root)->Get<CrossPromoPopupController>();
    Popup->Init(Manager, {this, [this] { Closed++; }});
    for (int frame = 0; frame < 3; frame++) Wait();
    Cells = Engine::FindAll<CrossPromoCellController>();
  }
  Engine::Vector2 GetSize(const char* part) const {
    const Engine::Rect rect = Cells.at(0)->GetObject()->FindBelow(part)->Get<Engine::Widget>()->GetRect();
    return {rect.Width, rect.Height};
  }

  CrossPromoPopupController* Popup;
  std::vector<CrossPromoCellController*> Cells;
  int Closed = 0;
};

TEST_F(CrossPromoPopupTest, FitsTheScreenAndScalesItsBanners) {
  // One and a half banners of 800 by 400 and a spacer are 640 high; 600 are left between the margins.
  ASSERT_EQ(Engine::UIRoot::GetScreenSize(), (Engine::Vector2{1280, 720}));
  EXPECT_EQ(Popup->GetPopupSize(), (Engine::Vector2{750, 600}));
  EXPECT_EQ(Popup->GetSizeToFit(2), (Engine::Vector2{1010, 505}));
  ASSERT_THAT(Cells, SizeIs(3));
  EXPECT_EQ(Cells[0]->Get<Engine::Widget>()->GetHeight(), 375);
  EXPECT_EQ(GetSize("iconImage"), (Engine::Vector2{120, 120}));
  EXPECT_EQ(GetSize("buttonImage"), (Engine::Vector2{270, 90}));
  EXPECT_EQ(GetSize("newGameFlag"), (Engine::Vector2{259, 129}));
  EXPECT_FALSE(Cells[1]->GetObject()->FindBelow("newGameFlag")->IsActive());
}

TEST_F(CrossPromoPopupTest, TellsOfEachBannerOnceItIsSeen) {
  EXPECT_THAT(TakeTracked(), ElementsAre(HasSubstr("popup_impressed"), HasSubstr(R"("id":7,"position":0)"),
                                         HasSubstr(R"("id":3,"position":1)")));
  Engine::Find<Engine::ScrollView>()->SetDragAmount(0, 1);
  Wait();
  Wait();
  EXPECT_THAT(TakeTracked(), ElementsAre(HasSubstr(R"("id":5,"position":2)")));
}

TEST_F(CrossPromoPopupTest, ClosesOnceWhileAClickIsTracked) {
  TakeTracked();
  Cells.at(0)->Get<Engine::Button>()->Click();
  EXPECT_TRUE(Engine::FindObject("activityView"));
  Engine::FindObject("closeButton")->Get<Engine::Button>()->Click();
  Tracker.Events.at(0).Callback({});
  EXPECT_THAT(TakeTracked(), ElementsAre(HasSubstr("banner_clicked"), HasSubstr("popup_closed")));
  EXPECT_EQ(Closed, 1);
  EXPECT_THAT(OpenedUrls, SizeIs(1));
  EXPECT_EQ(Cells[0]->Get<Engine::Picture>()->GetTexture()->GetWidth(), 2) << "it shows while it fades";
}

}  // namespace
}  // namespace Quarrow::CrossPromotion
