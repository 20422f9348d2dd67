#pragma once

#include "framework/scripts/ScriptConditions.h"

/// A script as its document describes it: a list of steps, each {"name", "args", "forward", "backward"}.
namespace Quarrow::ScriptEvents {

/// Raises an event, then waits for one that leads forward or backward.
struct ScriptStepModel {
  std::string ToString() const { return Describe("ScriptStepModel"); }
  std::string Describe(std::string_view kind) const;

  std::string Name;
  std::shared_ptr<Attr> Arguments;
  /// Without it the step doesn't wait.
  ScriptCondition Forward;
  ScriptCondition Backward;
};

struct ScriptModel {
  std::string ToString() const;

  std::vector<ScriptStepModel> Steps;
};

class ScriptStepModelParser final : public Attributes::IAttrObjParser<ScriptStepModel> {
 public:
  explicit ScriptStepModelParser(
      std::shared_ptr<IConditionParser> conditionParser = ScriptConditions::BaseParser())
      : _conditionParser(std::move(conditionParser)) {}
  /// Throws for a type of condition that its parser doesn't know.
  ScriptStepModel Parse(const std::shared_ptr<Attr>& data) override;

 private:
  std::shared_ptr<IConditionParser> _conditionParser;
};

using IScriptParser = Attributes::IAttrObjParser<ScriptModel>;

class ScriptModelParser final : public IScriptParser {
 public:
  explicit ScriptModelParser(
      std::shared_ptr<IConditionParser> conditionParser = ScriptConditions::BaseParser())
      : _stepParser(std::make_shared<ScriptStepModelParser>(std::move(conditionParser))) {}
  explicit ScriptModelParser(std::shared_ptr<Attributes::IAttrObjParser<ScriptStepModel>> stepParser)
      : _stepParser(std::move(stepParser)) {}
  /// Anything but a list is an empty script.
  ScriptModel Parse(const std::shared_ptr<Attr>& data) override;

 private:
  std::shared_ptr<Attributes::IAttrObjParser<ScriptStepModel>> _stepParser;
};

}  // namespace Quarrow::ScriptEvents
