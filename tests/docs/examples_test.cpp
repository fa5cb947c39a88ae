// What the pages in docs/ show of a file must stand in that file, word for word.

#include <gtest/gtest.h>

#include <filesystem>
#include <sstream>

#include "engine/core/assets.h"

namespace {

struct Example {
    std::string page, file, text;
};

/// A line that is nothing but `a/path` in backquotes names the file of the next fenced block.
std::vector<Example> examplesOf(const std::filesystem::path& page) {
    std::vector<Example> examples;
    std::istringstream lines(assets::read(page).value_or(""));
    std::string file;
    bool inside = false;
    for (std::string line; std::getline(lines, line);) {
        if (line.starts_with("```")) {
            inside = !inside;
            if (inside && !file.empty()) examples.push_back({page.filename().string(), file, ""});
            if (!inside) file.clear();
        } else if (inside && !file.empty()) {
            examples.back().text += line + '\n';
        } else if (!inside && line.size() > 2 && line.front() == '`' && line.back() == '`') {
            file = line.substr(1, line.size() - 2);
        }
    }
    return examples;
}

TEST(Pages, ShowWhatIsReallyThere) {
    int count = 0;
    for (const auto& page : std::filesystem::directory_iterator("docs"))
        for (const Example& example : examplesOf(page.path())) {
            ++count;
            const auto content = assets::read(example.file);
            EXPECT_TRUE(content && content->find(example.text) != std::string::npos)
                << example.page << " shows of " << example.file << ":\n"
                << example.text;
        }
    EXPECT_GT(count, 5);
}

}  // namespace
