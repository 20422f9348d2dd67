/*
 * Turns the document of a script into a list of steps, and steps back into text. The script parser
 * hands each list element to the step parser, which leaves both conditions to the condition
 * parser.
 */
#include "framework/scripts/ScriptModel.h"

#include "framework/attributes/AttrList.h"
#include "framework/core/text/StringUtils.h"

namespace Quarrow::ScriptEvents {

using Engine::Require;

std::string ScriptStepModel::Describe(std::string_view kind) const {
  const auto text = [](const auto& part) { return part ? part->ToString() : ""; };
  // Missing parts are left blank: a step with only the name "a" gives "[ScriptStepModel: Event=a,
  // Forward= Backward=]".
  return Utils::Format("[{0}: Event={1},{2} Forward={3} Backward={4}]", kind, Name, text(Arguments),
                       text(Forward), text(Backward));
}

std::string ScriptModel::ToString() const {
  return Utils::Format("[ScriptModel:{0}]", Utils::StringUtils::Join(Steps));
}

ScriptStepModel ScriptStepModelParser::Parse(const std::shared_ptr<Attr>& data) {
  const auto step = Require(data)->AsDic();
  // The step gets its own clone of the arguments, apart from the document's tree.
  return {step->Get<std::string>("name"), Require(step->Get("args"))->Clone(),
          _conditionParser->Parse(step->Get("forward")), _conditionParser->Parse(step->Get("backward"))};
}

ScriptModel ScriptModelParser::Parse(const std::shared_ptr<Attr>& data) {
  ScriptModel script;
  if (!data || !data->IsList()) return script;
  for (const auto& step : data->AsList()->GetElements()) script.Steps.push_back(_stepParser->Parse(step));
  return script;
}

}  // namespace Quarrow::ScriptEvents
