#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace resources {

// What a manifest's section "assetBundles" says of one bundle.
struct AssetBundleCrcInfo {
    std::string Name; // of its file
    uint32_t Crc = 0; // the CRC-32 of the file; 0 means that there is none
    uint32_t Version = 0;

    bool Fits(std::string_view bytes) const;
};

// The downloaded bundles in the data folder, each in its newest version. They go by name and version and not
// by address, because the game's own server has another port at each start.
class BundleCache {
public:
    static std::optional<std::string> Read(const AssetBundleCrcInfo& bundle);
    static void Write(const AssetBundleCrcInfo& bundle, std::string_view bytes);
};

}
