#pragma once

#include "engine/base/Table.h"
#include "engine/scene/Routine.h"

#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

class Object;
class Runtime;
class Transform;

// A part of a scene object: everything that lives in a scene derives from it and has a table.
class Component : public Living {
public:
    ~Component() override;

    Object& GetObject() const { return *_object; }
    engine::Transform& Transform() const;
    const Table& GetTable() const { return *_table; }
    std::string Whereabouts() const override;

    // This is the component's own switch. It works only while its object is active too.
    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const { return _running; }

    void Destroy(); // at the end of the frame

    // The first step runs now. The routine ends when the object is deactivated or either is destroyed.
    // Started in Created on a hidden object, it waits until that is shown; elsewhere that is an error.
    RoutineHandle StartRoutine(Routine routine, std::string name = {});
    void StopRoutines(std::string_view name);
    void StopAllRoutines();

    // Called once after all fields are set, parents first.
    virtual void Created() { }
    // These two follow the activity of the object and are called inside SetActive.
    virtual void Enabled() { }
    virtual void Disabled() { }
    // Called once, before the first fixed step or update after the component was first enabled.
    virtual void Started() { }
    virtual void FixedUpdate(float) { }
    virtual void Update(float) { }
    virtual void LateUpdate(float) { }
    virtual void Destroyed() { }
    // Called after its fields were written from outside, as clips and tweens do. A component that keeps
    // something made of its fields renews it here.
    virtual void FieldsChanged() { }

    enum Callback : uint32_t { kStarted = 1, kFixedUpdate = 2, kUpdate = 4, kLateUpdate = 8 };

    // Returns which of the frame's callbacks the class overrides. The others are never called.
    template <class T>
    static constexpr uint32_t CallbacksOf()
    {
        using Plain = void (Component::*)();
        using Timed = void (Component::*)(float);
        uint32_t callbacks = kStarted | kFixedUpdate | kUpdate | kLateUpdate;
        if constexpr (requires { requires std::is_same_v<decltype(&T::Started), Plain>; })
            callbacks &= ~kStarted;
        if constexpr (requires { requires std::is_same_v<decltype(&T::FixedUpdate), Timed>; })
            callbacks &= ~kFixedUpdate;
        if constexpr (requires { requires std::is_same_v<decltype(&T::Update), Timed>; })
            callbacks &= ~kUpdate;
        if constexpr (requires { requires std::is_same_v<decltype(&T::LateUpdate), Timed>; })
            callbacks &= ~kLateUpdate;
        return callbacks;
    }

    static const Table kTable;

private:
    friend class Copier;
    friend class Object;
    friend class Runtime;

    void Create();
    void FollowActivity(); // calls Enabled or Disabled when that changed
    void StartHeldRoutines();

    Object* _object = nullptr;
    const Table* _table = nullptr;
    std::vector<std::shared_ptr<RoutineState>> _routines;
    bool _enabled = true;
    bool _created = false;
    bool _creating = false;
    bool _running = false; // Enabled was called, Disabled not yet
    bool _started = false;
    bool _destroyed = false;
    bool _scheduled = false;
};

}
