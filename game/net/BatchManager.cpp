/*
 * Gathers executed commands in one lazy batch and sends it to the server by timer, on pause, on
 * demand and before quitting. The batch hands its entries to executeBatch through the subscription
 * made in the constructor, and the answers come back to ProcessResult. It is held whenever the
 * service is not initialized, since nobody would hear those answers.
 */
#include "net/BatchManager.h"

#include "core/ApplicationMessages.h"
#include "core/InitializableService.h"
#include "core/TerminateGameMessage.h"
#include "core/Updater.h"
#include "engine/base/Clock.h"

namespace net {
namespace {

constexpr float BATCH_TIMER_DELAY = 15;
constexpr double kMaxWaitAtQuit = 3;

class BatchManager final : public IBatchManager, public core::InitializableService, public core::IUpdatable {
public:
    BatchManager(core::Service<core::IMessageBus> bus, core::Service<BatchService> batchService)
        : _messageBus(bus)
        , _batchService(batchService)
        , _sending(_lazyBatch.ExecutionDelegate.Subscribe(
              [this](const ExecutionBatch& batch, const std::vector<TransferData>& data) {
                  _batchService->executeBatch.Send(data, batch.Id);
              }))
    {
        _lazyBatch.Hold(); // until somebody hears the answers
    }

    int PriorityNum() const override { return 4; }
    void SetUpdater(core::Service<core::IUpdater> updater) override { updater->AddUpdatable(*this); }
    bool OnFixedUpdate(float) override { return true; }
    bool TimedUpdate(float dtime) override
    {
        _lazyBatchTimer += dtime;
        if (_lazyBatchTimer >= BATCH_TIMER_DELAY)
            ExecuteLazyBatchNow();
        return true;
    }

    ExecutionBatch& LazyBatch() override { return _lazyBatch; }
    void ExecuteLazyBatchNow() override
    {
        // Every send through here restarts the wait, so the next timed one comes a full 15 seconds
        // later.
        _lazyBatchTimer = 0;
        _lazyBatch.Execute();
    }

    engine::Routine SaveBeforeQuit() override
    {
        if (BatchIsCurrentlyExecuting())
            _batchService->RemoteServices->ResetQueueTries(); // what failed may get through now
        const double end = engine::Clock::Current().Seconds() + kMaxWaitAtQuit;
        // Execute is repeated in each frame, because commands may still be added while an earlier
        // batch is on its way. Without initialization no answer could arrive, so there is no
        // waiting.
        while (IsInitializedSelf && !_lazyBatch.IsIdle() && engine::Clock::Current().Seconds() < end) {
            _lazyBatch.Execute();
            co_await engine::NextFrame();
        }
    }

    bool HasUnsentChanges() const override { return _hasDropped || !_lazyBatch.HasOnlyHints(); }

private:
    void InitializeSelf() override
    {
        AddSubscribtionForCleanup(_batchService->executeBatch.OnComplete.Subscribe(
            [this](const ExecuteBatchResponse& response) { executeBatch_OnComplete(response); }));
        AddSubscribtionForCleanup(_batchService->executeBatch.OnError.Subscribe(
            [this](const WebError& error) { Terminate(error); }));
        On<core::GamePausedMessage>([this](auto&) { ExecuteLazyBatchNow(); });
        IsInitializedSelf = true;
        // Lifts the hold from the constructor or the last DeInitializeSelf, once the answers have
        // their listeners.
        _lazyBatch.Release();
    }

    void DeInitializeSelf() override
    {
        // Must be noted before the batch is torn down. Once true it stays true, since
        // HasUnsentChanges includes it.
        _hasDropped = HasUnsentChanges();
        _lazyBatch.DeInitialize();
        // If initialization never happened, the constructor's hold is still in place, and a second
        // would outlast the single release.
        if (IsInitializedSelf)
            _lazyBatch.Hold();
    }

    void executeBatch_OnComplete(const ExecuteBatchResponse& response)
    {
        if (response.exception)
            Terminate({response.exception->Message});
        _lazyBatch.ProcessResult(response);
    }

    void Terminate(const WebError& error)
    {
        _messageBus->Publish(
            core::TerminateGameMessage{this, core::TerminateError::UncaughtException, error});
    }

    core::Service<core::IMessageBus> _messageBus;
    core::Service<BatchService> _batchService;
    ExecutionBatch _lazyBatch{"batch_lazy"};
    float _lazyBatchTimer = 0;
    bool _hasDropped = false;
    // Declared after _lazyBatch, which must exist when this subscribes to it.
    engine::Subscription _sending;
};

}

std::unique_ptr<IBatchManager> MakeBatchManager(
    core::Service<core::IMessageBus> bus, core::Service<BatchService> batchService)
{
    return std::make_unique<BatchManager>(bus, batchService);
}

}
