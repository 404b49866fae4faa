#include "engine/base/Files.h"
#include "support/TemporaryFolder.h"

#include <cstdlib>

namespace test {
namespace {

// Tests keep their things apart from the player's. They read English words, whatever the desktop speaks.
struct DataFolder {
    DataFolder()
    {
        engine::SetDataFolder(Folder.Path());
        setenv("LC_ALL", "C.UTF-8", 1);
    }
    TemporaryFolder Folder;
} dataFolder;

}
}
