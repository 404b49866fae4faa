/*
 * Checks the register of publisher modules and the attribution manager by the calls they make. The
 * test doubles write each call into one shared list, and TakeCalls joins and empties it, so each
 * comparison covers just what happened since the last one. Both the order of the calls and the
 * absence of further ones are therefore part of what is checked.
 */
#include "app/Launch.h"
#include "app/ServiceConfig.h"
#include "app/account/UserMessages.h"
#include "engine/base/Text.h"
#include "publisher/AttributionManager.h"
#include "publisher/ModuleManager.h"
#include "support/Program.h"

#include <gtest/gtest.h>

namespace publisher {
namespace {

std::vector<std::string> calls;
std::string TakeCalls() { return engine::Join(std::exchange(calls, {}), ", "); }

struct Plain : IModule {
    void OnRegister() override { calls.push_back("plain in"); }
    void OnGameInitialized() override { calls.push_back("plain ready"); }
    void Dispose() override { calls.push_back("plain out"); }
};

// A module that is also a scene component. The name in its table, "TestModule", is what lets the
// test put it on an object by text.
struct InScene final : engine::Component, IModule {
    void Dispose() override { calls.push_back("component out"); }
    static const engine::Table kTable;
};
const engine::Table InScene::kTable = engine::Describe<InScene, engine::Component>("TestModule");

TEST(ModuleManager, KeepsTheFirstModuleOfEachExactType)
{
    test::Program program;
    EXPECT_FALSE(ModuleManager::GetModule<Plain>());
    Plain& first = ModuleManager::RegisterModule<Plain>();
    Plain second;
    EXPECT_EQ(&ModuleManager::RegisterModule<Plain>(), &first);
    // The caller gets its own module back, but the register keeps the first one, so nothing points
    // to `second` after the test ends.
    EXPECT_EQ(&ModuleManager::RegisterModule(second), &second);
    EXPECT_EQ(ModuleManager::GetModule<Plain>(), &first);
    // Modules are found by exact type: a Plain is not found through the interface it implements.
    EXPECT_FALSE(ModuleManager::GetModule<IModule>());
    EXPECT_EQ(program.Log.Entries().size(), 2u);

    engine::Object& carrier = program.Add("Carrier + TestModule");
    // Registering a component type takes the one already in the scene instead of making another.
    EXPECT_EQ(&ModuleManager::RegisterModule<InScene>().GetObject(), &carrier);
    carrier.Destroy();
    program.Frames(1);
    EXPECT_FALSE(ModuleManager::GetModule<InScene>());
    // With the carrier gone the register has forgotten its module, so a new one is made, on an
    // object called MODULES.
    EXPECT_EQ(ModuleManager::RegisterModule<InScene>().GetObject().Name, "MODULES");
    ModuleManager::OnFinishLoading();
    ModuleManager::UnregisterAllModules();
    ModuleManager::UnregisterModule<Plain>();
    // Modules are disposed of in reverse order of registration. The component on the destroyed
    // carrier adds no call, and neither does unregistering Plain once everything is out.
    EXPECT_EQ(TakeCalls(), "plain in, plain ready, component out, plain out");
}

struct NotingService final : IAttributionService {
    void Init(const std::string& id, const std::string& key) override { Note("init " + id + " " + key); }
    void SetExistingUser() override { Note("existing"); }
    void SetDebugMode(bool isOn) override { Note(isOn ? "debug" : "quiet"); }
    void SetUserId(const std::string& id) override { Note("user " + id); }
    void MeasureSession() override { Note("session"); }
    void MeasureEvent(const std::string& name, std::optional<int> level) override
    {
        // An event without a level is noted as -1.
        Note(name + " " + std::to_string(level.value_or(-1)));
    }
    std::string InstallationId() const override { return ""; }

    void Note(const std::string& call) const
    {
        // A broken service throws from each measuring call before anything is noted.
        if (IsBroken)
            throw engine::Error("not on this machine");
        calls.push_back(call);
    }
    bool IsBroken = false;
};

TEST(Attribution, EachRecordMeasuresASessionAndAFailureStopsNothing)
{
    const test::LogWatch log;
    const auto bus = core::MakeMessageBus();
    NotingService service;
    AttributionManager manager(*bus, service);
    manager.Configure(
        app::ServiceConfig("<config><publisher><attribution><advertiserid>1234</advertiserid>"
                           "<conversionkey>ab</conversionkey></attribution></publisher></config>"));
    const auto user = engine::MakeRef<app::GetUserResponse>();
    user->TutorialFinished = true;
    user->PaymentId = 77;
    // No user is known yet, so this resume adds nothing: the list below has a single session, from
    // the record itself.
    manager.ResumeFromBackground();
    bus->Publish(app::UserDataReceivedMessage{&manager, user});
    EXPECT_EQ(TakeCalls(), "init 1234 ab, existing, quiet, user 77, session");
    manager.ResumeFromBackground();
    manager.TrackEvent(AttributionEvent::LevelAchieved, 5);
    manager.TrackEvent(AttributionEvent::TutorialCompleted);
    EXPECT_EQ(TakeCalls(), "session, level_achieved 5, tutorial_complete -1");

    app::Launch::Current.IsDevelopment = true;
    bus->Publish(app::UserDataReceivedMessage{&manager, user});
    manager.ResumeFromBackground();
    // In development the service is set to debug, and the user is not reported as existing
    // although the tutorial is finished.
    EXPECT_EQ(TakeCalls(), "init 1234 ab, debug, user 77, session");
    // Launch::Current is global and would carry the development mode into later tests.
    app::Launch::Current = {};
    service.IsBroken = true;
    // The service now throws, and Track must keep that from its caller.
    EXPECT_NO_THROW(manager.Track(true));
}

}
}
