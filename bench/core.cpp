// What the services cost: a message to ten subscribers beside ten bare calls, and the start of a hundred
// services.
#include "core/Activation.h"
#include "core/InitializableService.h"
#include "core/Updater.h"

#include <benchmark/benchmark.h>

#include <utility>

namespace {

// In Tick{&tokens, 1} the first value goes to the base and the second to Count.
struct Tick : core::MessageBase {
    int Count;
};

void TenBareCalls(benchmark::State& state)
{
    int sum = 0;
    // The handlers are held as std::function, so the bare calls also go through an indirect call
    // and are not simply inlined.
    std::vector<std::function<void(const Tick&)>> handlers;
    for (int i = 0; i < 10; ++i)
        handlers.emplace_back([&sum](const Tick& tick) { sum += tick.Count; });
    for (auto _ : state) {
        const Tick tick{&handlers, 1};
        for (const auto& handler : handlers)
            handler(tick);
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(TenBareCalls);

void MessageToTen(benchmark::State& state)
{
    int sum = 0;
    core::MessageBus bus;
    // The subscriptions are held for the whole loop. Declared after the bus, they are destroyed
    // before it.
    std::vector<engine::Subscription> tokens;
    for (int i = 0; i < 10; ++i)
        tokens.push_back(bus.Subscribe<Tick>([&sum](auto& tick) { sum += tick.Count; }));
    for (auto _ : state) {
        bus.Publish(Tick{&tokens, 1});
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(MessageToTen);

// Each needs the bus and the one before it.
template <int N>
class Link final : public core::IService, public core::InitializableService {
    // Sets the flag at once, so a link needs no further updates to count as initialized.
    void InitializeSelf() override { IsInitializedSelf = true; }
};
// The parameters state what a link depends on: Link<5> asks for Link<4>. Link<0> has none before
// it and names Link<100>, which is not registered, so the chain ends there instead of closing into
// a ring.
template <int N>
std::unique_ptr<Link<N>> MakeLink(
    core::Service<core::IMessageBus>, core::Service<Link<(N > 0 ? N - 1 : 100)>>)
{
    return std::make_unique<Link<N>>();
}

struct NoConfig final : core::IConfig {
    std::optional<std::string> GetValue(std::string_view) const override { return {}; }
};

void HundredServices(benchmark::State& state)
{
    // Each iteration builds everything anew and also destroys it, so the time includes the
    // teardown.
    for (auto _ : state) {
        const NoConfig config;
        core::ServiceManager services;
        const auto activation = core::ActivateRoles(services, config);
        services.RegisterSingleton(core::MakeApplicationInitializer);
        services.RegisterSingleton(core::MakeApplicationUpdater);
        services.RegisterSingleton(core::MakeMessageBus);
        // Expands to a hundred registrations from Link<99> down to Link<0>. Each link is thus
        // registered before the one it needs, and the order of registration cannot serve as the
        // order of creation.
        [&]<int... N>(std::integer_sequence<int, N...>)
        {
            (services.RegisterSingleton(MakeLink<99 - N>), ...);
        }
        (std::make_integer_sequence<int, 100>());
        services.LoadServices();
        services.GetService<core::IInitializer>()->InitializeAll();
        // Updates go on until all services report that they are initialized. A service that never
        // did so would keep this loop running for good.
        while (!services.GetService<core::IInitializer>()->AllInitialized())
            services.GetService<core::IUpdater>()->Update(0.02f);
    }
}
BENCHMARK(HundredServices)->Unit(benchmark::kMillisecond);

}

BENCHMARK_MAIN();
