#include "app/Localization.h"

#include "core/ErrorLogger.h"
#include "core/InitializableService.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/text/TextBlock.h"
#include "model/app/GetUserResponse.h"
#include "model/app/Settings.h"

#include <algorithm>
#include <unordered_map>

namespace app {
namespace {

using resources::DBCacheConfig;

constexpr int LOCA_CHUNK_SIZE = 1000;
constexpr const char* kCount = "empty_count"; // stands among the texts and is none

using Marks = std::vector<std::pair<std::string, std::string>>; // each with what takes its place

// Goes through the text once, so that a value which looks like a mark, such as a club's name, stays as it is.
std::string Filled(std::string_view text, const Marks& marks)
{
    std::string filled;
    while (!text.empty()) {
        const size_t plain = std::min(text.find_first_of("$["), text.size());
        const auto mark = plain > 0
            ? marks.end()
            : std::ranges::find_if(marks, [&](auto& each) { return text.starts_with(each.first); });
        const size_t length = mark != marks.end() ? mark->first.size() : std::max<size_t>(plain, 1);
        filled += mark != marks.end() ? std::string_view(mark->second) : text.substr(0, length);
        text.remove_prefix(length);
    }
    return filled;
}

class Localization final : public core::ILocalization, public core::InitializableService {
public:
    Localization(core::Service<core::IMessageBus> bus, core::Service<net::UtilService> utilService,
        core::Service<IUserManager> userManager, core::Service<resources::DBCache> cache)
        : _bus(bus)
        , _utilService(utilService)
        , _userManager(userManager)
        , _cache(cache)
    {
    }

    std::string GetString(std::string_view key, const core::LocaTokens& tokens) override
    {
        const engine::Ref<IUser> user = _userManager->User();
        const bool hasName = user && user->Settings && user->Settings->UsernameValidated;
        Marks marks{{"$username", hasName ? engine::WithoutMarkup(user->Username) : ""}};
        for (const core::LocaToken& token : tokens) {
            marks.emplace_back("$" + token.Name, token.Value);
            marks.emplace_back("[" + token.Name + "]", token.Value);
        }
        return Filled(Translate(key), marks);
    }

    void GetStringLazyInit(
        std::function<void(const std::string&)> receive, std::string key, core::LocaTokens tokens) override
    {
        if (IsInitializedSelf)
            receive(GetString(key, tokens));
        else
            _waiting.push_back({std::move(receive), std::move(key), std::move(tokens)});
    }

    bool HasKey(std::string_view key) const override { return _texts.contains(std::string(key)); }
    int CurrentSize() const override { return static_cast<int>(_texts.size()); }

private:
    struct TranslationPropertyReference {
        std::function<void(const std::string&)> Receive;
        std::string Key;
        core::LocaTokens Tokens;
    };

    void InitializeSelf() override
    {
        AddSubscribtionForCleanup(
            _utilService->getLocalizationPart.OnComplete.Subscribe([this](auto& part) { GetData(part); }));
        AddSubscribtionForCleanup(_utilService->getLocalization.OnComplete.Subscribe(
            [this](const net::GetLocalizationResponse& reply) { _texts[reply.hash] = reply.value; }));
        AddSubscribtionForCleanup(_utilService->getLocalizationPart.OnError.Subscribe(core::WebLogger::Log));
        AddSubscribtionForCleanup(_utilService->getLocalization.OnError.Subscribe(core::WebLogger::Log));
        if (LoadFromCache())
            Finish();
        else
            LoadTablePart();
    }

    void DeInitializeSelf() override
    {
        _texts.clear();
        _nextChunk = 0;
    }

    bool LoadFromCache()
    {
        if (!_cache || !_cache->CacheValid() || !_cache->IsCached(DBCacheConfig::LOCA))
            return false;
        const auto parts =
            _cache->CacheHandler().Fetch<net::GetLocalizationTableResponse>(DBCacheConfig::LOCA);
        if (!parts)
            return false;
        for (const net::GetLocalizationTableResponse& part : *parts)
            Add(part);
        return !parts->empty();
    }

    void LoadTablePart()
    {
        _utilService->getLocalizationPart.Send(LOCA_CHUNK_SIZE, _nextChunk, engine::JsonText{});
    }

    void GetData(const net::GetLocalizationTableResponse& part)
    {
        if (_cache && _cache->CachingEnabled() && _cache->IsCached(DBCacheConfig::LOCA))
            _cache->CacheHandler().Insert(DBCacheConfig::LOCA, part,
                std::to_string(LOCA_CHUNK_SIZE) + "_" + std::to_string(_nextChunk));
        const int count = Add(part);
        _nextChunk += count;
        if (count >= LOCA_CHUNK_SIZE)
            LoadTablePart();
        else
            Finish();
    }

    int Add(const net::GetLocalizationTableResponse& part)
    {
        int count = 0;
        for (const auto& [key, text] : part.Loca.Texts) {
            if (key == kCount)
                continue;
            _texts[key] = text;
            ++count;
        }
        return count;
    }

    // One receiver that fails must not keep the game from starting.
    void Finish()
    {
        for (const TranslationPropertyReference& waiting : std::exchange(_waiting, {}))
            engine::Guard([&] { waiting.Receive(GetString(waiting.Key, waiting.Tokens)); });
        IsInitializedSelf = true;
        _bus->Publish(LocaLoadedMessage{this});
    }

    std::string Translate(std::string_view key)
    {
        const auto found = _texts.find(std::string(key));
        if (found == _texts.end()) {
            if (IsInitializedSelf && !key.empty())
                _utilService->getLocalization.Send(key);
            return std::string(key);
        }
        return engine::ReplaceAll(found->second, "\\n", "\n");
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::UtilService> _utilService;
    core::Service<IUserManager> _userManager;
    core::Service<resources::DBCache> _cache;
    std::unordered_map<std::string, std::string> _texts;
    int _nextChunk = 0; // texts received, which is where the next part begins
    std::vector<TranslationPropertyReference> _waiting;
};

}

std::unique_ptr<core::ILocalization> MakeLocalization(core::Service<core::IMessageBus> bus,
    core::Service<net::UtilService> utilService, core::Service<IUserManager> userManager,
    core::Service<resources::DBCache> cache)
{
    return std::make_unique<Localization>(bus, utilService, userManager, cache);
}

}
