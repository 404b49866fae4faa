#include "core/Collections.h"

namespace core {

std::mt19937& CosmeticRandom()
{
    thread_local std::mt19937 random{std::random_device()()};
    return random;
}

}
