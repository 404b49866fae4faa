#include "net/TemplateManager.h"

#include "support/Network.h"
#include "support/Services.h"

#include <gtest/gtest.h>

namespace net {
namespace {

std::vector<std::string> heard;

// Wants the numbers that one method gives.
class Module : public core::IService, public ITemplateRequester {
public:
    explicit Module(std::string method)
        : _method(std::move(method))
    {
    }
    std::unique_ptr<ITemplateRequest> GetRequest() override
    {
        return std::make_unique<TemplateRequest<std::vector<int>>>(
            [this](const std::vector<int>& set, LoadedFrom from) {
                heard.push_back(_method + " " + engine::ToJson(set)
                    + (from == LoadedFrom::Cache ? " from the cache" : ""));
            },
            "club", _method);
    }

private:
    std::string _method;
};

// Holds one set, that of getBoots.
class Cache : public ITemplateCache {
public:
    bool Load(const std::string& method, const engine::ValueType& type, void* set) override
    {
        if (method == "getBoots")
            engine::ReadJson("[9]", type, set);
        return method == "getBoots";
    }
    void Store(const std::string& method, const engine::ValueType&, const void*) override
    {
        heard.push_back(method + " stored");
    }
};
std::unique_ptr<ITemplateCache> MakeCache() { return std::make_unique<Cache>(); }

struct TemplateManagerTest : testing::Test {
    TemplateManagerTest()
    {
        heard.clear();
        network.Services.RegisterSingleton(net::MakeService<TemplateService>);
        network.Services.RegisterSingleton(MakeTemplateManager);
    }

    core::IInitializable& Start()
    {
        const auto registering = RegisterTemplateProviders(network.Services);
        for (core::IService* built : std::initializer_list<core::IService*>{&balls, &boots, &nets, &balls})
            network.Services.Activated(*built);
        const auto manager = network.Services.GetService<ITemplateManager>();
        test::Start(*manager);
        return dynamic_cast<core::IInitializable&>(*manager);
    }

    test::Network network;
    Module balls{"getBalls"};
    Module boots{"getBoots"};
    Module nets{"getNets"};
};

TEST_F(TemplateManagerTest, ModulesGetTheirSetsOneAFrame)
{
    const core::IInitializable& manager = Start();
    network.Frames(2);
    EXPECT_TRUE(network.Transport->Requests.empty());
    network.Frames(1);
    ASSERT_EQ(network.Transport->Requests.size(), 1U);
    EXPECT_EQ(engine::FromJson<WebMessagePostData>(network.Transport->Newest().bytes).params.at(0).Text,
        R"([{"service":"club","method":"getBalls","LoadedFromCache":false},)"
        R"({"service":"club","method":"getBoots","LoadedFromCache":false},)"
        R"({"service":"club","method":"getNets","LoadedFromCache":false}])");
    network.Transport->Reply(R"({"result":[[1],[2],[3]]})");
    std::vector<size_t> count;
    for (int frame = 0; !manager.IsInitialized() && frame < 20; ++frame) {
        network.Frames(1);
        count.push_back(heard.size());
    }
    EXPECT_EQ(heard, (std::vector<std::string>{"getBalls [1]", "getBoots [2]", "getNets [3]"}));
    EXPECT_EQ(count, (std::vector<size_t>{0, 2, 3, 3, 3}))
        << "with the reply, then one at each end of a frame";
}

TEST_F(TemplateManagerTest, OnlyWhatTheCacheLacksIsAskedFor)
{
    network.Services.RegisterSingleton(MakeCache);
    const core::IInitializable& manager = Start();
    network.Frames(3);
    network.Transport->Reply(R"({"result":[[1],[3]]})");
    network.Frames(10);
    EXPECT_EQ(heard,
        (std::vector<std::string>{"getBalls [1]", "getBalls stored", "getBoots [9] from the cache",
            "getNets [3]", "getNets stored"}));
    EXPECT_TRUE(manager.IsInitialized());
}

TEST_F(TemplateManagerTest, MissingSetsAreAnError)
{
    const core::IInitializable& manager = Start();
    network.Frames(3);
    network.Transport->Reply(R"({"result":[[1],[2]]})");
    network.Frames(10);
    EXPECT_FALSE(manager.IsInitialized());
    const std::vector<std::string> errors = network.Log.TakeErrors();
    ASSERT_EQ(errors.size(), 1U);
    EXPECT_NE(errors[0].find("2 of 3"), std::string::npos) << errors[0];
}

}
}
