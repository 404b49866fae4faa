#pragma once

#include <csignal>

namespace server {

// Makes writing to somebody who has gone an error instead of the end of the program. It holds for the calling
// thread and for the threads that it starts.
inline void BlockBrokenPipes()
{
    sigset_t brokenPipe;
    sigemptyset(&brokenPipe);
    sigaddset(&brokenPipe, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &brokenPipe, nullptr);
}

}
