#pragma once

#include "core/Services.h"
#include "engine/base/Ref.h"
#include "model/feedback/Entry.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace net {
class IChanges;
}

namespace feedback {

// The club's diary. Changes write its entries into the record; each subject says here how its own are worded.
class ISystemlog : public core::IService {
public:
    using EntryDataProvider = std::function<std::string(const Entry&)>; // Returns the line that is shown.

    // The type needs the text "systemlog_filter_TYPE". A second provider for it throws.
    virtual void RegisterEntryDataProvider(const std::string& type, EntryDataProvider provider) = 0;

    virtual std::vector<engine::Ref<Entry>> Entries() const = 0; // the oldest first
    virtual std::vector<std::string> Types() const = 0; // in the order of their registration
    virtual std::string GetMessage(const Entry& entry) const = 0; // It is empty for an unknown type.
};

std::unique_ptr<ISystemlog> MakeSystemlog(core::Service<net::IChanges>);

}
