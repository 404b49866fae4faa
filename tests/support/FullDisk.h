#pragma once

#include <csignal>
#include <sys/resource.h>

namespace test {

// While it lasts, files cannot grow, as on a full disk.
struct FullDisk {
    FullDisk()
    {
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit full{1, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk()
    {
        setrlimit(RLIMIT_FSIZE, &before);
        std::signal(SIGXFSZ, handler);
    }
    rlimit before{};
    void (*handler)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

}
