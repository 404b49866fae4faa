#pragma once

#include "net/LoopbackListener.h"

#include <mutex>
#include <string>
#include <vector>

namespace test {

// Stands in for a publisher's host: his service promotes one game, and his web app installs it by itself.
class Publisher {
public:
    static constexpr const char* kPackage = "org.example.Puzzle";
    static constexpr const char* kStorePage = "https://store.example/puzzle?from=touchline";

    Publisher();

    std::string Configuration() const; // of a game with the id 12 that belongs to him
    std::vector<std::string> Requests(); // the address of each GET and the form of each POST so far
    void AnswerRegistrations(const std::string& reply);

private:
    net::HttpListenerResponse Answer(const net::HttpListenerRequest& request);

    std::mutex _mutex;
    std::vector<std::string> _requests;
    std::string _reply = R"({"status":"OK"})";
    net::LoopbackListener _listener;
};

}
