#include "engine/window/OverlayView.h"

#include "engine/core/Palette.h"
#include "engine/platform/Dialog.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/ui/DebugScreen.h"
#include "engine/ui/text/Font.h"
#include "engine/ui/text/Text.h"
#include "engine/window/WidgetShape.h"

namespace Engine {
namespace {

constexpr float kLineWidth = 2, kDialogMargin = 12, kSmallestDialogLetters = 8;
const Color kButton{0.17f, 0.13f, 0.25f, 0.8f};

// All places are in pixels from the top left, upwards.

void AddPlain(std::vector<QuadCorner>& corners, const std::array<Vector2, 4>& places, const Color& color) {
  for (const Vector2& place : places)
    corners.push_back({place, {}, PackColor(color), {}, static_cast<float>(QuadFill::Plain)});
}

void AddLine(std::vector<QuadCorner>& corners, const Camera& camera, const DebugScreen::Line& line) {
  const Vector3 from = camera.WorldToScreen(line.From), to = camera.WorldToScreen(line.To);
  if (from.Z <= 0 || to.Z <= 0) return;
  const Vector2 top{0, static_cast<float>(Screen::GetHeight())};
  const Vector2 way = (to - from).Flat();
  const Vector2 side = Vector2{-way.Y, way.X} * (kLineWidth / 2 / std::max(way.GetLength(), 1e-3f));
  const Vector2 a = from.Flat() - top, b = to.Flat() - top;
  AddPlain(corners, {a - side, a + side, b + side, b - side}, line.Color);
}

void AddLabel(std::vector<QuadCorner>& corners, Glyphs& glyphs, const DebugScreen::Label& label) {
  const Rect& place = label.Place;
  if (label.IsButton) {
    const float right = place.X + place.Width, bottom = -place.Y - place.Height;
    AddPlain(corners, {Vector2{place.X, bottom}, {place.X, -place.Y}, {right, -place.Y}, {right, bottom}},
             kButton);
  }
  const auto size = static_cast<float>(label.FontSize);
  const TextLayout layout = Text(label.Text, Font::GetDefault()).Arrange({.FontSize = size});
  const Vector2 shares = GetShares(label.Anchor);
  const Vector2 corner{std::round(place.X + (place.Width - layout.Size.X) * shares.X),
                       -std::round(place.Y + (place.Height - layout.Size.Y) * (1 - shares.Y))};
  AddText(corners, glyphs, layout, {size, label.FontSize, label.Color},
          Matrix::Place(corner, {}, Vector3::One()));
}

struct PieceLook {
  const char* Back;
  const char* Letters = "text";
  float FontSize = 26;
};

PieceLook GetLook(Dialog::Kind kind) {
  switch (kind) {
    case Dialog::Kind::Curtain:
      return {"ink 60%"};
    case Dialog::Kind::Box:
      return {"stone-light"};
    case Dialog::Kind::Title:
      return {"clear", "ink", 32};
    case Dialog::Kind::Message:
      return {"clear"};
    case Dialog::Kind::Field:
      return {"white"};
    case Dialog::Kind::Placeholder:
      return {"clear", "stone"};
    case Dialog::Kind::Button:
      return {"sky-dark", "white"};
  }
  return {"clear"};
}

void AddPiece(std::vector<QuadCorner>& corners, Glyphs& glyphs, const Dialog::Piece& piece) {
  const PieceLook look = GetLook(piece.Is);
  const Rect& place = piece.Place;
  const float bottom = place.Y - Screen::GetSize().Y, top = bottom + place.Height,
              right = place.X + place.Width;
  AddPlain(corners, {Vector2{place.X, bottom}, {place.X, top}, {right, top}, {right, bottom}},
           Palette::GetColor(look.Back));

  const bool isTyped = piece.Is == Dialog::Kind::Field || piece.Is == Dialog::Kind::Placeholder;
  const Text text(piece.Text + (piece.Is == Dialog::Kind::Field ? "|" : ""), Font::GetDefault(), false);
  const float margin = kDialogMargin * Dialog::GetScale();
  TextFormat format{.FontSize = std::ceil(look.FontSize * Dialog::GetScale()),
                    .Width = place.Width - 2 * margin,
                    .Lines = isTyped ? Alignment::Left : Alignment::Center};
  TextLayout layout = text.Arrange(format);
  while (layout.Size.Y > place.Height && format.FontSize > kSmallestDialogLetters) {
    format.FontSize--;
    layout = text.Arrange(format);
  }
  const Vector2 corner{std::round(place.X + margin), std::round(top - (place.Height - layout.Size.Y) / 2)};
  AddText(corners, glyphs, layout,
          {format.FontSize, static_cast<int>(format.FontSize), Palette::GetColor(look.Letters)},
          Matrix::Place(corner, {}, Vector3::One()));
}

}  // namespace

void OverlayView::Draw() {
  const DebugScreen& screen = DebugScreen::Get();
  _list.Clear();
  for (const Dialog::Piece& piece : Dialog::GetPieces()) AddPiece(_list.Corners, _glyphs, piece);
  if (const Camera* camera = Camera::GetMain()) {
    for (const DebugScreen::Line& line : screen.GetLines()) AddLine(_list.Corners, *camera, line);
  }
  for (const DebugScreen::Label& label : screen.GetLabels()) AddLabel(_list.Corners, _glyphs, label);
  if (_list.Corners.empty()) return;
  _list.Close(nullptr, nullptr);
  const Vector2 size = Screen::GetSize();
  _painter.Upload(_buffer, _list.Corners);
  _painter.Begin(Matrix::Place({-1, 1, 0}, {}, {2 / size.X, 2 / size.Y, 1}), Screen::GetHeight());
  _painter.Draw(_buffer, _list.Batches);
}

}  // namespace Engine
