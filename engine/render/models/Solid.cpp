#include "engine/render/models/Solid.h"

namespace Engine {

void ReadValue(Extent& extent, const Data& data, FieldReader& reader) {
  if (data.GetKind() == Data::Kind::Number) {
    extent = static_cast<float>(data.AsDouble());
    return;
  }
  if (data.GetCount() != 3) data.Fail("one number or three");
  ValueOf<Vector3>::Read(extent, data, reader);
}

void ReadValue(Paint& paint, const Data& data, FieldReader& reader) {
  paint.Source = data;
  if (data.GetKind() == Data::Kind::Text) {
    paint.Names = {data.AsText()};
    return;
  }
  if (data.GetCount() == 0) data.Fail("a colour or a list of colours");
  ValueOf<std::vector<std::string>>::Read(paint.Names, data, reader);
}

}  // namespace Engine
