#include "devtools/view/LoginView.h"

#include "devtools/view/AbstractDebugMode.h"
#include "devtools/view/DebugView.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/draw/Screen.h"
#include "feedback/popups/PopupMessages.h"
#include "resources/DBCache.h"
#include "resources/ResourceManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>

namespace devtools {
namespace {

using app::LoginData;

struct Margin {
    int Top, Bottom, Left, Right;
};

constexpr Margin CONTENT_BORDERS{5, 5, 50, 50};
constexpr size_t MAX_IDENTIFIER_LENGTH = 50;
constexpr int MIN_BUTTON_HEIGHT_SMALL = 26, MIN_BUTTON_HEIGHT_BIG = 36;
constexpr int kPadding = 16; // pixels of the area's height that no row can have

std::vector<LoginData> ReadTestLogins()
{
    const char* const file = std::getenv("TOUCHLINE_TEST_LOGINS");
    const std::optional<std::string> text = file ? engine::ReadFile(file) : "";
    if (!text) {
        engine::Log(engine::LogKind::Warning, std::string("the test logins cannot be read from ") + file);
        return {};
    }
    std::vector<LoginData> logins;
    for (const std::string_view untrimmed : engine::Split(*text, '\n')) {
        const std::string_view line = engine::Trim(untrimmed);
        const size_t blank = std::min(line.find_first_of(" \t"), line.size());
        if (!line.empty() && !line.starts_with('#'))
            logins.push_back(
                {std::string(line.substr(0, blank)), std::string(engine::Trim(line.substr(blank)))});
    }
    return logins;
}

bool FitsOneLine(const LoginData& login)
{
    return !login.Name.empty() && !login.Identifier && login.Id.empty();
}

std::string TextOf(const LoginData& login)
{
    if (FitsOneLine(login))
        return login.Name;
    const std::string identifier = login.Identifier.value_or("");
    return fmt::format("{}/{}\n{}{}", login.Name, login.Id, identifier.substr(0, MAX_IDENTIFIER_LENGTH),
        identifier.size() > MAX_IDENTIFIER_LENGTH ? "..." : "");
}

overlay::Style WithHeight(overlay::Style style, int height, int least)
{
    style.Height = static_cast<float>(std::max(height, least));
    return style;
}

}

const engine::Table LoginView::kTable = engine::Describe<LoginView, engine::Component>("LoginView");

void LoginView::Init(const app::ConfigData& config)
{
    _overlay.emplace([this] { Draw(); });
    _dummyLogins = ReadTestLogins();
    _dummyLogins.push_back(LoginData::DEFAULT_LOGIN);

    const core::EnsuredService<app::UserService> service;
    const auto answered = [this](auto&) {
        _isAsking = false;
        _wasAnswered = true;
    };
    _tokens.push_back(service->loginAction.OnComplete.Subscribe(answered));
    _tokens.push_back(service->validateLogin.OnComplete.Subscribe(answered));
    if (!config.Debug || !config.Debug->GetServerLogins) {
        _logins = _dummyLogins;
        return;
    }
    _tokens.push_back(_bus->Subscribe<app::AllUsersReceivedMessage>(
        [this](auto& message) { OnAllUsersReceived(message); }));
    _userManager->GetAllUsers();
}

void LoginView::Destroyed()
{
    _tokens.clear();
    _overlay.reset();
}

// A development server takes the id of a club in place of a device's identifier.
void LoginView::OnAllUsersReceived(const app::AllUsersReceivedMessage& message)
{
    _logins.clear();
    for (const app::VOUserData& user : message.Users) {
        const auto known = std::ranges::find(_dummyLogins, user.UUid, &LoginData::Name);
        const LoginData named = known != _dummyLogins.end() ? *known : LoginData{user.Username, ""};
        _logins.push_back({named.Name, named.Password, true, user.UserId, user.UUid});
    }
    _logins.push_back(LoginData::DEFAULT_LOGIN);
}

bool LoginView::IsReady() const
{
    const core::EnsuredService<resources::DBCache> cache;
    return !_userManager->User() && !_logins.empty()
        && (!cache->CachingEnabled() || cache->CacheHandler().CacheVersionKey != 0)
        && core::EnsuredService<resources::IResourceManager>()->IsPreloadDone();
}

void LoginView::Update(float)
{
    if (_overlay)
        _overlay->Show(IsReady());
}

// The list makes room for the debug view.
void LoginView::Draw()
{
    const glm::ivec2 screen(engine::Screen::Current().Size);
    const glm::ivec2 corner(
        CONTENT_BORDERS.Left + (DebugView::IsShown() ? DebugView::WIDTH : 0), CONTENT_BORDERS.Top);
    const glm::ivec2 size = screen - corner - glm::ivec2(CONTENT_BORDERS.Right, CONTENT_BORDERS.Bottom);
    const int rowHeight = (size.y - kPadding) / static_cast<int>(_logins.size() + 1) - 4;

    const overlay::Area area{glm::vec2(corner), glm::vec2(size)};
    if (_wasAnswered)
        overlay::Label("The server has refused that login.", {.Text = colours::kRed});
    const overlay::Scroll scroll(_scrollViewPosition);
    overlay::Style field = WithHeight(overlay::Look::Current().TextField, rowHeight, MIN_BUTTON_HEIGHT_SMALL);
    field.Background = {0.5f, 0.5f, 0.5f, 0.5f};
    overlay::TextField(_loginFilter, field, overlay::kWholeWidth);
    const overlay::Pale pale(_isAsking);
    for (const LoginData& login : _logins)
        DrawEntry(login, rowHeight);
}

void LoginView::DrawEntry(const LoginData& login, int rowHeight)
{
    const std::string text = TextOf(login);
    if (engine::ToLower(text).find(engine::ToLower(_loginFilter)) == std::string::npos
        && login.Identifier != _loginFilter)
        return;
    const int least = FitsOneLine(login) ? MIN_BUTTON_HEIGHT_SMALL : MIN_BUTTON_HEIGHT_BIG;
    if (!overlay::Button(
            text, WithHeight(overlay::Look::Current().Button, rowHeight, least), overlay::kWholeWidth))
        return;
    if (std::exchange(_wasAnswered, false))
        _bus->Publish(feedback::CloseCurrentPopupMessage{this, false}); // It tells of the refusal.
    _isAsking = true;
    _loginManager->Login(login);
}

}
