/*
 * Keeps recent breadcrumbs in memory and writes each handled exception, together with them, to a
 * JSON file of its own. Breadcrumbs and the writing of files share one lock, so reports from
 * several threads are stored one after another. Old files are removed after each write.
 */
#include "game/platform/sdk/crash_client.h"

#include <algorithm>

#include "engine/data/data_folder.h"
#include "game/core/stored_records.h"

namespace Halvane {
namespace {

// Newest means last in path order, which works because file names begin with the time. With 22
// files and a count of 20, indexes 0 and 1 are removed. Adding count to i, instead of subtracting
// it from the size, avoids an unsigned underflow when there are fewer files.
void keepNewest(const std::filesystem::path& folder, std::size_t count) {
    std::vector<std::filesystem::path> files;
    std::error_code ignored;
    for (const auto& file : std::filesystem::directory_iterator(folder, ignored))
        files.push_back(file);
    std::sort(files.begin(), files.end());
    for (std::size_t i = 0; i + count < files.size(); ++i)
        std::filesystem::remove(files[i], ignored);
}

}  // namespace

void CrashClient::LeaveBreadcrumb(const std::string& message) {
    const std::lock_guard lock(guard);
    breadcrumbs.push_back(Json::Table{{"time", stored_records::timeStamp()}, {"message", message}});
    if (breadcrumbs.size() > configuration.maxBreadcrumbs) breadcrumbs.pop_front();
}

void CrashClient::Notify(const std::exception& exception) {
    if (configuration.apiKey.empty()) return;
    Json report, metadata;
    const std::string time = stored_records::timeStamp();
    report.set("time", time);
    report.set("exception", exception.what());
    // Runs before the lock is taken, so the handler may itself leave a breadcrumb without a
    // deadlock.
    if (configuration.onSend) configuration.onSend(metadata);
    report.set("metadata", metadata);

    const std::lock_guard lock(guard);
    report.set("breadcrumbs", Json::List(breadcrumbs.begin(), breadcrumbs.end()));
    std::string name = time + ".json";
    std::replace(name.begin(), name.end(), ':', '-');  // some file systems know no colon
    const auto folder = data::folder() / "crash_reports";
    data::write(folder / name, report.dump(4));
    keepNewest(folder, keptReports);
}

}  // namespace Halvane
