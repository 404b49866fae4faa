#include "engine/input/Device.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Device, OpensNothingButPagesAndMails)
{
    for (const char* address :
        {"", "file:///etc/passwd", "/usr/bin/true", "javascript:alert(1)", "-help", "https://a b", "HTTPS"})
        EXPECT_FALSE(OpenAddress(address)) << address;
}

}
}
