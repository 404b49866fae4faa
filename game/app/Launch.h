#pragma once

#include "net/HttpTransport.h"

#include <functional>
#include <memory>
#include <string>

namespace app {

// What the program was started with.
struct Launch {
    bool IsDevelopment = false;
    int FramesPerSecond = 30; // once the game has started; 0: they follow each other without pause
    std::function<std::string()> StartServer{}; // when the configuration names none; gives its address
    std::unique_ptr<net::IHttpTransport> (*MakeTransport)() = net::MakeHttpTransport;

    static Launch Current; // The program sets it before it loads the start scene.
};

inline Launch Launch::Current;

}
