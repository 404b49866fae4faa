#pragma once

#include "support/TemporaryFolder.h"

namespace test {

// While it lasts, it keeps what a power cut would leave of a folder: each file as it was when it was last
// brought to the disk.
class PowerCut {
public:
    explicit PowerCut(const std::filesystem::path& folder);
    ~PowerCut();
    PowerCut(const PowerCut&) = delete;
    PowerCut& operator=(const PowerCut&) = delete;

    void CopyTo(const std::filesystem::path& folder) const;
    void NoteSync(const std::filesystem::path& file) const;

private:
    std::filesystem::path Kept(const std::filesystem::path& file) const;

    const std::filesystem::path _folder;
    TemporaryFolder _disk;
};

}
