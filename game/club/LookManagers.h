#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "model/club/AvatarRules.h"
#include "model/club/ClubMessages.h"
#include "model/club/LookChanges.h"
#include "resources/XmlHelper.h"

#include <memory>
#include <string>

namespace net {
class IChanges;
}

// The services of the club's look. Their lists hold product templates, whose blocks AvatarPart, Colour
// and EmblemPartType say what they look like. The marks of new pieces are kept by this device.
namespace club {

// How one part of a figure is drawn, as the manifest's section "avatars" has it.
struct EquipmentDefinition {
    std::string Skin; // the name of its mesh, and of its sprite in portraits
    std::string Texture; // its pattern unless another was chosen; may be empty
};

// The parts of figures, and the kit.
class IAvatarManager : public core::IService, public resources::IGraphLoader {
public:
    virtual const std::vector<engine::Ref<VOEquipmentTemplate>>& Equipment() const = 0;
    virtual const std::vector<engine::Ref<VOEquipmentColorTemplate>>& ColourTemplates() const = 0;
    // These two return an empty one for an unknown id.
    engine::Ref<VOEquipmentTemplate> GetEquipmentTemplate(const std::string& id) const;
    engine::Ref<VOEquipmentColorTemplate> GetColorTemplate(const std::string& id) const;
    virtual LookProducts GetAllPatternTemplates(EquipmentType type) const = 0; // the locked ones too

    virtual const EquipmentDefinition& GetEquipmentDefinition(const std::string& id) const = 0; // or throws
    // For figures and portraits: an unknown id is logged once and drawn as the first part of its type.
    virtual const EquipmentDefinition& GetDefinitionOrFallback(const std::string& id, EquipmentType type) = 0;

    // Returns a part for a computer opponent. It does not touch the random numbers that the server repeats.
    virtual engine::Ref<VOAvatarEquipment> GetRandomEquipment(EquipmentType forType) = 0;

    virtual LookProducts GetUnlockedPartsOfType(EquipmentType type) const = 0;
    virtual LookProducts GetNewParts() const = 0;
    virtual void ResetNewParts() = 0;

    // Gives the club the shirt, trousers and socks of the editor's working copy.
    virtual void SaveChanges(const VOAvatar& kit) = 0;
};

// The pairs of colours for kit and emblem.
class IColourManager : public core::IService {
public:
    virtual LookProducts GetAllColourTemplates(ColourCategory category) const = 0; // the locked ones too
    virtual LookProducts GetUnlockedColoursOfCategory(ColourCategory category) const = 0;
    virtual LookProducts GetNewColours(ColourCategory category) const = 0;
    virtual void ResetNewColours(ColourCategory category) = 0;
};

// The emblem and its parts.
class IEmblemManager : public core::IService {
public:
    virtual LookProducts GetUnlockedPartsOfType(EmblemPartType type) const = 0;
    virtual LookProducts GetNewParts() const = 0;
    virtual void ResetNewParts() = 0;

    // Returns a layer for a computer opponent, from all parts and colours that there are.
    virtual engine::Ref<VOEmblemPartInfo> GetRandomEmblemPart(EmblemPartType forType) = 0;

    // Gives the club the emblem of the editor's working copy.
    virtual void SaveChanges(const VOEmblemInfo& emblem) = 0;
};

std::unique_ptr<IAvatarManager> MakeAvatarManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>);
std::unique_ptr<IColourManager> MakeColourManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>);
std::unique_ptr<IEmblemManager> MakeEmblemManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>);

}
