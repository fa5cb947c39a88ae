#pragma once
#include <deque>
#include <exception>
#include <functional>
#include <mutex>
#include <string>

#include "engine/core/json.h"

namespace Halvane {

/// Reports exceptions that the game has handled, with the breadcrumbs that led there. A report is a
/// file in the folder crash_reports of the data folder; the newest are kept. What is only written
/// to the log is not reported. Any thread.
class CrashClient {
public:
    struct Configuration {
        std::string apiKey;  // of the project that is reported to; without one nothing is
        std::size_t maxBreadcrumbs = 25;
        /// Called with each report's metadata, a table for each section, before it is stored.
        std::function<void(Json& metadata)> onSend;
    };
    explicit CrashClient(Configuration configuration) : configuration(std::move(configuration)) {}

    void LeaveBreadcrumb(const std::string& message);
    void Notify(const std::exception& exception);

private:
    static constexpr std::size_t keptReports = 20;

    const Configuration configuration;
    std::mutex guard;
    std::deque<Json> breadcrumbs;
};

}  // namespace Halvane
