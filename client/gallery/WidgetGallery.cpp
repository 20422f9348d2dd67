// The scene "gallery_widgets": the shared widgets, filled from the practice configuration without a login.

#include "engine/core/Files.h"
#include "engine/render/Texture.h"
#include "engine/resources/Assets.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/text/Localize.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/platform/PathsManager.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/services/crosspromotion/CrossPromotionManager.h"
#include "game/events/Dispatch.h"
#include "game/hud/crosspromotion/CrossPromotionViews.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/UnitCardData.h"
#include "game/popups/widgets/PopupWidgets.h"
#include "game/services/utilities/JsonFilesManager.h"
#include "game/ui/bars/BuildingProgressBar.h"
#include "game/ui/buttons/Tabs.h"
#include "game/ui/cards/CardProgressBar.h"
#include "game/ui/hatching/ChoicePresenters.h"
#include "game/ui/hatching/HatcheryBackgroundViewPresenter.h"
#include "game/ui/hatching/NewDragonHatchedViewPresenter.h"
#include "game/ui/lists/UIWrapGrid.h"
#include "game/ui/presenters/MemberContributionPresenter.h"
#include "game/ui/presenters/SmallPresenters.h"
#include "game/ui/question/TestDeckDialogViewController.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/tooltips/TooltipShopOfferViewPresenter.h"
#include "game/ui/transitions/CinematicMode.h"
#include "game/ui/transitions/CourtainTransition.h"
#include "game/utils/texts/Localize.h"

namespace KT {
namespace {

using BuildMap::UI::Common::Presenter::NewDragonHatchedViewPresenter;
using BuildMap::UI::Hatchery::HatcheryBackgroundViewPresenter;
using BuildMap::UI::NewDragon::Presenters::NewElementUnlockedViewPresenter;
using BuildMap::UI::TwoButtonLists::Presenters::TwoButtonListsViewPresenter;
using Model::Game::Resource;
using Model::User::UnitCardData;
using Quarrow::Attributes::JsonAttrParser;

std::string ReadAsset(const std::string& file) {
  return Engine::ReadFile(Engine::Folders::Get().Assets / file).value();
}

void LoadTexts() {
  std::string table = "KEY,en\n";
  const Engine::Data texts = Engine::Data::Parse(ReadAsset("texts/en.json"), "en.json");
  for (std::size_t i = 0; i < texts.GetCount(); i++)
    table += texts.GetName(i) + "," + Engine::QuoteJson(texts[i].AsText()) + "\n";
  Engine::TextTable::Load(table);
  Quarrow::Locale::LocalizationUtils::SetLookup(
      [](const std::string& key, const std::string&, bool) { return Engine::TextTable::Find(key); });
}

/// The quoted address of a picture of one colour.
std::string Paint(const std::string& name, std::uint8_t red, std::uint8_t green, std::uint8_t blue) {
  const auto file = Engine::Folders::Get().Cache / (name + ".png");
  Engine::WriteFile(file, Engine::Texture(1, 1, {red, green, blue, 255}).EncodePng());
  return Engine::QuoteJson("file://" + file.string());
}

class WidgetGallery final : public Component {
  void OnStart() override {
    LoadTexts();
    auto& config = _config.Make();
    config.Load(ReadAsset("practice/gamedata.json"), {});
    _player.Make(config, _dispatcher.Make())
        .Load(*JsonAttrParser().ParseString(
            Model::Persistence::JsonFilesManager().GetInitialUserDataJsonContents()));
    _page = Engine::Copy(Views::LoadTemplate("gallery/widgets"), GetObject());
    _gui.Reset(GetObject()->Add<GUIController>());
    Fill();
  }

  template <class T>
  T& Find(std::string_view name) const {
    return *Engine::Require(
        Engine::Require(_page->FindBelow(name))->FindBelow<T>(Engine::Search::Everything));
  }

  std::shared_ptr<UnitCardData> MakeCard(int number, int level, int copies) const {
    const auto card = Make<UnitCardData>();
    const auto* dragon = Engine::At(
        _config->GetDragons().FindByRarity(Model::Game::Dragons::DragonTypes::Rarity::Common), number);
    card->UnitModel = dragon;
    card->UnitInstance = Make<Model::User::Dragons::DragonInstance>(dragon);
    card->Level = card->UnitInstance->Level = std::min(level, dragon->GetMaxLevel());
    card->UnitInstance->NumCards = copies;
    card->State = BuildMap::UI::Vuzazozuzar::Controllers::ElementState::Owned;
    return card;
  }

