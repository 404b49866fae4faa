/*
 * Applies changes to the local club and queues each for the server to repeat. Apply runs the
 * change, turns the JSON it returns into a batch entry with name and time, and then publishes the
 * messages that the change left in the club. Adopt takes in news without queuing anything. Both
 * begin by setting the club's time and discarding old messages. The constructor also registers a
 * requester for each template set, which is read straight into the club's Templates.
 */
#include "net/Changes.h"

#include "app/Launch.h"
#include "app/account/UserMessages.h"
#include "core/Logger.h"
#include "core/TerminateGameMessage.h"
#include "engine/base/Table.h"
#include "net/BatchManager.h"
#include "net/ClubChangedMessage.h"
#include "net/TemplateManager.h"
#include "net/TemplateRequest.h"

#include <list>

namespace net {
namespace {

// Asks for one of the sets that the rules of the model need. The disk cache knows a set by its method alone.
// Of two that share one, it keeps the later, and the other comes from the server.
class TemplateSet final : public ITemplateRequester {
public:
    TemplateSet(const engine::Field& field, void* templates)
        : _field(field)
        , _set(static_cast<char*>(templates) + field.Offset)
    {
    }

    std::unique_ptr<ITemplateRequest> GetRequest() override
    {
        const std::string name(_field.Key);
        // The key "a.b" gives the parts "a" and "b". Without a dot both parts are the whole key,
        // because npos + 1 is 0.
        const size_t dot = name.find('.');
        return std::make_unique<SetRequest>(
            TemplateSetName{name.substr(0, dot), name.substr(dot + 1)}, *_field.Type, _set);
    }

private:
    const engine::Field& _field;
    void* _set;
};

class Changes final : public IChanges {
public:
    Changes(core::Service<core::IMessageBus> bus, core::Service<IBatchManager> batches,
        core::Service<ITemplateManager> templates)
        : _bus(bus)
        , _batches(batches)
        , _received(bus->Subscribe<app::UserDataReceivedMessage>([this](auto& message) {
            _club.User = message.UserData;
            _lastChange = _club.User->LastChange;
        }))
    {
        // The club shares ownership of this object, which keeps the addresses inside it valid for
        // the sets that are filled later.
        const auto read = engine::MakeRef<model::Templates>();
        _club.Templates = read;
        _club.IsDevelopment = app::Launch::Current.IsDevelopment;
        if (!templates)
            return;
        for (const engine::Field& field : model::Templates::kTable.Fields)
            templates->RegisterTemplateProvider(_sets.emplace_back(field, &*read));
    }

    const model::Club& Club() override
    {
        const core::EpochTime now = core::EpochTime::NOW();
        // If the last change was at 100 and the clock says 97, Now is 100.
        _club.Now = _lastChange && now < _lastChange ? _lastChange : now;
        return _club;
    }

    void Adopt(const std::function<void(model::Club&)>& news) override
    {
        Begin();
        news(_club);
        model::Conclude(_club);
        PublishWhatWasTold();
    }

private:
    void Apply(const char* name, const std::function<std::string(model::Club&)>& apply, Send send,
        Answer done, Answer refused, Kind kind) override
    {
        Begin();
        const int seed = _club.User->RandomSeed;
        TransferData entry;
        entry.Add("command_name", name);
        try {
            // If the change throws, nothing is queued or published, and _lastChange stays as it
            // was.
            engine::ReadJson(apply(_club), entry);
        } catch (...) {
            _club.User->RandomSeed = seed; // The server never hears of these draws.
            throw;
        }
        _lastChange = _club.Now;
        // The difference is divided by 1000 before it is taken off: a count of 5000 moves the time
        // back by 5.
        entry.Add("time", _club.Now.ToLong() - core::Clocks::ClientServerTimeDiff.count() / 1000);
        // After a refusal the random seed here has moved on while the server's has not, so later
        // draws would differ; the game is restarted. An empty answer is not wrapped, as calling it
        // would throw.
        if (refused && _club.User->RandomSeed != seed)
            refused = ThenRestart(std::move(refused));

        ExecutionBatch& batch = _batches->LazyBatch();
        batch.AddBatchAction({.Data = std::move(entry),
            .ActionDone = std::move(done),
            .ActionFailed = std::move(refused),
            .IsHint = kind == Kind::Hint});
        PublishWhatWasTold();
        // Sent after the listeners have run, so that changes they made can go along.
        if (send == Send::Now)
            batch.Execute();
    }

    void Begin()
    {
        Club();
        _club.TakeMessages(); // They are left from a change that threw.
    }

    // A listener may make further changes, which the server repeats after this one.
    void PublishWhatWasTold()
    {
        // The single messages go out before the general one, in the order in which they were
        // taken.
        for (const core::WaitingMessage& message : _club.TakeMessages())
            _bus->Publish(message);
        _bus->Publish(ClubChangedMessage{this});
    }

    Answer ThenRestart(Answer refused)
    {
        return [this, refused = std::move(refused)](const ExecutionBatchResult& result) {
            refused(result);
            _bus->Publish(core::TerminateGameMessage{this, core::TerminateError::ForceRestart});
        };
    }

    model::Club _club;
    core::EpochTime _lastChange; // The time of changes never runs backwards.
    core::Service<core::IMessageBus> _bus;
    core::Service<IBatchManager> _batches;
    std::list<TemplateSet> _sets;
    // Declared last, so it is destroyed first and its callback cannot reach a club that is already
    // gone.
    engine::Subscription _received;
};

}

void LogRefusal(const ExecutionBatchResult& result)
{
    core::Logger::Log("[Commands]Command '" + result.action + "' failed", core::LogLevel::Warning);
}

std::unique_ptr<IChanges> MakeChanges(core::Service<core::IMessageBus> bus,
    core::Service<IBatchManager> batches, core::Service<ITemplateManager> templates)
{
    return std::make_unique<Changes>(bus, batches, templates);
}

}
