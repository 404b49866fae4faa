#include "match/actions/GameInput.h"

#include "match/actions/BallInput.h"
#include "match/actions/PlayerMoveInput.h"

namespace match {
namespace {

void ExecuteNext(const Actions& queue, size_t next, const GameInput::Callback& callback)
{
    if (next < queue.size())
        queue[next]->Execute([=] { ExecuteNext(queue, next + 1, callback); });
    else if (callback)
        callback();
}

}

void ChainInput::AddInputAt(const engine::Ref<GameInput>& input, size_t index)
{
    _inputs.insert(_inputs.begin() + static_cast<ptrdiff_t>(index), input);
}

void ChainInput::RemoveInput(engine::Ref<GameInput> input)
{
    input->Reset();
    input->StopPreview();
    std::erase(_inputs, input);
    for (const engine::Ref<GameInput>& remaining : _inputs) {
        if (const auto run = engine::RefCast<PlayerMoveInput>(remaining))
            run->UpdateBallPossession();
    }
}

void ChainInput::RemoveFirst()
{
    if (!_inputs.empty())
        RemoveInput(_inputs.front());
}

void ChainInput::TakeOutFirst()
{
    _inputs.front()->Reset();
    _inputs.front()->StopPreview();
    _inputs.erase(_inputs.begin());
}

void ChainInput::RemoveLast()
{
    if (!_inputs.empty())
        RemoveInput(_inputs.back());
}

void ChainInput::Execute(Callback callback) { ExecuteNext(_inputs, 0, callback); }

void ChainInput::StartPreview()
{
    for (const engine::Ref<GameInput>& input : _inputs)
        input->StartPreview();
}

void ChainInput::StopPreview()
{
    for (const engine::Ref<GameInput>& input : _inputs)
        input->StopPreview();
}

// The first member knows how he stood before all of them.
void ChainInput::Reset()
{
    for (auto input = _inputs.rbegin(); input != _inputs.rend(); ++input)
        (*input)->Reset();
}

engine::Ref<GameInput> ChainInput::Copy() const
{
    const auto copy = engine::MakeRef<ChainInput>();
    for (const engine::Ref<GameInput>& input : _inputs)
        copy->AddInput(input->Copy());
    return copy;
}

Actions StepsOf(const engine::Ref<GameInput>& action)
{
    const auto chain = engine::RefCast<ChainInput>(action);
    return chain ? chain->Inputs() : Actions{action};
}

BasePlayerDataProvider& PlayerOf(const engine::Ref<GameInput>& step)
{
    const auto run = engine::RefCast<PlayerMoveInput>(step);
    return run ? run->Player() : engine::RefCast<BallInput>(step)->Player();
}

}
