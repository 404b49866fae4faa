#include "feedback/popups/PopupManager.h"

#include "engine/canvas/Pointers.h"
#include "support/Container.h"
#include "support/Program.h"
#include "support/Services.h"
#include "ui/LoadingScreenMessages.h"

#include <gtest/gtest.h>

namespace feedback {
namespace {

// A dialogue that covers the game until the test ends it.
struct Dialogue final : ui::IUIProvider {
    bool ShowNext() override
    {
        if (IsShown)
            return false;
        Manager->TakeTurn(Ticket);
        return IsShown = true;
    }

    core::Service<ui::IUIManager> Manager;
    ui::UITicket Ticket;
    bool IsShown = false;
};

struct PopupManagerTest : testing::Test {
    PopupManagerTest()
    {
        services.RegisterSingleton(world::MakeInputManager);
        services.RegisterSingleton(ui::MakeUIManager);
        bus = services.GetService<core::IMessageBus>();
        uiManager = services.GetService<ui::IUIManager>();
        test::Start(*uiManager);
        manager = program
                      .Add(R"(
Scene
    Pointers + Pointers
    Balance + Canvas Order=9
    Popups < Prefabs/UI/Popups
        Manager + PopupManager BalanceCanvas=@Balance
)")
                      .GetBelow<PopupManager>();
        closing = bus->Subscribe<PopupClosedMessage>([this](auto&) { ++closed; });
    }

    template <class T = StandardNotificationData>
    engine::Ref<T> Ask(const std::string& title, const NotificationButtons& buttons = {},
        const std::string& type = "StandardNotification", PopupFlag flags = PopupFlag::Default)
    {
        const auto data = engine::MakeRef<T>();
        data->Title = title;
        data->AdditionalFlags = flags;
        bus->Publish(ShowPopupMessage(this, {type, buttons, data}));
        return data;
    }
    void AskError(const std::string& title) { Ask<ErrorNotificationData>(title, {}, "ErrorNotification"); }

    // The title of the popup on the screen.
    std::string Shown() const
    {
        const INotification* const popup = manager->GetActiveNotification();
        return popup ? popup->GetData()->Title : "";
    }
    // As the back key does.
    void Leave()
    {
        manager->GetActiveNotification()->Close();
        program.Frames(20);
    }
    void Press(const std::string& caption)
    {
        for (engine::Button* const button : manager->GetObject().GetAllBelow<engine::Button>()) {
            const engine::Label* const label = button->GetObject().GetBelow<engine::Label>();
            if (label && label->Text() == caption)
                return button->Click();
        }
        ADD_FAILURE() << "no button says " << caption;
    }

