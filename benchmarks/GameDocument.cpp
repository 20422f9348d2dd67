#include "benchmarks/GameDocument.h"

#include <charconv>
#include <random>

namespace Figures {
namespace {

enum class Column { Id, Name, Key, List, Small, Large, Real, Flag, Version };
struct Field {
  const char* Name;
  Column Kind;
  int Percent = 100;
};
struct Sheet {
  const char* Name;
  const char* Rows;
  std::vector<Field> Fields;
};

using enum Column;
const Sheet kSheets[] = {
    {"combat_v2",
     "DragonsCombat",
     {{"Id", Id},
      {"DragonID", Name},
      {"MinV", Version, 20},
      {"League", Key},
      {"AllianceTier", Small},
      {"ShowUnit", Flag},
      {"ComingSoon", Flag},
      {"Rarity", Name},
      {"Number", Small},
      {"IsRanged", Flag},
      {"Radius", Small},
      {"Weight", Large},
      {"ManaCost", Small},
      {"FirstAttackSpeed", Large},
      {"Behavior", Key},
      {"Role", List},
      {"GreatAgainst", List},
      {"PoorAgainst", List, 60},
      {"ThreatSolo", Large},
      {"ThreatGroup", Large},
      {"HealthbarOffsetX", Real},
      {"HealthbarOffsetY", Real},
      {"BattleFlyingHeight", Real},
      {"BattleSize", Real},
      {"BattleOffsetX", List}}},
    {"cards", "levels", {{"Level", Small}, {"Rarity", Name}, {"Amount", Large}, {"Gold", Large}}},
    {"globals", "main", {{"Key", Key}, {"Value", Large}, {"MaxV", Version, 10}}},
    {"shop",
     "items",
     {{"Id", Id},
      {"ShopId", Key},
      {"Hidden", Flag},
      {"GrantedAmount", Large},
      {"Price", Real},
      {"TitleLocalizationKey", Key},
      {"DescriptionLocalizationKey", Key, 70}}},
};

class Writer {
 public:
  std::string Text;

  void Row(const Sheet& sheet, int id) {
    const char* separator = "{";
    for (const Field& field : sheet.Fields) {
      if (Below(100) >= field.Percent) continue;
      ((Text += separator) += '"') += field.Name;
      Text += "\":";
      Value(field.Kind, id);
      separator = ",";
    }
    Text += '}';
  }

 private:
  int Below(int limit) { return static_cast<int>(_random() % static_cast<unsigned>(limit)); }
  std::string Word() {
    static constexpr const char* kWords[] = {"fire",  "stone", "Ember", "frost",
                                             "tower", "Shade", "river", "Thunder"};
    return kWords[Below(std::size(kWords))];
  }
  void Value(Column kind, int id) {
    switch (kind) {
      case Id:
        Text += std::to_string(id);
        break;
      case Name:
        (Text += '"') += Word() + '"';
        break;
      case Key:
        Text += "\"KT_" + Word() + "_" + Word() + "_" + std::to_string(Below(500)) + '"';
        break;
      case List:
        Text += '"' + Word() + "," + Word() + "," + Word() + "," + Word() + '"';
        break;
      case Small:
        Text += std::to_string(Below(20));
        break;
      case Large:
        Text += std::to_string(Below(100000));
        break;
      case Real:
        Text += std::to_string(Below(30) - 10) + "." + std::to_string(1 + Below(99));
        break;
      case Flag:
        Text += Below(2) ? "true" : "false";
        break;
      case Version:
        Text += "\"1." + std::to_string(Below(9)) + '"';
        break;
    }
  }

  std::minstd_rand _random;
};

}  // namespace

std::string GameDocument(std::size_t bytes) {
  Writer writer;
  const char* separator = "{";
  for (const Sheet& sheet : kSheets) {
    writer.Text += std::string(separator) + "\"" + sheet.Name + "\":{\"" + sheet.Rows + "\":[";
    const std::size_t end = writer.Text.size() + bytes / std::size(kSheets);
    for (int id = 1; writer.Text.size() < end; id++) {
      if (id > 1) writer.Text += ',';
      writer.Row(sheet, id);
    }
    writer.Text += "]}";
    separator = ",";
  }
  return writer.Text + "}";
}

}  // namespace Figures
