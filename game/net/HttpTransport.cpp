#include "net/HttpTransport.h"

#include "core/Localization.h"
#include "engine/base/Bytes.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "net/ServerAddress.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <string_view>

namespace net {
namespace {

constexpr size_t kMaxReply = 64 << 20;
constexpr size_t kMaxHeaders = 64 << 10;
constexpr size_t kMaxReason = 200;
constexpr long kMaxConnections = 6;

// Returns a key, which is in hexadecimal digits, as the library wants it.
std::string PinOf(const std::string& key)
{
    std::string bytes;
    for (size_t i = 0; i < key.size(); i += 2)
        bytes += static_cast<char>(std::stoi(key.substr(i, 2), nullptr, 16));
    return "sha256//" + engine::ToBase64(bytes);
}

// A request that the library is working on.
class Transfer {
public:
    explicit Transfer(const engine::Ref<WebRequest>& request)
        : Request(request)
    {
        for (const auto& [name, value] : request->RequestHeaders)
            AddHeader(name + ": " + value);
        AddHeader("Expect:"); // no question whether the body may come
        Set(CURLOPT_URL, request->url.c_str());
        Set(CURLOPT_HTTPHEADER, _headers);
        if (!request->isDownload) {
            Set(CURLOPT_POSTFIELDS, request->bytes.data());
            Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request->bytes.size()));
        }
        if (request->isHead)
            Set(CURLOPT_NOBODY, 1L);
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_PRIVATE, this);
        Set(CURLOPT_ERRORBUFFER, _error);
        Set(CURLOPT_WRITEDATA, this);
        Set(CURLOPT_WRITEFUNCTION, &Transfer::Receive);
        Set(CURLOPT_HEADERDATA, this);
        Set(CURLOPT_HEADERFUNCTION, &Transfer::ReceiveHeader);
        const bool isLocal = IsThisMachine(request->url);
        Set(CURLOPT_PROTOCOLS_STR, isLocal ? "http,https" : "https");
        if (isLocal)
            Set(CURLOPT_PROXY, "");
        if (const auto& chosen = ServerAddress::Chosen;
            chosen && !chosen->Key.empty() && chosen->Serves(request->url))
            TrustOnly(chosen->Key);
    }
    ~Transfer()
    {
        curl_easy_cleanup(Easy);
        curl_slist_free_all(_headers);
    }
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;

    bool IsAbandoned() const { return Request.Shared().use_count() == 1; }

    void Finish(CURLcode code)
    {
        long status = 0;
        curl_easy_getinfo(Easy, CURLINFO_RESPONSE_CODE, &status);
        Request->Status = static_cast<int>(status);
        Request->IsExplained = code == CURLE_SSL_PINNEDPUBKEYNOTMATCH;
        if (Request->IsExplained)
            Request->Error = core::Loca::GetAlways("error_other_server");
        else if (code == CURLE_COULDNT_RESOLVE_HOST)
            Request->Error = kUnknownHost;
        else if (code != CURLE_OK)
            Request->Error = *_error ? _error : curl_easy_strerror(code);
        else if (status < 200 || status > 299)
            Fail(status);
        Request->isDone = true;
    }

    CURL* const Easy = curl_easy_init();
    const engine::Ref<WebRequest> Request;

