/*
 * Reads the memory figures of the process from Linux and the glibc allocator, and measures a trim
 * by comparing two such readings.
 */
#include "engine/base/Memory.h"

#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>

namespace engine {

Memory Memory::Now()
{
    int64_t mappedPages = 0, residentPages = 0;
    std::ifstream("/proc/self/statm") >> mappedPages >> residentPages;
    const int64_t page = sysconf(_SC_PAGESIZE);
    const struct mallinfo2 heap = mallinfo2(); // Large blocks are mapped one by one, and counted apart.
    return {residentPages * page, mappedPages * page, static_cast<int64_t>(heap.arena + heap.hblkhd),
        static_cast<int64_t>(heap.uordblks + heap.hblkhd)};
}

int64_t Memory::Trim()
{
    const int64_t before = Now().Resident;
    malloc_trim(0);
    // Other threads may allocate between the two readings, so growth counts as 0.
    return std::max<int64_t>(before - Now().Resident, 0);
}

}
