#include "app/ServiceConfig.h"

#include "engine/base/Errors.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace app {
namespace {

TEST(ServiceConfig, WhatTheFileSaysGoesBeforeTheDefaults)
{
    ServiceConfig config(R"(<config>
        <maxRetries> 5 </maxRetries>
        <relay><appid>club</appid></relay>
        <debug><showlogin>True</showlogin></debug>
    </config>)");
    EXPECT_EQ(config.Config().MaxRetries, 5);
    EXPECT_EQ(config.Config().Timeout, 20);
    EXPECT_EQ(config.Config().Relay.AppId, "club");
    EXPECT_TRUE(config.Config().Debug->ShowLogin);
    EXPECT_FALSE(config.Config().Debug->Extended);
    EXPECT_FALSE(config.HasValue("remote/endpoint"));
    config.SetEndpoint("http://127.0.0.1:1/");
    EXPECT_EQ(config.GetValue("remote/endpoint"), "http://127.0.0.1:1/");
    EXPECT_FALSE(ServiceConfig("<config/>").Config().Debug);
}

TEST(ServiceConfig, CredentialsAreNeverShipped)
{
    const char* const text = "<config><remote><credentials>coach:a</credentials></remote></config>";
    EXPECT_FALSE(ServiceConfig(text).Config().Remote.Credentials);
    setenv("TOUCHLINE_CREDENTIALS", "coach:b", 1);
    EXPECT_EQ(ServiceConfig(text).Config().Remote.Credentials, "coach:b");
    unsetenv("TOUCHLINE_CREDENTIALS");
}

TEST(ServiceConfig, ABrokenOneIsRefused)
{
    for (const char* text : {"", "<config>", "<settings/>", "<config><timeout>soon</timeout></config>",
             "<config><debug><extended>maybe</extended></debug></config>"}) {
        SCOPED_TRACE(text);
        EXPECT_THROW(ServiceConfig{text}, engine::Error);
    }
}

}
}