  void Fill() {
    Service<GUIController>()->FindUI();
    for (auto* presenter : _page->FindAllBelow<BaseViewPresenter>()) {
      // NOLINTNEXTLINE(clang-analyzer-core.CallAndMessage): none of those found is null.
      if (!dynamic_cast<TooltipViewPresenter*>(presenter)) presenter->ShowWithoutTransition();
    }
    FillBars();
    FillPopupWidgets();
    Find<ThreeStarsViewPresenter>("stars").SetStars(2);
    Find<TabBadgePresenter>("tab one").Init({}, "Gifts", 3);
    Find<TabBadgePresenter>("tab two").Init({}, "News", 0);
    Find<TabBadgePresenter>("tab two").SetSelect(true);
    Find<MemberContributionPresenter>("own row").Initialize({1, "Robin [FF0000]", 0, 24, true});
    Find<MemberContributionPresenter>("other row").Initialize({2, "Newt", 0, 9});

    auto& grid = Find<UIWrapGrid>("long list");
    for (int i = grid.CalculateVisibleElements() + 1; i > 0; i--)
      Engine::AddChild(*grid.GetObject(), Views::LoadTemplate("gallery/numbered_row"));
    grid.OnInitializeItem = [](SceneObject& row, int index) {
      row.FindBelow<Label>()->SetText("Row " + std::to_string(index + 1));
    };
    grid.Initialize(10000);
    grid.ForceRefresh(true);
  }

  void FillBars() {
    auto& bar = Find<ProgressBar>("counting");
    bar.InitIncreasers(1, 0, 0.85f);
    bar.SetProgress(0.6f);
    bar.SetLabelValue(1200, true);
    Find<DragonProgressBar>("collecting").SetInfo(MakeCard(0, 3, 4));
    Find<DragonProgressBar>("complete").SetInfo(MakeCard(0, 1, 3));
    Find<DragonProgressBar>("highest").SetInfo(MakeCard(0, 99, 0));
    const std::int64_t now = Quarrow::Utils::TimeUtils::GetTimestamp();
    Find<BuildingProgressBar>("building").StartCountDown(now - 3000, 7200, {}, 300);
    Find<BuildingProgressBar>("nearly built").StartCountDown(now - 1000, 1200, {}, 300);
  }

  void FillPopupWidgets() {
    auto& bars = Find<PopupWidgetBars>("PopupWidgetBars");
    bars.AddProgressBar();
    bars.SetLastTitle("Gold an hour: 120 + 30");
    bars.GetLastProgressBar().SetProgress(0.4f);
    bars.GetLastProgressBar().SetProgress2(0.5f);
    Find<PopupWidgetButtonsUpgrade>("PopupWidgetButtonsUpgrade")
        .SetUpgradeWithResourcesButtonData(Resource::Type::GOLD, 2500, 5400)
        .SetUpgradeWithGemsButtonData(38);
  }

  // ---- the buttons ----

  template <class Presenter>
  static Presenter& Open(const char* path) {
    return Views::GetPresenter<Presenter>(Views::Create(path));
  }
  static Callback<void()> Closing(BaseViewPresenter& view) {
    return {&view, [&view] { Engine::Destroy(view.GetObject()); }};
  }

  template <class Request>
  static void Point(Request request, SceneObject* button) {
    Raise(TouchEvent());
    request.ParentTransform = button;
    Raise(request);
  }

  void ShowText(SceneObject* button) {
    ShowTooltipBasic request;
    request.Text = "Dragons earn gold while you are away. Tap their home to collect it.";
    request.IsInverse = button->GetName() == "Below";
    Point(request, button);
  }

  void ShowStats(SceneObject* button) {
    ShowTooltipUnitStats request;
    request.ParentDragonCardData = MakeCard(0, 1, 9);
    request.DragonCardData = {MakeCard(1, 1, 0)};
    if (button->GetName() == "Pair") request.DragonCardData.push_back(MakeCard(2, 1, 0));
    request.Level = 3;
    Point(request, button);
  }

  void ShowChest(SceneObject* button) { Point(ShowTooltipAllianceChest(), button); }

  void ShowOffer() {
    Raise(TouchEvent());
    Resource chest(Resource::Type::CHEST, 1);
    chest.ChestName = "chest_gold";
    Find<TooltipShopOfferViewPresenter>("TooltipShopOffer")
        .ShowTooltipRewards(
            {Resource(Resource::Type::GOLD, 12000), Resource(Resource::Type::GEMS, 500), chest});
  }

