#include "guidance/dialogues/DialogueDebugText.h"

#include "guidance/dialogues/DialogueProvider.h"
#include "guidance/dialogues/DialogueSpeakerModule.h"
#include "park/entities/GameObjectDefinition.h"
#include "world/GameEntity.h"

namespace guidance {
namespace {

std::string Describe(const engine::Handle<world::GameEntity>& owner)
{
    if (!owner)
        return " Has no Owner";
    if (const auto definition = owner->GetModule<park::GameObjectDefinition>())
        return definition->type;
    const auto provider = owner->GetModule<IDialogueProvider>();
    return provider ? provider->DialogueProviderName() : " Is undefined";
}

}

DialogueDebugText::DialogueDebugText(DialoguePlayer& player)
{
    _tokens.push_back(player.OnNewTextStarted.Subscribe([this](const DialogueLine& line) {
        const core::MongoId& id = line.DialogueTemplate->Id;
        _text += "[starting: " + (id ? id.Value() : "No Id") + "|" + line.TextKey() + "]->\n";
    }));
    _tokens.push_back(player.OnSpeakerChanged.Subscribe([this](auto& speaker, SpeakerPosition) {
        const auto module = engine::HandleCast<DialogueSpeakerModule>(speaker);
        _text += module ? "[new speaker: " + Describe(module->Owner()) + "]->\n" : "[No Speaker]->\n";
    }));
    _tokens.push_back(player.OnDialogueStopped.Subscribe([this](auto&) { _text += "[Stopped]->\n"; }));
    _tokens.push_back(player.OnDialogueFinished.Subscribe([this](auto&) { _text += "[Finished]"; }));
    _tokens.push_back(player.OnDialogueCanceled.Subscribe([this](auto&) { _text += "[Canceled]"; }));
}

}
