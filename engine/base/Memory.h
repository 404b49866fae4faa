#pragma once

#include <cstdint>

namespace engine {

// How much memory this program has, in bytes.
struct Memory {
    int64_t Resident = 0; // all of the process that lies in the machine's memory
    int64_t Mapped = 0; // its whole address space
    int64_t HeapSize = 0; // what the allocator has taken from the system
    int64_t HeapUsed = 0; // the part of it that is handed out

    static Memory Now();
    // Gives the free parts of the heap back to the system. Returns by how much the process has shrunk.
    static int64_t Trim();
};

}
