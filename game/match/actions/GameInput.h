#pragma once

#include "engine/base/Handle.h"
#include "engine/base/Ref.h"

#include <functional>
#include <string_view>
#include <vector>

namespace match {

class BasePlayerDataProvider;
class GameInput;

// The plan of one side for one turn, in the order of its execution.
using Actions = std::vector<engine::Ref<GameInput>>;

// One planned step of one footballer, or a chain of them. It is shared by the plan that holds it and by its
// own execution. Planning may turn footballers, but the match undoes that before it executes anything.
class GameInput {
public:
    using Callback = std::function<void()>;

    virtual ~GameInput() = default;

    virtual std::string_view Type() const = 0; // The name of the class.

    // The callback may be empty. It is called when the action has finished or is skipped, and never when a
    // lost tackle, a dive or a goal has broken the action off.
    virtual void Execute(Callback callback) = 0;

    // Both may be called repeatedly.
    virtual void StartPreview() = 0;
    virtual void StopPreview() = 0;
    // Turns the footballer back to where he looked when the action was made.
    virtual void Reset() = 0;

    // Returns the same action without its preview.
    virtual engine::Ref<GameInput> Copy() const = 0;
};

// The steps of one footballer, which he takes one after the other.
class ChainInput final : public GameInput {
public:
    const Actions& Inputs() const { return _inputs; }

    // Returns the first member of that class; empty when there is none.
    template <class T>
    engine::Ref<T> First() const
    {
        for (const engine::Ref<GameInput>& input : _inputs) {
            if (engine::Ref<T> found = engine::RefCast<T>(input))
                return found;
        }
        return {};
    }

    void AddInput(const engine::Ref<GameInput>& input) { _inputs.push_back(input); }
    void AddInputAt(const engine::Ref<GameInput>& input, size_t index);
    // The runs that remain are limited anew, by whether the footballer holds the ball.
    void RemoveInput(engine::Ref<GameInput> input);
    void RemoveFirst();
    // Makes room for another first step, and leaves the runs as they are.
    void TakeOutFirst();
    void RemoveLast();

    std::string_view Type() const override { return "ChainInput"; }
    void Execute(Callback callback) override;
    void StartPreview() override;
    void StopPreview() override;
    void Reset() override;
    engine::Ref<GameInput> Copy() const override;

private:
    Actions _inputs;
};

// Returns the members of a chain, or else the action alone.
Actions StepsOf(const engine::Ref<GameInput>& action);
// Returns who takes a step, which is a run or a kick.
BasePlayerDataProvider& PlayerOf(const engine::Ref<GameInput>& step);

}
