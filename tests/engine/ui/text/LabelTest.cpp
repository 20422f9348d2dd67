#include "engine/ui/text/Label.h"

#include "tests/engine/ui/InterfaceFixture.h"

namespace Engine {
namespace {

using testing::ElementsAre;

/// The lines of a text, as they are broken.
std::vector<std::string> GetLines(const Label& label) {
  const std::string plain = label.ReadsTags() ? WithoutTags(label.GetText()) : label.GetText();
  std::vector<std::string> lines;
  float last = 1;
  for (const Glyph& glyph : label.GetLayout().Glyphs) {
    if (glyph.Position.Y != last) lines.emplace_back();
    last = glyph.Position.Y;
    lines.back() += plain.substr(glyph.Place, ReadCharacter(plain, glyph.Place).second);
  }
  return lines;
}

class LabelTest : public InterfaceFixture {
 protected:
  Label* label = Add<Label>("label", {}, 200, 400);
};

TEST_F(LabelTest, TagsColourAndTakeNoRoom) {
  label->SetText("a[FF0000]b[00FF0080]c[-]d[-]e[x]");
  const auto& glyphs = label->GetLayout().Glyphs;
  ASSERT_EQ(glyphs.size(), 8u);
  EXPECT_EQ(glyphs[0].Tint, std::nullopt);
  EXPECT_EQ(glyphs[1].Tint, (Color{1, 0, 0, 1}));
  EXPECT_EQ(glyphs[2].Tint->ToText(), "00FF0080");
  EXPECT_EQ(glyphs[3].Tint, (Color{1, 0, 0, 1}));
  EXPECT_EQ(glyphs[4].Tint, std::nullopt);
  const float width = label->GetTextSize().X;
  label->SetText("abcde[x]");
  EXPECT_FLOAT_EQ(label->GetTextSize().X, width);
  label->SetText("[FF0000]");
  EXPECT_EQ(label->GetTextSize(), Vector2());
  label->SetReadsTags(false);
  EXPECT_EQ(GetLines(*label), std::vector<std::string>{"[FF0000]"});
}

TEST_F(LabelTest, LinesBreakBetweenWordsAndIdeographs) {
  label->SetFit(TextFit::ResizeHeight);
  label->SetText("The dragons sleep\nall day");
  label->SetWidth(120);
  EXPECT_THAT(GetLines(*label), ElementsAre("The dragons", "sleep", "all day"));
  EXPECT_EQ(label->GetHeight(), static_cast<int>(std::ceil(label->GetTextSize().Y)));
  const int height = label->GetHeight();
  label->SetText("dragon");
  EXPECT_EQ(label->GetHeight(), (height + 2) / 3);
  label->SetWidth(40);
  EXPECT_THAT(GetLines(*label), ElementsAre("dragon")) << "the game's own words get smaller";
  label->SetReadsTags(false);
  EXPECT_THAT(GetLines(*label), ElementsAre("dra", "gon"));
  label->SetText("龍は眠る。");
  label->SetWidth(85);
  EXPECT_THAT(GetLines(*label), ElementsAre("龍は", "眠る。"));
  label->SetText("龍が言「行った」");
  EXPECT_THAT(GetLines(*label), ElementsAre("龍が言", "「行っ", "た」")) << "signs stay with their letters";
  label->SetText("赤い竜とも火たち水もの");
  EXPECT_THAT(GetLines(*label), ElementsAre("赤い", "竜とも", "火たち", "水もの")) << "words stay whole";
  label->SetText("赤いドラゴ");
  EXPECT_THAT(GetLines(*label), ElementsAre("赤い", "ドラゴ")) << "foreign words stay whole";
  label->SetText("\xFF\xE9\x80");
  EXPECT_EQ(label->GetLayout().Glyphs.size(), 3u) << "broken bytes are shown, not trusted";
}

TEST_F(LabelTest, LettersHaveTheFormsOfTheLanguage) {
  const auto draw = [this](const char* language, const char* text = "骨") {
    Font::SetLanguage(language);
    label->SetText("");
    label->SetText(text);
    return label->GetLayout().Glyphs.back().Index;
  };
  const std::set<std::uint32_t> forms{draw("ja"), draw("zh-Hans"), draw("zh-Hant")};
  EXPECT_EQ(draw("en"), draw("ja"));
  EXPECT_EQ(forms.size(), 3);
  EXPECT_EQ(draw("zh-Hans", "500？"), draw("zh-Hans", "骨？")) << "signs behind a number do, too";
  EXPECT_EQ(draw("zh-Hant", "Robin。"), draw("zh-Hant", "骨。"));
  for (const std::string sign : {"“", "”", "…"}) {
    EXPECT_EQ(draw("zh-Hans", ("Robin" + sign).c_str()), draw("zh-Hans", ("骨" + sign).c_str())) << sign;
    EXPECT_NE(draw("zh-Hans", sign.c_str()), draw("en", sign.c_str())) << sign;
  }
}

TEST_F(LabelTest, CentredLinesAreAboutEquallyLong) {
  label->SetWidth(180);
  label->SetText("eggs eggs eggs eggs");
  EXPECT_THAT(GetLines(*label), ElementsAre("eggs eggs", "eggs eggs"));
  label->SetText("龍だ、火がはげしくでる");
  EXPECT_THAT(GetLines(*label), ElementsAre("龍だ、", "火がはげしくでる")) << "phrases stay whole";
  label->SetText("eggs eggs eggs eggs");
  label->SetAlignment(Alignment::Left);
  EXPECT_THAT(GetLines(*label), ElementsAre("eggs eggs eggs", "eggs"));
}

TEST_F(LabelTest, ScriptsFromRightToLeftBeginOnTheFirstLine) {
  label->SetFit(TextFit::ResizeHeight);
  label->SetText("אבגד הוזחט 25 יכל");
  EXPECT_THAT(GetLines(*label), ElementsAre("לכי 25 טחזוה דגבא"));
  label->SetWidth(90);
  EXPECT_THAT(GetLines(*label), ElementsAre("דגבא", "טחזוה", "לכי 25"));
  label->SetText("An אבג");
  EXPECT_THAT(GetLines(*label), ElementsAre("An גבא"));
  label->SetWidth(200);
  label->SetText("\u2068אבג\u2069 left.");
  EXPECT_THAT(GetLines(*label), ElementsAre("\u2068גבא\u2069 left."));
}

TEST_F(LabelTest, PlayersWriteInAllScriptsAndInPictures) {
  for (const char32_t character : std::u32string(U"Żяאبगไ龍한☺😀🐉👍")) {
    EXPECT_TRUE(Font::GetDefault().Find(character)->Has(character)) << static_cast<unsigned>(character);
  }
  label->SetText("👍");
  const float width = label->GetTextSize().X;
  label->SetText("👍🏽");
  EXPECT_EQ(label->GetTextSize().X, width) << "no square follows for the skin's colour";
}

TEST_F(LabelTest, MarksStayOnTheLineOfTheirLetter) {
  const auto countGlyphs = [this](std::string text) {
    label->SetText(std::move(text));
    return label->GetLayout().Glyphs.size();
  };
  std::string tower = "x";
  for (int i = 0; i < 40; i++) tower += "\u0301\u0323";
  EXPECT_LE(countGlyphs(tower), 6);
  // Some fonts draw two marks as one.
  const std::pair<const char*, int> words[] = {
      {"ที่", 3}, {"x\u0302\u0301\u0323", 4}, {"بُّ", 2}, {"שּׁ", 3}, {"बूँ", 3}, {"ស្ត្រី", 4}};
  for (const auto& [word, glyphs] : words) EXPECT_EQ(countGlyphs(word), glyphs) << word;
}

TEST_F(LabelTest, TextAndWidgetFitEachOther) {
  label->SetText("Three lines\nof\ntext");
  label->SetFontSize(30);
  const float full = label->GetTextSize().Y;
  label->SetSize(400, 60);
  EXPECT_LE(label->GetTextSize().Y, 60);
  EXPECT_LT(label->GetShownFontSize(), 30);
  label->SetFit(TextFit::Clip);
  EXPECT_EQ(label->GetLayout().LineCount, 1);
  EXPECT_EQ(label->GetShownFontSize(), 30);
  label->SetFit(TextFit::Resize);
  EXPECT_EQ(label->GetHeight(), static_cast<int>(std::ceil(full)));

  label->SetFit(TextFit::Clip);
  label->SetText("x");
  label->SetWidth(100);
  const float center = label->GetLayout().Glyphs[0].Position.X;
  label->SetAlignment(Alignment::Right);
  EXPECT_FLOAT_EQ(label->GetLayout().Glyphs[0].Position.X, center * 2);

  label->SetFit(TextFit::Shrink);
  label->SetText("two salamanders");
  EXPECT_THAT(GetLines(*label), ElementsAre("two", "salamanders")) << "no word is cut";
}

}  // namespace
}  // namespace Engine
