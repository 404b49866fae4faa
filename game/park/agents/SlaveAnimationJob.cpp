#include "park/agents/SlaveAnimationJob.h"

#include <utility>

namespace park {

SlaveAnimationJob::SlaveAnimationJob(std::string specialAnimation,
    engine::Handle<animation::AutoAnimationController> masterController, std::function<void()> callback,
    Begin begin)
    : _animationName(std::move(specialAnimation))
    , _masterController(masterController)
    , _begin(begin)
    , _following(engine::MakeRef<Following>(Following{std::move(callback)}))
{
}

void SlaveAnimationJob::Start(world::GameEntity&, IAgentController& controller)
{
    if (!_masterController || !controller.AAC().StartListenForMasterAnimations(*_masterController)) {
        _following->End();
        return;
    }
    _following->Follower = &controller.AAC();
    _masterController->PlayAnimation(
        _animationName, [following = _following](AnimationResult) { following->End(); }, _begin);
}

bool SlaveAnimationJob::IsDone(world::GameEntity&, IAgentController&)
{
    return DoneForced || _following->HasEnded || !_masterController;
}

void SlaveAnimationJob::Following::End()
{
    if (std::exchange(HasEnded, true))
        return;
    if (Follower)
        Follower->StopListenForMasterAnimations();
    if (Callback)
        Callback();
}

}
