/*
 * Finds the folder for the game's data, claims it for one running copy and replaces files whole.
 * write() puts the content into a file beside the target, flushes it, renames it over the target
 * and then flushes the folder, so a reader meets the old content or the new. The claim from
 * claimFolder() decides whether write() also clears away what dead processes left. Threads that
 * write share the record of failures and the last obstacle.
 */
#include "engine/data/data_folder.h"

#include <fcntl.h>
#include <pwd.h>
#include <signal.h>
#include <sys/file.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <charconv>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <set>

#include "engine/core/assets.h"
#include "engine/core/log.h"

namespace {

std::filesystem::path usersDataFolder() {
    const char* set = std::getenv("XDG_DATA_HOME");
    // A relative path is passed over, or the folder would depend on where the game was started.
    if (set && set[0] == '/') return set;
    const char* home = std::getenv("HOME");
    if (!home || !*home) {
        const passwd* user = ::getpwuid(::getuid());
        home = user ? user->pw_dir : ".";
    }
    return std::filesystem::path(home) / ".local" / "share";
}

std::atomic<data::Obstacle> lastObstacle = data::Obstacle::none;

data::Obstacle obstacleOf(int error) {
    switch (error) {
        case ENOSPC:
        case EDQUOT: return data::Obstacle::diskFull;
        case EACCES:
        case EPERM:
        case EROFS: return data::Obstacle::writeProtected;
        default: return data::Obstacle::other;
    }
}

std::filesystem::path& chosen() {
    static std::filesystem::path folder;
    return folder;
}

/// Everything reaches the disk before the name does; otherwise a power cut could leave the new
/// name on an empty file.
bool writeThrough(const char* file, std::string_view content) {
    const int target = ::open(file, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (target < 0) return false;
    bool written = true;
    while (written && !content.empty()) {
        // One call may take just a part: of 10000 bytes with 4096 taken, 5904 remain for the next
        // round.
        const ssize_t count = ::write(target, content.data(), content.size());
        if (count < 0 && errno == EINTR) continue;
        written = count > 0;
        if (written) content.remove_prefix(std::size_t(count));
    }
    // Both fsync() and close() stand before written, so that they run after a failed write too and
    // the descriptor is given back.
    written = ::fsync(target) == 0 && written;
    return ::close(target) == 0 && written;
}

std::atomic<bool> isOurs = false;  // no other copy of the game writes in the folder

/// Where a process writes before the content takes the file's place: no other one writes there.
std::string besideName(const std::string& file, pid_t process) {
    return text::join(file, '.', process, ".new");
}

// Signal 0 only probes. EPERM means that the process exists but belongs to another user, so it
// counts as running.
bool isRunning(pid_t process) { return ::kill(process, 0) == 0 || errno != ESRCH; }

/// A game that was killed while it wrote this file has left its half beside it.
void removeLeftovers(const std::filesystem::path& file) {
    const std::string name = file.filename().string();
    std::error_code error, stays;
    std::filesystem::directory_iterator one(file.parent_path(), error);
    for (; !error && one != std::filesystem::directory_iterator(); one.increment(error)) {
        const std::string other = one->path().filename().string();
        pid_t process = 0;
        if (other.starts_with(name + '.'))
            std::from_chars(other.data() + name.size() + 1, other.data() + other.size(), process);
        // For save.json, the name save.json.123.new yields 123. Building the name again turns away
        // save.json.123x.new, and for 0 or less kill() would ask about process groups.
        if (process > 0 && other == besideName(name, process) && !isRunning(process))
            std::filesystem::remove(one->path(), stays);
    }
}

void syncFolder(const std::filesystem::path& folder) {
    const int handle = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0) return;
    ::fsync(handle);
    ::close(handle);
}

}  // namespace

void data::setFolder(const std::filesystem::path& folder) {
    chosen() = std::filesystem::absolute(folder);
    std::error_code error;
    std::filesystem::create_directories(chosen(), error);
    if (error) logError("Can't make the data folder ", chosen().string(), ": ", error.message());
}

const std::filesystem::path& data::folder() {
    if (chosen().empty()) setFolder(usersDataFolder() / "veilgate");
    return chosen();
}

bool data::claimFolder() {
    static int held = -1;
    // The lock belongs to the open file, so a second claim would collide with our own first one if
    // that stayed open.
    if (held >= 0) ::close(held);
    held = ::open((folder() / "in_use").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    // Where nothing can be locked, as on some network drives, the game is played all the same.
    isOurs = held >= 0 && ::flock(held, LOCK_EX | LOCK_NB) == 0;
    // Only a lock held elsewhere gives false. After other failures the answer is true, but isOurs
    // stays false and write() leaves the leftovers alone.
    if (isOurs || held < 0 || errno != EWOULDBLOCK) return true;
    ::close(std::exchange(held, -1));
    return false;
}

bool data::isPlainName(std::string_view name) {
    // The length is given because the fourth forbidden character is a zero byte, which would
    // otherwise end the string.
    return !name.empty() && name != "." && name != ".." &&
           name.find_first_of(std::string_view("/\\:\0", 4)) == name.npos;
}

std::optional<std::string> data::read(const std::filesystem::path& file) {
    return assets::read(file);
}

data::Obstacle data::obstacle() { return lastObstacle; }

bool data::write(const std::filesystem::path& file, std::string_view content) {
    static std::mutex oneAtATime;  // slots are written by threads of their own
    static std::set<std::filesystem::path> failing, tidied;
    std::error_code noFolder, error;
    std::filesystem::create_directories(file.parent_path(), noFolder);
    // Follows links, so that the rename replaces the file behind a link and not the link. The new
    // file then also lies in the target's own folder, as rename() can't cross file systems.
    const std::filesystem::path linked = std::filesystem::weakly_canonical(file, error);
    const std::filesystem::path target = error ? file : linked;
    const std::filesystem::path beside = besideName(target.string(), ::getpid());
    if (writeThrough(beside.c_str(), content) && std::rename(beside.c_str(), target.c_str()) == 0) {
        syncFolder(target.parent_path());
        const std::lock_guard lock(oneAtATime);
        failing.erase(file);
        lastObstacle = Obstacle::none;
        if (isOurs && tidied.insert(target).second) removeLeftovers(target);
        return true;
    }
    // Read before other calls can change errno. If the folder couldn't be made, that is the cause
    // to report, not the failed open that follows from it.
    const int why = noFolder ? noFolder.value() : errno;
    const std::lock_guard lock(oneAtATime);
    lastObstacle = obstacleOf(why);
    // Repeated failures of one file log a single line, until a write of it succeeds and takes it
    // out of the set.
    if (failing.insert(file).second)
        logError("Can't write ", file.string(), ": ", std::strerror(why));
    std::filesystem::remove(beside, error);
    return false;
}
