#include "core/Services.h"

#include <algorithm>

namespace core {
namespace {

Service<ServiceManager> instance;

}

ServiceManager::~ServiceManager()
{
    while (!_built.empty())
        _built.pop_back();
    if (instance.Get() == this)
        instance = {};
}

void ServiceManager::LoadServices()
{
    for (size_t i = 0; i < _entries.size(); ++i)
        _entries[i].Request(*this);
}

bool ServiceManager::HasService(std::string_view key) const
{
    return std::ranges::find(_entries, key, &Entry::Key) != _entries.end();
}

void ServiceManager::Register(
    const std::type_info& type, std::string_view key, std::function<void*(ServiceManager&)> request)
{
    if (const Entry* found = Find(type, key))
        const_cast<Entry*>(found)->Request = std::move(request);
    else
        _entries.push_back({&type, std::string(key), std::move(request)});
}

const ServiceManager::Entry* ServiceManager::Find(const std::type_info& type, std::string_view key) const
{
    const Entry* first = nullptr;
    for (const Entry& entry : _entries) {
        if (*entry.Type != type)
            continue;
        if (entry.Key == key)
            return &entry;
        if (!first)
            first = &entry;
    }
    return key.empty() ? first : nullptr;
}

void* ServiceManager::Request(const std::type_info& type, std::string_view key)
{
    const Entry* entry = Find(type, key);
    return entry ? entry->Request(*this) : nullptr;
}

void ServiceManager::BeginBuilding(const std::type_info& type)
{
    if (std::ranges::find(_building, &type) != _building.end()) {
        std::string circle;
        for (const std::type_info* needing : _building)
            circle += engine::TypeName(*needing) + " -> ";
        throw engine::Error("services need each other in a circle: " + circle + engine::TypeName(type));
    }
    _building.push_back(&type);
}

void ServiceManager::Keep(std::unique_ptr<IService> built)
{
    IService& object = *_built.emplace_back(std::move(built));
    Activated(object);
}

Service<ServiceManager> ServiceLocator::Instance() { return instance; }

void ServiceLocator::SetInstance(ServiceManager& services)
{
    if (instance)
        throw engine::Error("Only one service Locator may be set!");
    instance = services;
}

}
