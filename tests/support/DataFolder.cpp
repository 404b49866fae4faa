#include "engine/base/Files.h"
#include "support/TemporaryFolder.h"

namespace test {
namespace {

// Tests keep their things apart from the player's.
struct DataFolder {
    DataFolder() { engine::SetDataFolder(Folder.Path()); }
    TemporaryFolder Folder;
} dataFolder;

}
}
