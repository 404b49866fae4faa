#pragma once

#include "engine/canvas/Control.h"

namespace engine {

// A knob on a track, moved by dragging, by pressing the track and by the arrow keys.
class Track : public Control, public IDrag {
public:
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    bool OnKey(const KeyPress& press) override;

    static const Table kTable;

protected:
    // From 0 at the left or bottom to 1.
    virtual float Portion() const = 0;
    virtual void Choose(float part) = 0;
    virtual float KeyStep() const { return 0.1f; }
    // The knob takes so much of the track.
    void Place(float start, float length);

    bool _isUpright = false;
    Handle<Object> _knob;

private:
    float PortionAt(const PointerEvent& event) const;

    float _grip = 0; // from the knob's start to the pointer, as a part of the track
};

// A number within limits. OnChanged hears of every change, those by code included.
class Slider : public Track {
public:
    Binding OnChanged; // float

    float Value() const { return _value; }
    void SetValue(float value);
    void SetLimits(float least, float most);

    void Enabled() override;

    static const Table kTable;

protected:
    float Portion() const override;
    void Choose(float part) override;
    float KeyStep() const override;

private:
    void Show();

    float _least = 0, _most = 1, _value = 0;
    bool _isWhole = false;
    Handle<Object> _fill; // from the start of the track to the knob
};

// Says which part of something larger is seen, and moves it.
class ScrollBar : public Track {
public:
    Binding OnChanged; // float

    float Value() const { return _value; }
    void SetValue(float value); // 0: all the way down or left
    void SetSeen(float part); // of the whole, from 0 to 1

    void Enabled() override;

    static const Table kTable;

protected:
    float Portion() const override { return _value * (1 - _seen); }
    void Choose(float part) override;

private:
    void Show();

    float _value = 1, _seen = 0.3f;
};

// How far something has come.
class Bar : public Part {
public:
    float Value() const { return _value; } // from 0 to 1
    void SetValue(float value);

    void Enabled() override;
    void FieldsChanged() override { Enabled(); }

    static const Table kTable;

private:
    float _value = 0;
    Handle<Object> _fill;
};

}
