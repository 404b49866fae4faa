#pragma once

#include "net/LoopbackListener.h"

#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <string>
#include <vector>

namespace publisher {

// Shows a web app in the user's browser, in a frame of the game's own page (content/publisher/frame.html),
// and carries messages both ways. It listens on a loopback port for as long as it lives, and only to whoever
// has the token that the page's address carries. Its functions belong to the game's thread.
class WebView {
public:
    explicit WebView(const std::string& appAddress);
    ~WebView();

    bool OpenInBrowser() const; // Returns false when that fails.
    // The app gets the message {"function": ..., "argument": ...}, because a frame of another origin cannot
    // be given a script.
    void CallScript(const std::string& function, const std::string& argument);
    std::vector<std::string> TakeMessages();
    // The page always has a request waiting here. Returns whether there was none for 30 seconds.
    bool IsAbandoned();

private:
    net::HttpListenerResponse Answer(const net::HttpListenerRequest& request);
    net::HttpListenerResponse AwaitCalls();

    const std::string _page, _start; // the answers to "/" and "/start"
    const std::string _token;
    double _lastSeen; // by the game's clock

    std::mutex _mutex; // for what follows, which the listener's threads use too
    std::condition_variable _changed;
    std::vector<std::string> _calls, _messages;
    uint64_t _newestRequest = 0; // An older one belongs to a page that was reloaded.
    bool _wasAsked = false, _isEnding = false;

    net::LoopbackListener _listener; // It stands last, so that its threads have ended before the rest goes.
};

}
