#include "devtools/pages/RunningGame.h"
#include "devtools/view/AbstractDebugMode.h"
#include "engine/base/Json.h"
#include "model/triggers/FlowActions.h"
#include "model/triggers/TriggerRules.h"
#include "net/Changes.h"

#include <algorithm>

namespace devtools {
namespace {

using triggers::VOAction;

// Returns the names of all kinds of action that can be made, in the order of the alphabet.
std::vector<std::string> ActionTypeNames()
{
    std::vector<std::string> names;
    for (const engine::Table* const table : engine::Table::All()) {
        const bool isOnlyABase = table == &triggers::IdleAction::kTable;
        if (table->DerivesFrom(VOAction::kTable) && table->Traits.MakeShared && !isOnlyABase)
            names.emplace_back(table->Name);
    }
    std::ranges::sort(names);
    return names;
}

engine::Ref<VOAction> MakeAction(const std::string& type)
{
    return engine::FromJson<engine::Ref<VOAction>>(
        engine::JsonWriter().BeginObject().Key("type").Text(type).EndObject().Take());
}

void* ValueIn(const engine::Ref<VOAction>& action, const engine::Field& field)
{
    return static_cast<char*>(engine::WholeOf(*engine::ValueTypeOf<engine::Ref<VOAction>>(), &action).Object)
        + field.Offset;
}

bool IsTypedAsJson(const engine::ValueType& type) { return type.Item || type.Class; }

std::string NameOf(const engine::ValueType& type)
{
    if (type.Kind == engine::ValueType::Optional)
        return NameOf(*type.Item);
    if (type.Item)
        return (type.Key ? "JSON object of " : "JSON list of ") + NameOf(*type.Item);
    if (type.Kind == engine::ValueType::Text)
        return "string";
    const std::string name = type.Class ? type.Class->Name : engine::TypeName(*type.Type);
    return name.substr(name.rfind(':') + 1);
}

// Returns whether the text is a value of that type.
bool Read(const engine::ValueType& type, const std::string& text, void* value)
{
    if (type.Kind == engine::ValueType::Optional)
        return Read(*type.Item, text, type.Items->Add(value, nullptr, nullptr));
    if (!IsTypedAsJson(type))
        return engine::ReadText(type, text, value);
    try {
        engine::ReadJson(text, type, value, engine::Existing::Replace);
        return true;
    } catch (const engine::JsonError&) {
        return false;
    }
}

// Builds any action from typed texts and runs it on both sides.
class ExecuteActionDebugView final : public AbstractDebugMode {
public:
    ExecuteActionDebugView()
        : AbstractDebugMode("Actions", "Debug actions", 11)
    {
    }

private:
    struct Parameter {
        engine::Field Field;
        std::string Text{};
        bool HasFailed = false;
    };

    void PrintScrollViewContent() override
    {
        if (_actionTypeNames.empty())
            _actionTypeNames = ActionTypeNames();
        if (overlay::SelectionGrid(_selectedIndex, _actionTypeNames, 1))
            Select(_actionTypeNames[static_cast<size_t>(_selectedIndex)]);
        if (_selectedAction) {
            overlay::Label("Selected Action Params:");
            overlay::Label("BE CAREFUL, INCORRECT OR EMPTY PARAMS CAN CAUSE CRASHES!");
            for (Parameter& parameter : _parameters)
                PrintParameter(parameter);
        }
        if (WideButton("Execute Action", RunningClub() && _selectedAction))
            Execute();
        if (!_failure.empty())
            overlay::Label(_failure, {.Text = colours::kRed});
    }

    void Select(const std::string& type)
    {
        _selectedAction = MakeAction(type);
        _parameters.clear();
        _failure.clear();
        for (const engine::Field& field : engine::Table::Find(type)->AllFields()) {
            if (field.Key != "type")
                Apply(_parameters.emplace_back(Parameter{field}));
        }
    }

    void PrintParameter(Parameter& parameter)
    {
        if (LabelledField(std::string(parameter.Field.Key) + ":", parameter.Text))
            Apply(parameter);
        if (parameter.HasFailed)
            overlay::Label("INPUT IS NOT OF TYPE: " + NameOf(*parameter.Field.Type), {.Text = colours::kRed});
    }

    // The text is read into a spare action first, so that one that fails leaves the last value as it was.
    void Apply(Parameter& parameter) const
    {
        const engine::ValueType& type = *parameter.Field.Type;
        if (parameter.Text.empty()) {
            parameter.HasFailed = type.Kind == engine::ValueType::Enum;
            return;
        }
        const engine::Ref<VOAction> spare = MakeAction(_selectedAction->Type());
        parameter.HasFailed = !Read(type, parameter.Text, ValueIn(spare, parameter.Field));
        if (!parameter.HasFailed)
            engine::CopyValue(
                type, ValueIn(_selectedAction, parameter.Field), ValueIn(spare, parameter.Field));
    }

    // Wrong parameters are the developer's input and no fault of the game.
    void Execute()
    {
        _failure.clear();
        try {
            _changes->Make(triggers::ExecuteActionCommand{engine::DeepClone(_selectedAction), {}},
                net::IChanges::Send::Now);
        } catch (const std::exception& error) {
            _failure = std::string("The action failed: ") + error.what();
        }
    }

    std::vector<std::string> _actionTypeNames;
    int _selectedIndex = -1;
    engine::Ref<VOAction> _selectedAction;
    std::vector<Parameter> _parameters;
    std::string _failure; // of the last execution
    core::EnsuredService<net::IChanges> _changes;
};

const RegisteredPage<ExecuteActionDebugView> kPage(PagePlace::Actions);

}
}
