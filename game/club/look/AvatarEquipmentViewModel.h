#pragma once

#include "engine/canvas/Image.h"
#include "model/club/AvatarRules.h"

// The entries of an editor for a footballer's own parts. They report clicks to the objects above them.
namespace club {

// Shows a head or a hair by its portrait sprite. It is hidden without one, and reports "OnEquipmentClicked".
class AvatarEquipmentViewModel final : public engine::Component {
public:
    const engine::Ref<VOEquipmentTemplate>& Equipment() const { return _equipment; }
    void SetEquipment(const engine::Ref<VOEquipmentTemplate>& equipment, const engine::Colour& tint = {});
    void OnClick();

    static const engine::Table kTable;

private:
    engine::Handle<engine::Image> _icon;
    engine::Ref<VOEquipmentTemplate> _equipment;
};

// Stands for all parts of one type. It is hidden without one, and its button reports "StartColorSelection".
class EquipmentGroupViewModel final : public engine::Component {
public:
    const engine::Ref<VOEquipmentTemplate>& Equipment() const { return _equipment; }
    void SetEquipment(const engine::Ref<VOEquipmentTemplate>& equipment);
    void OnColourButtonClicked();

    static const engine::Table kTable;

private:
    engine::Ref<VOEquipmentTemplate> _equipment;
};

// Names the type of the parts that are listed at or below its object.
class EquipmentFilter final : public engine::Component {
public:
    EquipmentType Type{};

    static const engine::Table kTable;
};

// Lets all templates that are there count as equal, so that a list shrinks to one that stands for it.
struct EquipmentGroupComparer {
    bool operator()(
        const engine::Ref<VOEquipmentTemplate>& a, const engine::Ref<VOEquipmentTemplate>& b) const
    {
        return a == b || (a && b);
    }
};

}
