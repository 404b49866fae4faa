#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"

#include <memory>

namespace core {

// A service that starts after it was built, in its phase, and may take many frames to do so.
class IInitializable {
public:
    virtual ~IInitializable() = default;

    virtual int PriorityNum() const = 0; // its phase, from -1 up
    virtual bool IsInitialized() const = 0;
    virtual void Initialize() = 0;
    virtual void DeInitialize() = 0;
};

struct InitializedMessage : MessageBase {
    Service<IInitializable> InitializedObject;
};

// All registered services are ready.
struct AllInitializedMessage : MessageBase { };

// Stops every service; the next InitializeAll starts them again.
struct DeInitializeApplicationMessage : MessageBase { };

// Starts the services phase by phase: the next phase begins when all services of this one are ready, a frame
// later at the earliest. One registered afterwards starts another run, which passes over those that are
// ready.
class IInitializer : public IService {
public:
    virtual bool AllInitialized() const = 0;
    virtual void InitializeAll() = 0;
    virtual void RegisterInitializable(IInitializable& initializable) = 0;
};

std::unique_ptr<IInitializer> MakeApplicationInitializer(Service<IMessageBus>);

}