    test::Program program;
    test::Container services;
    core::Service<core::IMessageBus> bus;
    core::Service<ui::IUIManager> uiManager;
    engine::Handle<PopupManager> manager;
    engine::Subscription closing;
    int closed = 0;
};

TEST_F(PopupManagerTest, MostUrgentFirstThenOldest)
{
    Ask("open");
    Ask("a");
    AskError("error");
    Ask("b");
    for (const char* title : {"open", "error", "a", "b"}) {
        EXPECT_EQ(Shown(), title);
        Leave();
    }
    EXPECT_EQ(Shown(), "");
    EXPECT_EQ(closed, 4);
}

TEST_F(PopupManagerTest, SituationsHoldPopupsBack)
{
    bus->Publish(SetPopupManagerFlagMessage{this, PopupFlag::ShowDuringMatch, true});
    Ask("normal");
    EXPECT_EQ(Shown(), "");
    Ask("match", {}, "StandardNotification", PopupFlag::ShowDuringMatch);
    EXPECT_EQ(Shown(), "match");
    Leave();
    bus->Publish(ui::ShowLoadingScreenMessage{this});
    bus->Publish(SetPopupManagerFlagMessage{this, PopupFlag::ShowDuringMatch, false});
    Ask("match", {}, "StandardNotification", PopupFlag::ShowDuringMatch);
    EXPECT_EQ(Shown(), "");
    AskError("error");
    EXPECT_EQ(Shown(), "error");
    Leave();
    bus->Publish(ui::LoadingScreenHiddenMessage{this});
    EXPECT_EQ(Shown(), "normal");
}

TEST_F(PopupManagerTest, EqualRequestsShowOnce)
{
    struct OtherData : StandardNotificationData { };
    int again = 0;
    Ask("a", {{"Again", [&](auto&) { ++again, Ask("a"); }}});
    Ask("a"); // open
    Ask("b");
    Ask("b"); // waits
    Ask<OtherData>("b");
    Press("Again"); // an answered question may be asked again
    program.Frames(20);
    for (const char* title : {"b", "b", "a"}) {
        EXPECT_EQ(Shown(), title);
        Leave();
    }
    EXPECT_EQ(Shown(), "");
    EXPECT_EQ(again, 1);
}

TEST_F(PopupManagerTest, RequestThatCannotBeShownBlocksNobody)
{
    Ask("open");
    Ask("no such popup", {}, "NothingNotification");
    Ask("wrong data", {}, "ErrorNotification");
    Ask("next");
    Leave();
    EXPECT_EQ(Shown(), "next");
    EXPECT_EQ(program.Log.TakeErrors().size(), 2U);
}

TEST_F(PopupManagerTest, ClosingByMessageEndsNoOtherTurn)
{
    Dialogue dialogue, next;
    dialogue.Manager = next.Manager = uiManager;
    int actions = 0;
    Ask("open")->OnClose = [&](auto&) { ++actions; };
    Ask("waits");
    uiManager->AddToQueue(dialogue, dialogue.Ticket);
    bus->Publish(CloseCurrentPopupMessage{this, true});
    EXPECT_EQ(Shown(), "");
    EXPECT_TRUE(dialogue.IsShown);
    uiManager->AddToQueue(next, next.Ticket);
    bus->Publish(CloseCurrentPopupMessage{this, true});
    EXPECT_FALSE(next.IsShown);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(actions, 0);
    EXPECT_FALSE(manager->HasNext());
}

// The game ends in the middle of a dialogue, which will never end by itself.
TEST_F(PopupManagerTest, FatalErrorReachesThePlayer)
{
    Dialogue dialogue, next;
    dialogue.Manager = next.Manager = uiManager;
    uiManager->AddToQueue(dialogue, dialogue.Ticket);
    uiManager->AddToQueue(next, next.Ticket);
    Ask("normal");
    bus->Publish(CloseCurrentPopupMessage{this, true});
    bus->Publish(ui::ShowLoadingScreenMessage{this});
    AskError("quit");
    dynamic_cast<core::IInitializable&>(*uiManager).DeInitialize();
    program.Frames(20);
    EXPECT_EQ(Shown(), "quit");
}

TEST_F(PopupManagerTest, OneAnswerAndOneClosingAction)
{
    std::string heard;
    const auto data = engine::MakeRef<StandardNotificationData>();
    data->OnClose = [&](auto&) { heard += "closed "; };
    const NotificationButton yes{"Yes", [&](auto&) { heard += "yes "; }},
        no{"No", [&](auto&) { heard += "no "; }};
    bus->Publish(ShowPopupMessage(this, {"StandardNotification", {yes, no}, data}));
    Ask("next");
    program.Frames(20);
    Press("Yes");
    program.Frames(2);
    Press("No");
    Leave();
    EXPECT_EQ(heard, "yes closed ");
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(Shown(), "next");
}

// The popup that the action closes and the one that it opens are the same object.
TEST_F(PopupManagerTest, ActionMayLeadToTheNextPopup)
{
    const NotificationButton quit{"Quit", [this](auto&) {
                                      bus->Publish(CloseCurrentPopupMessage{this, true});
                                      Ask("sure?");
                                  }};
    Ask("first", {quit});
    Press("Quit");
    program.Frames(20);
    EXPECT_EQ(Shown(), "sure?");
}

TEST_F(PopupManagerTest, BalanceStandsAboveThePopupThatWantsIt)
{
    struct PaymentData : StandardNotificationData {
        ui::WindowMode WindowMode() const override { return ui::WindowMode::ShowBalance; }
    };
    const auto& balance = engine::Canvas::Named("Balance");
    const int popups = engine::Canvas::Named("Popups").PaintOrder();
    Ask<PaymentData>("payment");
    EXPECT_GT(balance.PaintOrder(), popups);
    Ask("plain");
    Leave();
    EXPECT_EQ(Shown(), "plain");
    EXPECT_EQ(balance.PaintOrder(), 9);
}

TEST_F(PopupManagerTest, EveryPopupHasAPrefab)
{
    for (const engine::Table* const table : engine::Table::All()) {
        if (!table->DerivesFrom(BaseNotification::kTable) || !table->Traits.MakeLiving)
            continue;
        SCOPED_TRACE(table->Name);
        const auto prefab = engine::Prefab::Load(std::string("Prefabs/UI/Notifications/") + table->Name);
        ASSERT_TRUE(prefab);
        EXPECT_EQ(&prefab->Template().Get<BaseNotification>()->GetTable(), table);
    }
}

}
}
