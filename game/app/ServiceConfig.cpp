#include "app/ServiceConfig.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

#include <fmt/format.h>

#include <cstdlib>

namespace app {

ServiceConfig::ServiceConfig(std::string_view text)
    : _root(resources::MakeXmlGraphSerializerFactory()->CreateSerializer("config", text))
{
    if (!_root)
        throw engine::Error("the configuration has no element \"config\"");
    while (const resources::IGraphSerializer shipped = _root.GetChildNode("remote/credentials")) {
        engine::Log(engine::LogKind::Warning, "the credentials in the configuration file are not used");
        shipped.GetParent().RemoveChildNode(shipped);
    }
    // Behind what the file says: the first value counts.
    _root.CreateChildNode("maxRetries").SetText("3");
    _root.CreateChildNode("timeout").SetText("20");
    _root.CreateChildNode("maxTimeout").SetText("30");
    if (const char* credentials = std::getenv("TOUCHLINE_CREDENTIALS"))
        _root.GetOrCreateChildNode("remote").CreateChildNode("credentials").SetText(credentials);
    Read();
}

std::optional<std::string> ServiceConfig::GetValue(std::string_view path) const
{
    const resources::IGraphSerializer found = _root.GetChildNode(std::string(path));
    if (found)
        return found.Text();
    // Without a content network, pictures and other downloads come from the server.
    std::optional<std::string> server = path == "cdn/baseurl" ? GetValue("remote/endpoint") : std::nullopt;
    if (server && server->ends_with('/'))
        server->pop_back();
    return server;
}

void ServiceConfig::SetEndpoint(const std::string& address, bool isOwn)
{
    while (const resources::IGraphSerializer named = _root.GetChildNode("remote/endpoint"))
        named.GetParent().RemoveChildNode(named);
    if (isOwn)
        _root.GetOrCreateChildNode("relay").CreateChildNode("region").SetText("local");
    _root.GetOrCreateChildNode("remote").CreateChildNode("endpoint").SetText(address);
    Read();
}

int ServiceConfig::GetInteger(std::string_view path) const
{
    const std::string text = GetValue(path).value_or("");
    int value = 0;
    if (!engine::ReadText(*engine::ValueTypeOf<int>(), engine::Trim(text), &value))
        throw engine::Error(fmt::format("the configuration's {} is no number: \"{}\"", path, text));
    return value;
}

bool ServiceConfig::GetSwitch(std::string_view path) const
{
    const std::string text = GetValue(path).value_or("false");
    const std::string_view value = engine::Trim(text);
    const bool isOn = engine::EqualsIgnoringCase(value, "true");
    if (!isOn && !engine::EqualsIgnoringCase(value, "false"))
        throw engine::Error(
            fmt::format("the configuration's {} is neither true nor false: \"{}\"", path, text));
    return isOn;
}

void ServiceConfig::Read()
{
    _config = {GetInteger("maxRetries"), GetInteger("timeout"), GetInteger("maxTimeout"),
        {GetValue("remote/endpoint"), GetValue("remote/credentials")}, {GetValue("cdn/baseurl")},
        {GetValue("relay/appid")}};
    if (HasValue("debug"))
        _config.Debug = {GetSwitch("debug/debugsession"), GetValue("debug/sessionid").value_or(""),
            GetSwitch("debug/extended"), GetSwitch("debug/showlogin"), GetSwitch("debug/livesupport")};
}

}
