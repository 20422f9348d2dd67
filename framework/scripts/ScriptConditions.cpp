#include "framework/scripts/ScriptConditions.h"

#include "framework/attributes/AttrList.h"
#include "framework/core/text/StringUtils.h"

namespace Quarrow::ScriptEvents {

using Engine::Require;
using Utils::Format;
using Utils::StringUtils::Join;

// ---- conditions ----

std::string FixedCondition::ToString() const {
  return Format("[FixedCondition:{0}]", _result);
}

bool NameCondition::Matches(const std::string& name, const std::shared_ptr<Attr>&) const {
  return Utils::StringUtils::GlobMatch(_pattern, name);
}
std::string NameCondition::ToString() const {
  return Format("[NameCondition:{0}]", _pattern);
}

bool ArgumentsCondition::Matches(const std::string&, const std::shared_ptr<Attr>& arguments) const {
  return Attr::Equals(_arguments, arguments);
}
std::string ArgumentsCondition::ToString() const {
  return Format("[ArgumentsCondition:{0}]", _arguments ? _arguments->ToString() : "");
}

bool AndCondition::Matches(const std::string& name, const std::shared_ptr<Attr>& arguments) const {
  return std::ranges::all_of(_members,
                             [&](const auto& member) { return Require(member)->Matches(name, arguments); });
}
std::string AndCondition::ToString() const {
  return Format("[AndCondition:{0}]", Join(_members));
}

bool OrCondition::Matches(const std::string& name, const std::shared_ptr<Attr>& arguments) const {
  return std::ranges::any_of(_members,
                             [&](const auto& member) { return Require(member)->Matches(name, arguments); });
}
std::string OrCondition::ToString() const {
  return Format("[OrCondition:{0}]", Join(_members));
}

bool NotCondition::Matches(const std::string& name, const std::shared_ptr<Attr>& arguments) const {
  return !Require(_inner)->Matches(name, arguments);
}
std::string NotCondition::ToString() const {
  return Format("[NotCondition:{0}]", _inner ? _inner->ToString() : "");
}

// ---- parsers ----

ScriptCondition BaseConditionParser::ParseMember(const std::shared_ptr<Attr>& data) const {
  return Require(_parent)->Parse(data);
}

std::vector<ScriptCondition> BaseConditionParser::ParseMembers(const std::shared_ptr<Attr>& list) const {
  std::vector<ScriptCondition> members;
  for (const auto& element : Require(list)->AsList()->GetElements()) members.push_back(ParseMember(element));
  return members;
}

ScriptCondition FixedConditionParser::Parse(const std::shared_ptr<Attr>& value) {
  return std::make_shared<FixedCondition>(Require(value)->AsValue()->ToBool());
}
ScriptCondition AllConditionParser::Parse(const std::shared_ptr<Attr>&) {
  return std::make_shared<FixedCondition>(true);
}
ScriptCondition NoneConditionParser::Parse(const std::shared_ptr<Attr>&) {
  return std::make_shared<FixedCondition>(false);
}
ScriptCondition NameConditionParser::Parse(const std::shared_ptr<Attr>& value) {
  return std::make_shared<NameCondition>(Require(value)->AsValue()->ToString());
}
ScriptCondition ArgumentsConditionParser::Parse(const std::shared_ptr<Attr>& value) {
  return std::make_shared<ArgumentsCondition>(Require(value)->Clone());
}
ScriptCondition AndConditionParser::Parse(const std::shared_ptr<Attr>& value) {
  return std::make_shared<AndCondition>(ParseMembers(value));
}
ScriptCondition OrConditionParser::Parse(const std::shared_ptr<Attr>& value) {
  return std::make_shared<OrCondition>(ParseMembers(value));
}
ScriptCondition NotConditionParser::Parse(const std::shared_ptr<Attr>& value) {
  return std::make_shared<NotCondition>(ParseMember(value));
}

std::vector<std::shared_ptr<IConditionChildParser>> ScriptConditions::BasicParsers() {
  return {std::make_shared<FixedConditionParser>(),     std::make_shared<AllConditionParser>(),
          std::make_shared<NoneConditionParser>(),      std::make_shared<NameConditionParser>(),
          std::make_shared<ArgumentsConditionParser>(), std::make_shared<AndConditionParser>(),
          std::make_shared<OrConditionParser>(),        std::make_shared<NotConditionParser>()};
}

std::shared_ptr<IConditionParser> ScriptConditions::BaseParser() {
  return std::make_shared<ConditionFamilyParser>(BasicParsers());
}

}  // namespace Quarrow::ScriptEvents
