#pragma once

#include "engine/base/Json.h"

#include <map>
#include <string>

namespace net {

// One text.
struct GetLocalizationResponse {
    std::string hash; // the key that was asked for
    std::string value;

    static const engine::Table kTable;
};

// Texts by their keys. "empty_count" may stand among them and is none.
struct AnnoyingIosHashtable {
    std::map<std::string, std::string> Texts;
    bool operator==(const AnnoyingIosHashtable&) const = default;
};

// A part of all texts.
struct GetLocalizationTableResponse {
    AnnoyingIosHashtable Loca;

    static const engine::Table kTable;
};

}

template <>
struct engine::Form<net::AnnoyingIosHashtable> {
    // Some servers write an empty table as a list.
    static bool Read(const JsonValue& json, net::AnnoyingIosHashtable& table);
    static void Write(JsonWriter& json, const net::AnnoyingIosHashtable& table) { json.Value(table.Texts); }
};
