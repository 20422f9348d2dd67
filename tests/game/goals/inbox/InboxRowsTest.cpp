#include "engine/core/Console.h"
#include "framework/attributes/MakeDic.h"
#include "game/goals/inbox/rows/InboxActionRows.h"
#include "game/utils/LocalizationUtils.h"
#include "tests/game/ui/WidgetFixture.h"

namespace KT {
namespace {

using Quarrow::ServerMessaging::Message;

class InboxRows : public WidgetFixture {
 protected:
  InboxRows() {
    Engine::Console::SetIsPrinting(false);  // the icons aren't shipped here
    Quarrow::Locale::LocalizationUtils::SetLookup(
        {this, [](const std::string& key, const std::string& fallback, bool) {
           return key == "VERSION_KEY" ? "Version {0}" : key == "ON_KEY" ? "On" : fallback;
         }});
  }
  ~InboxRows() override { Engine::Console::SetIsPrinting(true); }

  template <class Row>
  Row& Show(const char* rowTemplate, const std::string& params, const std::string& type = "news") {
    Row& row = Add<Row>(R"({"template": "BuildMap/GUI/Inbox/)" + std::string(rowTemplate) + R"("})");
    row.Init(Message(*Quarrow::Attributes::MakeDic({{"id", "1"}, {"type", type}, {"params", Parse(params)}})),
             true);
    row.ShowWithoutTransition();
    Play(0.1);
    return row;
  }
  static const Label& GetLabel(const Component& row, const char* name) {
    return *row.GetObject()->FindBelow(name)->Get<Label>();
  }
};

TEST_F(InboxRows, TextsAreKeysWithValuesOrPlain) {
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {R"({"Subject": "Hello", "Body": "World"})", "Hello", "World"},
      {R"({"Subject": "ON_KEY"})", "On", ""},
      {R"({"Subject_Key": {"Key": "VERSION_KEY", "Params": ["ON_KEY"]}})", "Version On", ""},
      // What can't be filled or read is shown as far as it goes.
      {R"({"Subject_Key": {"Key": "VERSION_KEY"}, "Body_Key": 7})", "Version {0}", ""},
      {R"({"Subject": ["a"], "Body": {"b": 1}, "SubjectFontSize": "x", "BackgroundColor": [1]})", "", ""},
      {"[]", "", ""}};
  for (const auto& [params, title, text] : cases) {
    const auto& row = Show<InboxMessagePresenter>("MessageRow", params);
    EXPECT_EQ(GetLabel(row, "titleLbl").GetText(), title) << params;
    EXPECT_EQ(GetLabel(row, "descriptionLbl").GetText(), text) << params;
  }
}

TEST_F(InboxRows, ColoursAndSizesStayWithinReason) {
  const auto& row = Show<InboxMessagePresenter>(
      "MessageRow", R"({"Subject": "Hi", "SubjectFontSize": 100000, "BodyFontSize": -4,
                        "BackgroundColor": [0, 255, 9000], "BodyStrokeColor": [255, 0, 0]})");
  EXPECT_EQ(GetLabel(row, "titleLbl").GetFontSize(), 48);
  EXPECT_EQ(GetLabel(row, "descriptionLbl").GetFontSize(), 20);
  EXPECT_EQ(row.Get<Widget>()->GetColor(), Color(0, 1, 1, 1));
  EXPECT_EQ(GetLabel(row, "descriptionLbl").GetEffectColor(), Color(1, 0, 0, 1));
}

TEST_F(InboxRows, ALongTextMakesItsRowHigher) {
  const int usual =
      Show<InboxMessagePresenter>("MessageRow", R"({"Body": "Short"})").Get<Widget>()->GetHeight();
  std::string text;
  for (int i = 0; i < 100; i++) text += "many words ";
  const auto& row = Show<InboxMessagePresenter>("MessageRow", R"({"Body": ")" + text + R"("})");
  EXPECT_GT(row.Get<Widget>()->GetHeight(), usual);
  const auto& label = GetLabel(row, "descriptionLbl");
  EXPECT_GE(label.GetTransform().GetLocalPosition().Y - static_cast<float>(label.GetHeight()),
            -static_cast<float>(row.Get<Widget>()->GetHeight()) / 2);
}

}  // namespace
}  // namespace KT
