/*
 * Adds request headers to a map that the caller owns. The authorization and cookie functions both
 * end in AddHeaderField, whose checks therefore hold for them too.
 */
#include "net/rpc/WWWHeaders.h"

#include "engine/base/Bytes.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"

namespace net {

std::string WWWHeaders::CreateAuthorization(const std::string& userName, const std::string& password)
{
    std::string ascii;
    // Each letter beyond ASCII becomes a single "?", however many bytes it had. The name a with
    // the password b gives "Basic YTpi".
    for (const char32_t letter : engine::ToCodePoints(userName + ":" + password))
        ascii += letter < 128 ? static_cast<char>(letter) : '?';
    return "Basic " + engine::ToBase64(ascii);
}

WWWHeaders::Headers& WWWHeaders::AddAuthorizationHeader(
    Headers& headers, const std::string& userName, const std::string& password)
{
    return AddHeaderField(headers, "Authorization", CreateAuthorization(userName, password));
}

WWWHeaders::Headers& WWWHeaders::AddCookieHeader(Headers& headers, const std::string& cookie)
{
    return AddHeaderField(headers, "Cookie", cookie);
}

WWWHeaders::Headers& WWWHeaders::AddHeaderField(
    Headers& headers, const std::string& fieldName, const std::string& value)
{
    // A line break would end the field and begin another header. Both checks come before the
    // write, so a throw leaves the headers unchanged.
    if ((fieldName + value).find_first_of("\r\n") != std::string::npos)
        throw engine::ArgumentError("a header has no line break");
    if (headers.Contains(fieldName))
        throw engine::ArgumentError("the header " + fieldName + " is there already");
    headers[fieldName] = value;
    return headers;
}

}
