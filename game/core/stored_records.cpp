/*
 * Helpers for stored records: a UTC time stamp, the machine's name, and a copy of slot data that
 * could not be read. The copies go into the "slots" folder beside the game's other persistent
 * data.
 */
#include "game/core/stored_records.h"

#include <chrono>
#include <cstdio>
#include <ctime>

#include "engine/core/log.h"
#include "engine/data/data_folder.h"
#include "game/core/platform_save_game.h"

std::string stored_records::timeStamp() {
    using namespace std::chrono;
    const auto now = system_clock::now().time_since_epoch();
    const std::time_t seconds = duration_cast<std::chrono::seconds>(now).count();
    // Hundreds of nanoseconds within the second: 123456789 ns become 1234567. The seven padded
    // digits below keep leading zeros, so 50000 is printed as 0050000.
    const auto fraction = duration_cast<nanoseconds>(now).count() % 1'000'000'000 / 100;
    std::tm utc{};
    gmtime_r(&seconds, &utc);
    char day[32];
    std::strftime(day, sizeof day, "%Y-%m-%dT%H:%M:%S", &utc);
    char stamp[48];
    std::snprintf(stamp, sizeof stamp, "%s.%07dZ", day, int(fraction));
    return stamp;
}

std::string stored_records::deviceModel() {
    std::string name = data::read("/sys/devices/virtual/dmi/id/product_name").value_or("");
    while (!name.empty() && std::isspace(static_cast<unsigned char>(name.back()))) name.pop_back();
    return name.empty() ? "Computer" : name;
}

bool stored_records::keepUnreadable(std::string_view slot, std::span<const std::uint8_t> bytes) {
    const std::string_view content = data::asContent(bytes);
    const auto folder = PlatformSaveGame::PersistentDataPath() / "slots";
    for (int number = 1;; ++number) {
        const auto copy = folder / (std::string(slot) + ".unreadable" + std::to_string(number));
        const auto kept = data::read(copy);
        // A number taken by other content is passed over. The same content ends the search, so
        // reading one bad slot again and again leaves a single copy.
        if (kept && *kept != content) continue;  // of another time
        const bool isKept = kept || data::write(copy, content);
        logError("Can't read what slot ", slot, " holds; ",
                 isKept ? "a copy is kept in " : "no copy could be kept in ", copy.string());
        return isKept;
    }
}
