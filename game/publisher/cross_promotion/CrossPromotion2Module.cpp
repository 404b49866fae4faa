#include "publisher/cross_promotion/CrossPromotion2Module.h"

#include "app/account/UserMessages.h"
#include "app/settings/PublisherPages.h"
#include "core/Logger.h"
#include "engine/base/Calendar.h"
#include "engine/base/Clock.h"
#include "engine/base/Device.h"
#include "engine/base/Json.h"
#include "engine/base/Percent.h"
#include "engine/base/Text.h"
#include "engine/desktop/DesktopEntry.h"
#include "engine/input/Device.h"
#include "engine/input/Input.h"
#include "net/Fetch.h"
#include "publisher/cross_promotion/WebView.h"
#include "ui/ViewModelBehavior.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <set>

namespace publisher {
namespace {

using engine::DesktopEntry;

void Log(const std::string& text) { core::Logger::Log("[CrossPromotion] " + text, core::LogLevel::Log); }
void Warn(const std::string& text) { engine::Log(engine::LogKind::Warning, "cross promotion: " + text); }

// Returns a parameter that no cache has seen: the local time in 100 nanoseconds since the year 1.
std::string NoCache()
{
    const int64_t local = engine::FromUtc(engine::ToLocal(engine::Clock::Current().UnixMilliseconds()));
    return fmt::format("&no-cache={}", (local - core::DateTime::kNone) * 10'000);
}

template <class E>
E Named(const std::string& name)
{
    for (const E value : engine::AllOf<E>()) {
        if (engine::NameOf(value) == name)
            return value;
    }
    throw engine::JsonError("\"" + name + "\" is no " + engine::TypeName(typeid(E)));
}

void OpenEncoded(const std::string& url)
{
    engine::OpenAddress(engine::ReplaceAll(engine::PercentDecoded(url), " ", "%20"));
}

class CrossPromotion2Module final : public ui::ViewModelBehavior, public ICrossPromotion2Module {
public:
    void Open() override
    {
        if (_webView)
            return;
        const std::string data = engine::PercentEncoded(_gameData.value().ToJsonString());
        Log("Start with urlParams: " + data);
        _webView.emplace(_host + "crosspromo2/dist/?crossPromoData=" + data + NoCache());
        EventOpen();
        CheckForNewInstalls();
        if (_webView && !_webView->OpenInBrowser()) {
            Warn("the browser cannot be started");
            Close();
        }
    }

    void Close() override
    {
        CheckForNewInstalls();
        _webView.reset();
        StartRoutine(GetCrosspromoData());
        EventClose();
    }

    void SetGameData(int64_t userId, int gameId, int customReward) override
    {
        _gameData = CrossPromotionGameData::Of(userId, gameId, customReward);
        StartRoutine(GetCrosspromoData());
        CheckForNewInstalls();
    }

    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        if (!_pages->CrossPromotionHost())
            return;
        _host = *_pages->CrossPromotionHost();
        On<app::UserDataReceivedMessage>([this](auto& message) {
            SetGameData(message.UserData->PaymentId, _pages->GameId(), 0);
            ModuleManager::RegisterModule<ICrossPromotion2Module>(*this);
        });
        AddSubscribtionForCleanup(engine::WindowNotices::Current().Focused.Subscribe([this](bool hasFocus) {
            if (hasFocus)
                CheckForNewInstalls();
        }));
    }

    void DeInit() override
    {
        _webView.reset();
        _registering.clear(); // The routines have ended.
        ViewModelBehavior::DeInit();
    }

    void Update(float) override
    {
        if (!_webView)
            return;
        for (const std::string& message : _webView->TakeMessages()) {
            if (_webView)
                OnMessageFromJS(message);
        }
        if (_webView && _webView->IsAbandoned())
            Close();
    }

    engine::Routine GetCrosspromoData()
    {
        const auto request =
            net::MakeDownload(_host + "crosspromo/?" + _gameData.value().ToQuery() + NoCache());
        request->RequestHeaders["User-Agent"] = "Touchline (" + engine::Device::Platform() + ")";
        co_await net::Fetch(_transport.Service(), request);
        if (request->Error.empty())
            ReadPromotedGames(request->Result);
    }

    void ReadPromotedGames(const std::string& reply)
    {
        try {
            _promotedGames = engine::FromJson<std::vector<PromotedGame>>(reply);
        } catch (const engine::JsonError& error) {
            Warn(std::string("the list of games is unreadable: ") + error.what());
            return;
        }
        if (std::ranges::any_of(
                _promotedGames, [](const auto& game) { return game.IsActive && game.IsInstalled == 0; }))
            EventInstallAvailable();
    }

    void OnMessageFromJS(const std::string& rawMessage)
    {
        Log("OnMessageFromJS rawMessage:" + rawMessage);
        if (rawMessage.empty() || rawMessage == "undefined")
            return;
        try {
            Dispatch(engine::FromJson<MessageFromJS>(rawMessage));
        } catch (const engine::JsonError& error) {
            Warn(std::string("a message of the web app is malformed: ") + error.what());
        }
    }

    void Dispatch(const MessageFromJS& message)
    {
        switch (Named<CrossPromotionAction>(message.action)) {
        case CrossPromotionAction::Close:
            return Close();
        case CrossPromotionAction::GetInstalledApps:
            return GetInstalledApps(message.promotedPackageNames);
        case CrossPromotionAction::InstallApp:
            return InstallApp(message.targetGameId, message.packageName, message.url);
        case CrossPromotionAction::InstallRegistered:
            return;
        case CrossPromotionAction::LaunchApp:
            return LaunchApp(message.packageName, message.url);
        case CrossPromotionAction::Log:
            return Log("CrossPromotionAction.Log : " + message.log);
        case CrossPromotionAction::NavigateToURL:
            return OpenEncoded(message.url);
        case CrossPromotionAction::PageChanged:
            if (!message.page.empty())
                EventPageChanged(Named<CrossPromotionPage>(message.page));
        }
    }

    // The web app learns nothing of other applications on this machine, and starts none of them.
    bool IsPromoted(const std::string& package) const
    {
        return std::ranges::count(_promotedGames, package, &PromotedGame::Identifier) > 0;
    }

    void GetInstalledApps(std::vector<std::string> names)
    {
        std::erase_if(
            names, [this](const auto& name) { return !IsPromoted(name) || !DesktopEntry::Find(name); });
        const std::string installed = engine::Join(names, ",");
        Log("GetInstalledApps " + installed);
        _webView->CallScript("setInstalledApps", installed);
    }

    void LaunchApp(const std::string& packageName, const std::string& url)
    {
        Log("LaunchApp " + packageName);
        const auto installed = IsPromoted(packageName) ? DesktopEntry::Find(packageName) : std::nullopt;
        if (!installed)
            OpenEncoded(url);
        else if (!installed->Launch())
            Warn(packageName + " cannot be started");
    }

    void InstallApp(int targetGameId, const std::string& packageName, const std::string& url)
    {
        const std::string proof = _gameData->CalculateHash(targetGameId);
        CrossPromotionInstalls installs = CrossPromotionInstalls::Load();
        if (IsPromoted(packageName)
            && std::ranges::count(installs.Records, proof, &CrossPromotionInstallData::Hash) == 0) {
            installs.Records.push_back({targetGameId, packageName, proof});
            installs.Save();
        }
        OpenEncoded(url);
    }

    // The records of another player or game have another proof, and stay as they are.
    void CheckForNewInstalls()
    {
        if (!_gameData)
            return;
        for (const CrossPromotionInstallData& record : CrossPromotionInstalls::Load().Records) {
            if (record.Hash == _gameData->CalculateHash(record.GameId)
                && DesktopEntry::Find(record.PackageName) && _registering.insert(record.Hash).second)
                StartRoutine(RegisterInstall(engine::MakeRef<CrossPromotionInstallData>(record)));
        }
    }

    engine::Routine RegisterInstall(engine::Ref<CrossPromotionInstallData> record)
    {
        const auto request = engine::MakeRef<net::WebRequest>();
        request->url = _host + "crosspromo/";
        request->bytes = record->ToForm(*_gameData);
        request->RequestHeaders["Content-Type"] = "application/x-www-form-urlencoded";
        co_await net::Fetch(_transport.Service(), request);
        _registering.erase(record->Hash);
        const std::string& reply = request->Result;
        if (request->Error.empty()
            && (reply == R"({"status":"OK"})" || reply == R"({"status":"ALREADY_INSTALLED"})"))
            InstallRegistered(*record);
    }

    void InstallRegistered(const CrossPromotionInstallData& record)
    {
        CrossPromotionInstalls installs = CrossPromotionInstalls::Load();
        std::erase_if(installs.Records, [&](const auto& stored) { return stored.Hash == record.Hash; });
        installs.Save();
        if (_webView)
            _webView->CallScript("onInstallRegistered", std::to_string(record.GameId));
        EventInstallRegistered(record.GameId);
    }

    core::EnsuredService<app::PublisherPages> _pages;
    core::EnsuredService<net::IHttpTransport> _transport;
    std::string _host; // It ends with "/".
    std::optional<CrossPromotionGameData> _gameData;
    std::vector<PromotedGame> _promotedGames; // as the service has named them last
    std::set<std::string> _registering; // the proofs that are on their way
    std::optional<WebView> _webView; // It exists while the module is open.
};

const engine::Table CrossPromotion2Module::kTable =
    engine::Describe<CrossPromotion2Module, ui::ViewModelBehavior>("CrossPromotion2Module");

}
}
