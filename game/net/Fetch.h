#pragma once

#include "engine/scene/Routine.h"
#include "net/HttpTransport.h"

#include <string>

namespace net {

engine::Ref<WebRequest> MakeDownload(const std::string& url);

// Sends the request and waits until it is done. The transport has no time limit, so a request that brings no
// byte for 30 seconds ends here with an error.
engine::Routine Fetch(core::Service<IHttpTransport> transport, engine::Ref<WebRequest> request);

}
