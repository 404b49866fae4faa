#include "net/WebMessage.h"

namespace net {

std::string WebMessage::LoggedData() const
{
    if (Logged == net::Logged::WithParameters)
        return postData;
    engine::JsonWriter json;
    json.BeginObject();
    json.Key("source").Text(currentPostData.source).Key("method").Text(currentPostData.method);
    json.Key("id").Integer(currentPostData.id);
    return json.EndObject().Take();
}

}
