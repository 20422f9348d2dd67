#pragma once

#include "framework/attributes/FamilyParser.h"
#include "framework/scripts/IScriptCondition.h"

/// What a script can wait for, and how a document says so: {"type": "name", "value": "event.app.*"}.
namespace Quarrow::ScriptEvents {

using Attributes::Attr;

class FixedCondition final : public IScriptCondition {
 public:
  explicit FixedCondition(bool result) : _result(result) {}
  bool Matches(const std::string&, const std::shared_ptr<Attr>&) const override { return _result; }
  std::string ToString() const override;

 private:
  bool _result;
};

/// The name fits a pattern with "*" and "?", in any case.
class NameCondition final : public IScriptCondition {
 public:
  explicit NameCondition(std::string pattern) : _pattern(std::move(pattern)) {}
  bool Matches(const std::string& name, const std::shared_ptr<Attr>&) const override;
  std::string ToString() const override;

 private:
  std::string _pattern;
};

/// The arguments are equal, in the kinds of their numbers too.
class ArgumentsCondition final : public IScriptCondition {
 public:
  explicit ArgumentsCondition(std::shared_ptr<Attr> arguments) : _arguments(std::move(arguments)) {}
  bool Matches(const std::string&, const std::shared_ptr<Attr>& arguments) const override;
  std::string ToString() const override;

 private:
  std::shared_ptr<Attr> _arguments;
};

// The next three throw when they come to a member that is null.

class AndCondition final : public IScriptCondition {
 public:
  explicit AndCondition(std::vector<ScriptCondition> members) : _members(std::move(members)) {}
  bool Matches(const std::string& name, const std::shared_ptr<Attr>& arguments) const override;
  std::string ToString() const override;

 private:
  std::vector<ScriptCondition> _members;
};

class OrCondition final : public IScriptCondition {
 public:
  explicit OrCondition(std::vector<ScriptCondition> members) : _members(std::move(members)) {}
  bool Matches(const std::string& name, const std::shared_ptr<Attr>& arguments) const override;
  std::string ToString() const override;

 private:
  std::vector<ScriptCondition> _members;
};

class NotCondition final : public IScriptCondition {
 public:
  explicit NotCondition(ScriptCondition inner) : _inner(std::move(inner)) {}
  bool Matches(const std::string& name, const std::shared_ptr<Attr>& arguments) const override;
  std::string ToString() const override;

 private:
  ScriptCondition _inner;
};

using IConditionParser = Attributes::IAttrObjParser<ScriptCondition>;
using IConditionChildParser = Attributes::IChildParser<ScriptCondition>;
using ConditionFamilyParser = Attributes::FamilyParser<ScriptCondition>;

/// Reads the "value" of one type of condition.
class BaseConditionParser : public IConditionChildParser {
 public:
  std::string GetName() const override { return _name; }
  void SetParent(ConditionFamilyParser* parent) override { _parent = parent; }

 protected:
  explicit BaseConditionParser(const char* name) : _name(name) {}
  ScriptCondition ParseMember(const std::shared_ptr<Attr>& data) const;
  std::vector<ScriptCondition> ParseMembers(const std::shared_ptr<Attr>& list) const;

 private:
  const char* _name;
  ConditionFamilyParser* _parent = nullptr;
};

struct FixedConditionParser final : BaseConditionParser {
  FixedConditionParser() : BaseConditionParser("fixed") {}
  ScriptCondition Parse(const std::shared_ptr<Attr>& value) override;
};
struct AllConditionParser final : BaseConditionParser {
  AllConditionParser() : BaseConditionParser("all") {}
  ScriptCondition Parse(const std::shared_ptr<Attr>& value) override;
};
struct NoneConditionParser final : BaseConditionParser {
  NoneConditionParser() : BaseConditionParser("none") {}
  ScriptCondition Parse(const std::shared_ptr<Attr>& value) override;
};
struct NameConditionParser final : BaseConditionParser {
  NameConditionParser() : BaseConditionParser("name") {}
  ScriptCondition Parse(const std::shared_ptr<Attr>& value) override;
};
struct ArgumentsConditionParser final : BaseConditionParser {
  ArgumentsConditionParser() : BaseConditionParser("args") {}
  ScriptCondition Parse(const std::shared_ptr<Attr>& value) override;
};
struct AndConditionParser final : BaseConditionParser {
  AndConditionParser() : BaseConditionParser("and") {}
  ScriptCondition Parse(const std::shared_ptr<Attr>& value) override;
};
struct OrConditionParser final : BaseConditionParser {
  OrConditionParser() : BaseConditionParser("or") {}
  ScriptCondition Parse(const std::shared_ptr<Attr>& value) override;
};
struct NotConditionParser final : BaseConditionParser {
  NotConditionParser() : BaseConditionParser("not") {}
  ScriptCondition Parse(const std::shared_ptr<Attr>& value) override;
};

namespace ScriptConditions {

/// A new one of each.
std::vector<std::shared_ptr<IConditionChildParser>> BasicParsers();
/// Reads all eight types.
std::shared_ptr<IConditionParser> BaseParser();

}  // namespace ScriptConditions
}  // namespace Quarrow::ScriptEvents
