#include "model/core/EpochTime.h"

#include "engine/base/Errors.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"

#include <algorithm>

namespace core {
namespace {

thread_local DateTime now;

DateTime Now()
{
    if (!now)
        EpochTime::UpdateNow();
    return now;
}

}

EpochTime EpochTime::NOW() { return EpochTime(Clocks::ToUnixTime(Now())); }

void EpochTime::UpdateNow() { now = FromDelta(0)._time; }

EpochTime EpochTime::FromDelta(int64_t deltaSeconds)
{
    return EpochTime(Clocks::GetTime() / 1000 + deltaSeconds);
}

DateTime EpochTime::DateTime() const
{
    if (!_time)
        engine::ThrowNull(typeid(EpochTime).name());
    return _time;
}

int64_t EpochTime::GetRemainingSeconds() const
{
    return std::max<int64_t>(0, (DateTime().UnixMilliseconds - Now().UnixMilliseconds) / 1000);
}

bool EpochTime::isPast() const
{
    _isPast = _isPast || DateTime() < Now();
    return _isPast;
}

void EpochTime::Add(std::chrono::milliseconds span)
{
    _time = {DateTime().UnixMilliseconds + span.count()};
    _isPast = false;
}

void EpochTime::Add(double seconds)
{
    Add(std::chrono::milliseconds(engine::ToInt64(engine::RoundHalfToEven(seconds * 1000))));
}

void EpochTime::Subtract(std::chrono::milliseconds span)
{
    _time = {DateTime().UnixMilliseconds - span.count()};
}

double operator-(const EpochTime& a, const EpochTime& b)
{
    return static_cast<double>(a.DateTime().UnixMilliseconds - b.DateTime().UnixMilliseconds) / 1000;
}

}

namespace engine {

bool Form<core::EpochTime>::Read(const JsonValue& json, core::EpochTime& time)
{
    const std::optional<int64_t> seconds = core::ReadUnixTime(json);
    const int64_t ahead = core::Clocks::ClientServerTimeDiff.count() / 1000;
    time = seconds ? core::EpochTime(*seconds + ahead) : core::EpochTime();
    return true;
}

void Form<core::EpochTime>::Write(JsonWriter& json, const core::EpochTime& time)
{
    if (time)
        json.Integer(time.ToLong());
    else
        json.Null();
}

}