private:
    template <class T>
    void Set(CURLoption option, T value)
    {
        if (const CURLcode code = curl_easy_setopt(Easy, option, value))
            throw engine::Error(
                fmt::format("HTTP option {}: {}", static_cast<int>(option), curl_easy_strerror(code)));
    }

    // The key takes the place of a signed certificate, and is compared before anything is sent.
    void TrustOnly(const std::string& key)
    {
        Set(CURLOPT_PINNEDPUBLICKEY, PinOf(key).c_str());
        Set(CURLOPT_SSL_VERIFYPEER, 0L);
        Set(CURLOPT_SSL_VERIFYHOST, 0L);
        Set(CURLOPT_CAINFO, static_cast<const char*>(nullptr)); // Reading the authorities would cost a frame.
        Set(CURLOPT_SSLVERSION, static_cast<long>(CURL_SSLVERSION_TLSv1_3));
        Set(CURLOPT_PROTOCOLS_STR, "https");
        Set(CURLOPT_PROXY, "");
    }

    // The error is the server's plain words, if it has any. They may be packed like any other reply.
    void Fail(long status)
    {
        const char* type = nullptr;
        curl_easy_getinfo(Easy, CURLINFO_CONTENT_TYPE, &type);
        const std::string words = engine::Gunzip(Request->Result, kMaxHeaders).value_or(Request->Result);
        Request->IsExplained = type && std::string_view(type).starts_with("text/plain") && !words.empty();
        Request->Error =
            Request->IsExplained ? words.substr(0, kMaxReason) : fmt::format("HTTP status {}", status);
    }

    void AddHeader(const std::string& line) { _headers = curl_slist_append(_headers, line.c_str()); }

    // Taking less than there is ends the transfer with an error.
    static size_t Receive(const char* bytes, size_t, size_t count, Transfer* self)
    {
        std::string& result = self->Request->Result;
        if (result.size() + count > kMaxReply)
            return 0;
        result.append(bytes, count);
        curl_off_t length = 0;
        curl_easy_getinfo(self->Easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        if (length > 0)
            self->Request->Progress = static_cast<float>(result.size()) / static_cast<float>(length);
        return count;
    }

    static size_t ReceiveHeader(const char* bytes, size_t, size_t count, Transfer* self)
    {
        const std::string_view line(bytes, count);
        self->_headerBytes += count;
        if (self->_headerBytes > kMaxHeaders)
            return 0;
        if (const size_t colon = line.find(':'); colon != std::string_view::npos)
            self->Request->ResponseHeaders.emplace_back(
                engine::ToLower(line.substr(0, colon)), engine::Trim(line.substr(colon + 1)));
        return count;
    }

    curl_slist* _headers = nullptr;
    size_t _headerBytes = 0;
    char _error[CURL_ERROR_SIZE] = "";
};

class HttpTransport final : public IHttpTransport {
public:
    HttpTransport()
    {
        static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
        _multi = curl_multi_init();
        if (started != CURLE_OK || !_multi)
            throw engine::Error("HTTP cannot be used");
        curl_multi_setopt(_multi, CURLMOPT_MAX_HOST_CONNECTIONS, kMaxConnections);
    }
    ~HttpTransport() override
    {
        while (!_transfers.empty())
            Remove(*_transfers.back());
        curl_multi_cleanup(_multi);
    }

    void Send(const engine::Ref<WebRequest>& request) override
    {
        const auto& transfer = _transfers.emplace_back(std::make_unique<Transfer>(request));
        curl_multi_add_handle(_multi, transfer->Easy);
    }

    void Update() override
    {
        for (size_t i = _transfers.size(); i-- > 0;) {
            if (_transfers[i]->IsAbandoned())
                Remove(*_transfers[i]);
        }
        if (_transfers.empty())
            return;
        int running = 0;
        int ready = 0;
        int rounds = 0;
        do { // as long as there is something to read or write at once
            curl_multi_perform(_multi, &running);
            curl_multi_poll(_multi, nullptr, 0, 0, &ready);
        } while (running && ready && ++rounds < 100);

        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(_multi, &left)) {
            Transfer* transfer = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            transfer->Finish(message->data.result);
            Remove(*transfer);
        }
    }

private:
    void Remove(const Transfer& transfer)
    {
        curl_multi_remove_handle(_multi, transfer.Easy);
        std::erase_if(_transfers, [&](const auto& entry) { return entry.get() == &transfer; });
    }

    CURLM* _multi = nullptr;
    std::vector<std::unique_ptr<Transfer>> _transfers;
};

}

std::unique_ptr<IHttpTransport> MakeHttpTransport() { return std::make_unique<HttpTransport>(); }

}
