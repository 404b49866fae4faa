#pragma once

#include "server/GameData.h"
#include "server/LogFile.h"
#include "server/Store.h"
#include "server/Turns.h"
#include "server/relay/RelayDesk.h"

#include <string>
#include <string_view>

namespace server {

// Turns requests into replies, whatever brings them. One request at a time; its changes are stored before it
// is answered.
class Responder {
public:
    struct Reply {
        std::string Cookie; // for a game that had none
        std::string Body;
        std::string Failure; // why nothing could be stored: instead of an answer, so that the game asks again
    };

    // Keeps everything in `folder` and gives what is in `data`.
    Responder(const std::filesystem::path& folder, const std::filesystem::path& data, bool isDevelopment,
        Beginning beginning = Beginning::New, RelayOptions relay = {});

    Reply Answer(std::string cookie, std::string_view body, std::string_view address = kOwnAddress);
    // A request to /relay. One that waits for news takes up to two seconds, and lets others be answered.
    RelayDesk::Answer AnswerRelay(
        const std::string& cookie, std::string_view body, std::string_view address = kOwnAddress);
    void HoldNoMore(); // Requests that wait are answered now, because the server is about to stop.

private:
    std::string AnswerIn(Session& session, std::string_view body, std::string_view address);

    const GameData _data;
    LogFile _log, _reports;
    Store _store;
    const bool _isDevelopment;
    Turns _turns;
    bool _isStoreDamaged = false; // as the last request has found
    RelayDesk _desk;
};

}
