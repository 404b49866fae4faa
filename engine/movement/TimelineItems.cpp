// The items that any timeline may use.
#include "engine/movement/ClipPlayer.h"
#include "engine/movement/Ease.h"
#include "engine/movement/Timeline.h"
#include "engine/scene/Object.h"

#include <glm/common.hpp>
#include <glm/gtc/quaternion.hpp>

#include <optional>
#include <utility>

namespace engine {
namespace {

Handle<Object> ActorOf(const TimelineItem& item)
{
    return Handle(item.GetObject().GetAbove<ActorTrackGroup>())->Actor;
}

// Takes the actor from where it stands to the place and the turn of this item's own object.
class MoveActor final : public TimelineAction {
public:
    void UpdateTime(float seconds) override
    {
        const Handle<Object> actor = ActorOf(*this);
        if (!actor)
            return;
        if (!_from)
            _from.emplace(actor->Transform().Position(), actor->Transform().Rotation());
        const auto part = static_cast<float>(Eased(_ease, Share(seconds)));
        actor->Transform().SetPosition(glm::mix(_from->first, Transform().Position(), part));
        actor->Transform().SetRotation(glm::slerp(_from->second, Transform().Rotation(), part));
    }

    void SetTime(float seconds) override
    {
        if (seconds >= 0)
            UpdateTime(std::min(seconds, Duration));
    }

    void Stop() override { _from.reset(); } // Whoever has lent the actor puts it back.

    static const Table kTable;

private:
    Ease _ease = Ease::Linear;
    std::optional<std::pair<glm::vec3, glm::quat>> _from;
};

const Table MoveActor::kTable =
    Describe<MoveActor, TimelineAction>("MoveActor", {{"Ease", &MoveActor::_ease}});

// Lets the actor's ClipPlayer play another clip again and again, also while the timeline is paused.
class PlayActorClip final : public TimelineAction {
public:
    void Start() override
    {
        const Handle<Object> actor = ActorOf(*this);
        _player = actor ? actor->Get<ClipPlayer>() : nullptr;
        if (!_player)
            return;
        _before = std::exchange(_player->Clip, _clip);
        _player->Stop();
        _player->Play();
    }

    void End() override
    {
        const Handle<ClipPlayer> player = std::exchange(_player, nullptr);
        if (!player)
            return;
        player->Stop();
        player->Clip = _before;
        player->Play();
    }

    void ReverseEnd() override { Start(); }
    void ReverseStart() override { End(); }
    void Stop() override { End(); }

    static const Table kTable;

private:
    void Update(float) override
    {
        if (_player)
            _player->Play();
    }

    Asset<Clip> _clip, _before;
    Handle<ClipPlayer> _player; // while it plays this item's clip
};

const Table PlayActorClip::kTable =
    Describe<PlayActorClip, TimelineAction>("PlayActorClip", {{"Clip", &PlayActorClip::_clip}});

// Lets another item put back what it has changed, before the timeline stops.
class RevertItem final : public TimelineEvent {
public:
    void Trigger() override { _item->Stop(); }

    static const Table kTable;

private:
    Handle<TimelineItem> _item;
};

const Table RevertItem::kTable =
    Describe<RevertItem, TimelineEvent>("RevertItem", {{"Item", &RevertItem::_item}});

}
}
