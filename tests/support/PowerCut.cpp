/*
 * Puts its own fdatasync before the system's, so that a sync of a file in the watched folder also
 * stores a copy of it elsewhere. CopyTo then builds a folder from these copies. One mutex guards
 * the current watcher and the copies, as syncs may come from several threads.
 */
#include "support/PowerCut.h"

#include <mutex>
#include <string>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace test {
namespace {

std::mutex mutex;
const PowerCut* current = nullptr;

}

PowerCut::PowerCut(const std::filesystem::path& folder)
    : _folder(folder)
{
    const std::lock_guard lock(mutex);
    current = this;
}

PowerCut::~PowerCut()
{
    const std::lock_guard lock(mutex);
    current = nullptr;
}

void PowerCut::CopyTo(const std::filesystem::path& folder) const
{
    const std::lock_guard lock(mutex);
    for (const auto& file : std::filesystem::directory_iterator(_folder)) {
        // A file that was never synced has no copy and is left out.
        if (const std::filesystem::path kept = Kept(file.path()); std::filesystem::exists(kept))
            std::filesystem::copy_file(kept, folder / file.path().filename());
    }
}

void PowerCut::NoteSync(const std::filesystem::path& file) const
{
    if (file.parent_path() == _folder)
        std::filesystem::copy_file(file, Kept(file), std::filesystem::copy_options::overwrite_existing);
}

// A file keeps its number when it gets another name.
std::filesystem::path PowerCut::Kept(const std::filesystem::path& file) const
{
    struct stat status = {};
    ::stat(file.c_str(), &status);
    // A file that is synced under a temporary name and then renamed is therefore still found.
    return _disk / std::to_string(status.st_ino);
}

}

// The libraries call this one, because it stands in the program.
extern "C" int fdatasync(int file)
{
    // Held until the real sync returns, so CopyTo cannot run in between.
    const std::lock_guard lock(test::mutex);
    if (test::current)
        test::current->NoteSync(std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(file)));
    return static_cast<int>(syscall(SYS_fdatasync, file));
}
