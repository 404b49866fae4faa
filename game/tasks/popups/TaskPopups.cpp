#include "tasks/popups/TaskPopups.h"

#include "core/Localization.h"
#include "economy/PaymentManager.h"
#include "model/tasks/TaskChanges.h"
#include "tasks/TaskManager.h"

namespace tasks {
namespace {

using core::Loca;
using ButtonType = feedback::NotificationButtonType;

constexpr const char* kGemIcon = "icon_currency_premium";

core::IMessageBus& Bus() { return *core::EnsuredService<core::IMessageBus>().Service(); }
ITaskManager& Manager() { return *core::EnsuredService<ITaskManager>().Service(); }
economy::IPaymentManager& Payments() { return *core::EnsuredService<economy::IPaymentManager>().Service(); }
const model::Club& Club() { return core::EnsuredService<net::IChanges>()->Club(); }

template <class Data>
engine::Ref<Data> DataOf(const TaskRef& task, const char* titleKey, const std::string& content = {})
{
    const auto data = engine::MakeRef<Data>();
    data->Task = task;
    data->Title = Loca::Get(titleKey);
    data->Content = content;
    return data;
}

// Asks with the price. The keys of the title and of the text begin with the stem.
void AskToPay(
    const std::string& stem, const economy::Price& price, const char* icon, std::function<void()> agreed)
{
    const std::string text = Loca::Get(stem + "_text", {{"amount", price.First().Amount}});
    Bus().Publish(feedback::ShowPopupMessage(&Bus(),
        feedback::CreatePopupNotificationConfig(
            Loca::Get(stem + "_title"), text, [agreed](auto&) { agreed(); }, price.Totals(), icon, {},
            "alert_button_yes")));
}

}

bool OncePerTaskNotificationData::Equals(const BaseNotificationData& other) const
{
    return typeid(*this) == typeid(other)
        && Task->Id() == static_cast<const TaskNotificationData&>(other).Task->Id();
}

feedback::NotificationConfig CreateAcceptTaskNotification(const TaskRef& offer)
{
    feedback::NotificationButtons buttons{
        {Loca::Get("accept_task"), [offer](auto&) { Manager().AcceptTask(*offer); }, ButtonType::Positive}};
    if (offer->Record().IsGenerated()) {
        buttons.push_back({Loca::Get("decline_task"), [offer](auto&) { Manager().DeclineTask(*offer); },
            ButtonType::Negative});
    }
    return {"AcceptTaskNotification", buttons,
        DataOf<AcceptTaskNotificationData>(offer, "popup_accept_task_title", offer->Description())};
}

feedback::NotificationConfig CreateRedeemNotification(const TaskRef& task)
{
    const auto data = DataOf<RedeemTaskNotificationData>(task, "popup_finished_task_title");
    data->OnClose = [task](auto&) { Manager().RedeemTask(*task); };
    return {"RedeemTaskNotification", {}, data};
}

feedback::NotificationConfig CreateFailedNotification(const TaskRef& challenge)
{
    const std::string text = Loca::Get("popup_failed_task_text", {{"taskname", challenge->Name()}});
    return {"FailedTaskNotification", {{Loca::Get("alert_button_pity")}},
        DataOf<FailedTaskNotificationData>(challenge, "popup_failed_task_title", text)};
}

feedback::NotificationConfig CreateChallengeNotification(const TaskRef& challenge)
{
    feedback::NotificationButtons buttons;
    if (challenge->Record().RunsAgainstTheClock())
        buttons.push_back({Loca::Get("button_buy_time"), [challenge](auto&) { AskToExtend(challenge); }});
    buttons.push_back({Loca::Get("button_can_do_it"), {}, ButtonType::Positive});
    return {"ChallengeNotification", buttons,
        DataOf<ChallengeNotificationData>(challenge, "popup_challenge_title", challenge->Description())};
}

feedback::NotificationConfig CreateStartedTasksNotification()
{
    return {"NewTasksStartedNotification", {{Loca::Get("alert_button_ok")}},
        engine::MakeRef<NewTasksStartedNotificationData>()};
}

void AskToDecline(const TaskRef& task)
{
    Bus().Publish(feedback::ShowTextMessageYesNo(
        &Bus(), Loca::Get("decline_task_text"), Loca::Get("decline_task_title"), "icon_error",
        [task](auto&) { Manager().DeclineTask(*task); }, {}, feedback::PopupFlag::Default,
        feedback::Question::Loss));
}

void AskToReroll(std::function<void()> begun)
{
    AskToPay("reroll_tasks", RerollTasksRequest().Price(Club()), kGemIcon, [begun] {
        Manager().RerollTasks();
        begun();
    });
}

void AskToUnlockSlot()
{
    Payments().ShowConfirmationPopup(IncreaseTaskLimitRequest(),
        {Loca::Get("increase_task_limit_title"), Loca::Get("increase_task_limit_text"), kGemIcon});
}

// The time may run out while the question is open.
void AskToExtend(const TaskRef& challenge)
{
    const ExtendTimeRequest request{.TaskId = challenge->Id()};
    AskToPay("popup_extend_challenge_time", request.Price(Club()), "icon_fast_forward", [request] {
        if (request.Check(Club()) == economy::PaymentFailure::None) {
            Payments().ExecuteRequest(request);
        } else {
            Bus().Publish(feedback::ShowTextMessage(&Bus(), Loca::Get("popup_challenge_already_expired_text"),
                Loca::Get("popup_challenge_already_expired_title"), "icon_error"));
        }
    });
}

}