  void Ask() {
    Raise(TouchEvent());
    Make<TestDeckDialogViewController>()
        ->Init("Training", "Try your deck in a practice battle?", true)
        .ShowView();
  }

  void Promote() {
    Raise(TouchEvent());
    Quarrow::Utils::PathsManager::Init();
    const std::string campaign = Quarrow::Utils::Format(
        R"({{"aspect_ratio": 3, "popup_height_factor": 1.8, "show_icon": true, "icon_src": {0}, "popup_title": {0},
             "banners": {{"a": {{"id": 1, "icon": {0}, "button": {0}, "background": {1}, "ribbon": true}},
                          "b": {{"id": 2, "icon": {0}, "button": {0}, "background": {2}}}}}}})",
        Paint("gold", 255, 230, 128), Paint("sky", 59, 155, 227), Paint("dusk", 139, 111, 208));
    _promotion = Make<Quarrow::CrossPromotion::CrossPromotionManager>(
        *GetObject()->GetOrAdd<Quarrow::Utils::EngineUpdateRunner>());
    _promotion->CreateIcon = {this,
                              [this] { Make<PopupCrossPromotionViewController>(*_promotion)->ShowView(); }};
    _promotion->Init(*JsonAttrParser().ParseString(campaign)->AsDic());
    _promotion->Start();
  }

  void Cover() {
    BuildMap::UI::CourtainTransition::CourtainTransitionViewController::CreateCourtainTransitionPlusFadeIn(
        {}, {});
  }
  void Film() { Views::Create("BuildMap/GUI/CinematicMode").Get<Common::GUI::CinematicMode>()->Show(); }

  void Hatch() {
    using Model::Game::Dragons::DragonTypes::Rarity;
    auto& reveal = Open<NewDragonHatchedViewPresenter>("BuildMap/GUI/NewDragon/NewDragonHatchedView");
    SceneObject* rays = Engine::AddChild(*reveal.GetObject(),
                                         Views::LoadTemplate("BuildMap/GUI/NewDragon/HatcheryBackground"));
    rays->GetTransform().SetLocalScale(Vector3::One() * 34);
    rays->Get<HatcheryBackgroundViewPresenter>()->Init({0.33f, 0.25f, 0.56f}, {1, 0.9f, 0.5f});
    reveal.Init(*_config->GetDragons().FindByRarity(Rarity::Legendary).front());
    reveal.SkipButtonTouched.Add(Closing(reveal));
    reveal.Show();
  }

  void Unlock() {
    auto& news = Open<NewElementUnlockedViewPresenter>("BuildMap/GUI/NewDragon/NewElementUnlockedView");
    news.SetTitle("A new element");
    news.SetUnlockDragonsText("Dragons of ice can now be found in your chests.");
    news.EnableOkButton();
    news.OkButtonClicked.Add(Closing(news));
    news.Show();
  }

  void Choose() {
    auto& lists = Open<TwoButtonListsViewPresenter>("BuildMap/GUI/NewDragon/TwoButtonListsView");
    for (const Widget* list : {lists.GetLeftDragonListContainer(), lists.GetRightDragonListContainer()}) {
      for (int i = 0; i < 5; i++) Engine::AddChild(*list->GetObject(), Views::LoadTemplate("ui/card"));
    }
    lists.CancelButtonClicked.Add(Closing(lists));
    lists.Show();
  }

  void Jump() { Find<UIWrapGrid>("long list").ScrollToElement(9999, {.MaxTime = 0.5f}); }

  Owned<Model::Game::GameData> _config;
  Owned<Quarrow::ScriptEvents::EventDispatcher> _dispatcher;
  Owned<Model::User::UserData> _player;
  Provided<GUIController> _gui;
  std::shared_ptr<Quarrow::CrossPromotion::CrossPromotionManager> _promotion;
  Ref<SceneObject> _page;

  BOOST_DESCRIBE_CLASS(WidgetGallery, (), (), (),
                       (ShowText, ShowStats, ShowChest, ShowOffer, Ask, Promote, Cover, Film, Jump, Hatch,
                        Unlock, Choose))
};

ENGINE_REGISTER([] { Engine::Register<WidgetGallery>("KT.WidgetGallery"); });

}  // namespace
}  // namespace KT
