#pragma once

#include "comeback/news/BackendNotificationManager.h"
#include "feedback/popups/BaseNotification.h"

#include <utility>

namespace comeback {

struct BackendNotificationData : feedback::StandardNotificationData {
    bool Equals(const BaseNotificationData& other) const override
    {
        return StandardNotificationData::Equals(other)
            && Id == static_cast<const BackendNotificationData&>(other).Id;
    }

    core::MongoId Id; // of the server's notification
};

// Base of the popups that show a notification of the server. When the player closes one, the server hears
// that he has seen it. An override of ProcessData calls this one first.
template <class T>
class BackendNotification : public feedback::AbstractNotification<T> {
public:
    void Close() override
    {
        SetFetched();
        feedback::BaseNotification::Close();
    }

protected:
    void ProcessData(const T& data) override { _unreported = data.Id; }

    virtual void SetFetched()
    {
        if (const core::MongoId id = std::exchange(_unreported, {}))
            _notifications->SetNotificationFetched(id);
    }

private:
    core::MongoId _unreported;
    core::EnsuredService<IBackendNotificationManager> _notifications;
};

}
