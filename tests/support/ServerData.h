#pragma once

#include "engine/base/Files.h"
#include "support/TemporaryFolder.h"

namespace test {

// A copy of data/ that a test may change. While it lives, the server of each LocalGame serves it.
class ServerData {
public:
    static inline std::filesystem::path Current; // It is empty while there is none.

    ServerData()
    {
        Current = _folder.Path();
        copy(engine::content::Folder().parent_path() / "data", Current,
            std::filesystem::copy_options::recursive);
    }
    ~ServerData() { Current.clear(); }

    void Write(const std::string& file, std::string_view bytes) const
    {
        engine::WriteFile(_folder / file, bytes);
    }

private:
    TemporaryFolder _folder;
};

}
