#pragma once

#include "engine/base/Errors.h"
#include "engine/base/Event.h"

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <typeinfo>
#include <vector>

namespace core {

// The base of every service interface.
class IService {
public:
    virtual ~IService() = default;
    IService(const IService&) = delete;
    IService& operator=(const IService&) = delete;

protected:
    IService() = default;
};

// A reference to a service, which lives for the whole run. It is empty when nobody registered the service;
// using it then throws NullReference.
template <class T>
class Service {
public:
    Service() = default;
    Service(std::nullptr_t) { }

    template <class U>
    requires std::is_convertible_v<U*, T*> Service(U& service)
        : _service(&service)
    {
    }
    template <class U>
    requires std::is_convertible_v<U*, T*> Service(const Service<U>& other)
        : _service(other.Get())
    {
    }

    T* Get() const { return _service; }
    T* operator->() const { return &**this; }
    T& operator*() const
    {
        if (!_service)
            engine::ThrowNull(typeid(T).name());
        return *_service;
    }
    explicit operator bool() const { return _service != nullptr; }
    bool operator==(const Service&) const = default;

private:
    T* _service = nullptr;
};

// Builds and keeps the services. A factory is a function from the services it needs to the new one:
//     std::unique_ptr<IPlayerManager> MakePlayerManager(core::Service<core::IMessageBus>);
// What it needs is built before it, from left to right. Everything built lives as long as the container and
// goes in the reverse order. Registering a service again replaces the factory and keeps the place in the
// order.
class ServiceManager {
public:
    ServiceManager() = default;
    ~ServiceManager();
    ServiceManager(const ServiceManager&) = delete;
    ServiceManager& operator=(const ServiceManager&) = delete;

    // This event tells of each object that a factory has made, before anybody else gets it.
    engine::Event<IService&> Activated;

    // The service is built once: at the first request, or by LoadServices.
    template <class T, class... Needs>
    void RegisterSingleton(std::unique_ptr<T> (*factory)(Service<Needs>...), std::string_view key = {})
    {
        Register(
            typeid(T), key, [factory, object = static_cast<T*>(nullptr)](ServiceManager& services) mutable {
                if (!object)
                    services.Build(factory, object);
                return object;
            });
    }

    // Each request builds a new one.
    template <class T, class... Needs>
    void RegisterPerRequest(std::unique_ptr<T> (*factory)(Service<Needs>...), std::string_view key = {})
    {
        Register(typeid(T), key,
            [factory](ServiceManager& services) { return services.BuildInstance(factory).Get(); });
    }

    // Registers an object that exists already and outlives the container. Activated does not tell of it.
    template <class T>
    void RegisterInstance(T& object, std::string_view key = {})
    {
        Register(typeid(T), key, [&object](ServiceManager&) { return &object; });
    }

    // A request for T gets whatever a request for Target gets at that moment.
    template <class T, class Target>
    void RegisterAlias(std::string_view key = {})
    {
        Register(typeid(T), key, [](ServiceManager& services) -> T* {
            const Service<Target> target = services.GetService<Target>();
            T* const object = dynamic_cast<T*>(target.Get());
            if (target && !object)
                throw engine::InvalidCast("a service does not have the type of its alias");
            return object;
        });
    }

    // Runs every factory once, in the order of registration.
    void LoadServices();

    // Returns the service. Without a key it is the one that was registered without, or else the first of this
    // type.
    template <class T>
    Service<T> GetService(std::string_view key = {})
    {
        T* const object = static_cast<T*>(Request(typeid(T), key));
        return object ? Service<T>(*object) : Service<T>();
    }
    template <class T>
    bool HasService(std::string_view key = {}) const
    {
        return Find(typeid(T), key) != nullptr;
    }
    // Whether a service of any type has this key.
    bool HasService(std::string_view key) const;

    // Returns a new object that is not registered. The container keeps it alive.
    template <class T, class... Needs>
    Service<T> BuildInstance(std::unique_ptr<T> (*factory)(Service<Needs>...))
    {
        T* object = nullptr;
        Build(factory, object);
        return *object;
    }

private:
    struct Entry {
        const std::type_info* Type;
        std::string Key;
        std::function<void*(ServiceManager&)> Request; // a pointer to exactly that type
    };

    template <class T, class... Needs>
    void Build(std::unique_ptr<T> (*factory)(Service<Needs>...), T*& object)
    {
        BeginBuilding(typeid(T));
        std::unique_ptr<T> built;
        try {
            std::tuple<Service<Needs>...> needs{GetService<Needs>()...}; // braces: from left to right
            built = std::apply(factory, needs);
        } catch (...) {
            _building.pop_back();
            throw;
        }
        _building.pop_back();
        object = built.get();
        try {
            Keep(std::move(built));
        } catch (...) {
            object = nullptr; // It is half set up, so the next request builds another.
            throw;
        }
    }

    void Register(
        const std::type_info& type, std::string_view key, std::function<void*(ServiceManager&)> request);
    const Entry* Find(const std::type_info& type, std::string_view key) const;
    void* Request(const std::type_info& type, std::string_view key);
    void BeginBuilding(const std::type_info& type); // throws when that is being built already
    void Keep(std::unique_ptr<IService> built);

    std::deque<Entry> _entries; // in the order of registration
    std::vector<const std::type_info*> _building;
    std::vector<std::unique_ptr<IService>> _built;
};

// Gives the container of the running game to code that the container does not build, such as scene components
// and static helpers.
class ServiceLocator {
public:
    static Service<ServiceManager> Instance(); // empty before the start
    static void SetInstance(ServiceManager& services); // it stays until it is destroyed; a second is refused
};

// A reference to a service for such code. It looks the service up at its first use, which may come long after
// its creation.
template <class T>
class EnsuredService {
public:
    core::Service<T> Service() const
    {
        if (!_service && ServiceLocator::Instance())
            _service = ServiceLocator::Instance()->template GetService<T>();
        return _service;
    }
    bool Ensured() const { return static_cast<bool>(Service()); }
    T* operator->() const { return Service().operator->(); }

private:
    mutable core::Service<T> _service;
};

}
