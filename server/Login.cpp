#include "engine/base/Bytes.h"
#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "engine/base/Text.h"
#include "model/app/ClientLoginData.h"
#include "model/comeback/LoginReward.h"
#include "model/core/EpochTime.h"
#include "model/net/WebMessagePostData.h"
#include "server/Addresses.h"
#include "server/GameData.h"
#include "server/Method.h"
#include "server/friends/FriendGifts.h"

#include <algorithm>
#include <random>
#include <utility>

// Who a player is, and what he gets when he begins.
namespace server {
namespace {

using app::LoginResult;
using Repeated = Method::Repeated;

constexpr size_t kShortestIdentity = 32;
constexpr size_t kLongestIdentity = 256;

// What the game shows of a login before it has the other texts.
constexpr const char* kLoginTexts[] = {"general_error", "login_result_failure",
    "login_result_failure_identity_not_found", "login_result_failure_identity_ambigious",
    "login_result_failure_credential_invalid", "login_result_no_playable_role", "login_failed_reason_insult",
    "popup_user_found_on_login_title", "popup_user_found_on_login_content", "btn_continue_game",
    "btn_start_new_game", "login_result_no_new_clubs", "login_result_damaged_club"};

engine::JsonText LoginAnswer(const Call& call, int result)
{
    app::ValidateLoginResponse response{.Auth = std::to_string(result), .PreLoginLoca = {{"", ""}}};
    for (const char* key : kLoginTexts)
        response.PreLoginLoca[key] = call.Data.TextsIn(call.Session.Language).Get(key);
    response.ServerTime = core::EpochTime::NOW().DateTime();
    return net::JsonOf(response);
}

// Developers log into any club by its id.
std::string FindClub(const Call& call, std::string_view identity)
{
    if (call.IsDevelopment && call.Store.Load(identity))
        return std::string(identity);
    return call.Store.FindClub(identity);
}

// Writes what a running game would not hear of: the reward for an absence, gifts to choose from, and the
// number by which a publisher's services know the club.
void PrepareRecord(Call& call)
{
    Club club = call.LoadClub();
    const int64_t daysAway = std::max(std::exchange(club.DaysAway, 0), DaysSinceLastVisit(club));
    comeback::OfferLoginReward(club, daysAway);
    RollEarnedGiftSelections(call.Store.Tables(), club);
    if (club.User->PaymentId == 0) {
        std::random_device random;
        club.User->PaymentId = std::uniform_int_distribution<int64_t>(1, 2'000'000'000)(random);
    }
    call.Store.Save(std::move(club));
}

// The first login with an identity founds a club.
engine::JsonText LogIn(Call& call, std::string_view identity, const engine::JsonValue& clientData)
{
    app::ClientLoginData client;
    engine::ReadJson(clientData, client);
    call.Session.Language = engine::ToLower(client.Language.substr(0, 2));
    std::string club = FindClub(call, identity);
    const bool isThere = !club.empty();
    if (!isThere && (identity.size() < kShortestIdentity || identity.size() > kLongestIdentity))
        return LoginAnswer(call, LoginResult::FAILURE_IDENTITY_NOT_FOUND);
    const bool replaces = client.Logintype == app::LoginType::forcenew && isThere;
    if (replaces || !isThere) {
        if (!call.Store.MakeRoom(call.Address, club))
            return LoginAnswer(call, LoginResult::FAILURE_NO_NEW_CLUBS);
        const Club founded = NewClub(call.Data);
        call.Store.Found(identity, founded, call.Address);
        club = founded.User->Id.Value();
    }
    call.Session.Club = club;
    call.Session.HasJustLoggedIn = true;
    call.Store.LogIn(call.Session);
    if (call.Address == kOwnAddress)
        call.Store.NoteHost(club);
    try {
        PrepareRecord(call);
    } catch (const DamagedClub&) {
        return LoginAnswer(call, LoginResult::FAILURE_DAMAGED_CLUB);
    }
    // A club that nobody has seen yet was founded by a first start that did not get to its end.
    const bool isFound = client.Logintype == app::LoginType::freshinstall && call.LoadClub().LastDay != 0;
    return LoginAnswer(call, isFound ? LoginResult::SUCCESS_AFTER_REINSTALL : LoginResult::SUCCESS);
}

const Method kValidateVersion("user.validateVersion", Repeated::Anew, [](Call& call) {
    const std::string_view platform = call.Parameters[2].AsText();
    return net::JsonOf(call.Parameters[0].AsText() == app::GameVersionHash(app::kGameVersion, platform));
});

// With the secret of an installation.
const Method kLoginAction("user.loginAction", Repeated::Once,
    [](Call& call) { return LogIn(call, call.Parameters[0].AsText(), call.Parameters[1]); });

// With a name and a password, which only developers have: a player's club belongs to an installation.
const Method kValidateLogin("user.validateLogin", Repeated::Once, [](Call& call) {
    const std::string name(call.Parameters[0].AsText()), password(call.Parameters[1].AsText());
    if (!call.IsDevelopment || name.empty())
        return LoginAnswer(call, LoginResult::FAILURE_IDENTITY_NOT_FOUND);
    return LogIn(call, engine::Sha256(engine::ToJson(std::vector{name, password})), call.Parameters[3]);
});

const Method kGetUser("user.getUser", Repeated::Anew, [](Call& call) {
    Club club = call.LoadClub();
    const bool isFirstDay = club.LastDay == 0;
    if (BeginDay(club)) {
        if (isFirstDay)
            engine::ReadJson(call.Data.FirstDay(), *club.User);
        call.Store.Save(engine::DeepClone(club));
    }
    club.User->ServerTime = core::EpochTime::NOW().DateTime();
    club.User->LastChange = core::EpochTime(club.LastChange);
    return net::JsonOf(club.User);
});

// Always the player's own club, whatever the request names.
const Method kDeleteUser("user.deleteUser", Repeated::Once, [](Call& call) {
    call.Store.Delete(call.LoadClub().User->Id.Value());
    return net::JsonOf(true);
});

const Method kGetAllUsers("user.getAllUsers", Repeated::Anew, [](Call& call) {
    std::vector<app::VOUserData> users;
    if (call.IsDevelopment) {
        for (const app::GetUserResponse& user : call.Store.AllUsers())
            users.push_back({user.Id.Value(), user.Username, user.Id.Value()});
    }
    return net::JsonOf(users);
});

}
}
