#include "resources/downloads/BundleCache.h"

#include "engine/base/Bytes.h"
#include "engine/base/Files.h"

namespace resources {
namespace {

// The name comes from outside, so only its digest becomes a part of the path.
std::filesystem::path FileOf(const AssetBundleCrcInfo& bundle)
{
    return engine::DataFolder() / "Bundles" / engine::Sha256(bundle.Name) / std::to_string(bundle.Version);
}

}

bool AssetBundleCrcInfo::Fits(std::string_view bytes) const
{
    return Crc == 0 || engine::Crc32(bytes) == Crc;
}

std::optional<std::string> BundleCache::Read(const AssetBundleCrcInfo& bundle)
{
    return engine::ReadFile(FileOf(bundle));
}

void BundleCache::Write(const AssetBundleCrcInfo& bundle, std::string_view bytes)
{
    std::error_code ignored;
    std::filesystem::remove_all(FileOf(bundle).parent_path(), ignored);
    engine::WriteFile(FileOf(bundle), bytes);
}

}
