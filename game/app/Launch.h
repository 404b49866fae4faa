#pragma once

#include "net/HttpTransport.h"

#include <functional>
#include <memory>
#include <string>

namespace engine {
class IDesktop;
}

namespace app {

// What the program was started with.
struct Launch {
    bool IsDevelopment = false;
    int FramesPerSecond = 30; // once the game has started; 0: they follow each other without pause
    std::function<std::string()> StartServer{}; // when the configuration names none; gives its address
    std::unique_ptr<net::IHttpTransport> (*MakeTransport)() = net::MakeHttpTransport;
    std::shared_ptr<engine::IDesktop> Desktop{}; // It is null in a run that must leave the desktop alone.
    std::string Configuration{}; // the text of one that takes the place of content/config.xml

    static Launch Current; // The program sets it before it loads the start scene.
};

inline Launch Launch::Current;

}
