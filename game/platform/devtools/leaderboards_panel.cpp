/*
 * Sends stat and leaderboard requests built from text fields in the scene and shows the answers as
 * a message or as rows. A button call reads its fields, starts the request inside attempt and
 * hands the task to a routine that waits for it and then shows the result. Rows and message
 * replace one another: both showMessage and renderEntries begin with clearResultRows. The cursor
 * buttons on the first and last row write into the cursor field, which the next getMoreEntries
 * reads, so paging goes through the scene and not through a member.
 */
#include "game/platform/devtools/leaderboards_panel.h"

#include "engine/core/living.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "game/platform/devtools/text_field.h"
#include "game/platform/devtools/typed_number.h"
#include "game/platform/sdk/sdk_api.h"
#include "game/platform/sdk/status_names.h"

COMPONENT(LeaderboardsPanel, Component,
          CALLS(onSubmitStat, onSubmitStatNow, onGetAggregatedStat, getTopEntries,
                getPlayerSurroundingEntries, getMoreEntriesBeforeSubmit, getMoreEntriesAfterSubmit,
                getCurrentPlayerEntry, getInfo, exit))

using namespace Halvane;

namespace {

// Null when the object is missing or has no TextField. The two helpers below build on that:
// written then gives an empty string and fill does nothing.
TextField* fieldNamed(const char* name) {
    const SceneObject* object = world().find(name);
    return object ? object->get<TextField>() : nullptr;
}
std::string written(const char* name) {
    const TextField* field = fieldNamed(name);
    return field ? field->text : "";
}
void fill(const char* name, const std::string& text) {
    if (TextField* field = fieldNamed(name)) field->SetText(text);
}

// Callers send no request when this is empty; the rejected text is found in the log, not on the
// panel.
std::optional<int> wantedCount() {
    const std::string text = written("GetEntriesCount");
    const auto count = numberIn<int>(text);
    if (!count) logInfo("Invalid leaderboard count value ", text);
    return count;
}

std::string pair(const Stats::StatItem& item) {
    return text::join('(', item.name, ", ", item.value, ')');
}

}  // namespace

// Puts sample values into the fields at the start, over whatever the scene had in them.
void LeaderboardsPanel::onStart() {
    fill("submitStatNameInputField", "SAMPLE_STAT");
    fill("submitStatValueInputField", "10");
    fill("GetEntriesName", "SAMPLE_LEADERBOARD");
    fill("GetEntriesCount", "10");
}

void LeaderboardsPanel::exit() { object().setOn(false); }

// --- Stats

Stats::StatItem LeaderboardsPanel::stat() const {
    // A value that can't be read as a number is submitted as 0, and a missing name field gives an
    // empty name.
    return {written("submitStatNameInputField"),
            numberIn<std::int64_t>(written("submitStatValueInputField")).value_or(0)};
}

void LeaderboardsPanel::onSubmitStat() {
    // No task is kept here, so the message says only that the call returned, not that the service
    // took the stat.
    attempt([&] {
        Stats::SubmitStat(stat());
        showMessage("Stat fired and forgotten!");
    });
}

void LeaderboardsPanel::onSubmitStatNow() {
    // The request is made while the argument is evaluated, inside attempt, so a NotImplemented
    // thrown by the call itself becomes a message instead of leaving the button's handler.
    attempt([&] { startRoutine(showSubmitted(Stats::SubmitStatNow(stat()))); });
}
void LeaderboardsPanel::onGetAggregatedStat() {
    attempt([&] { startRoutine(showAggregated(Stats::GetAggregatedStat(stat().name))); });
}

// The task is taken by value so that the coroutine owns it while it is suspended; a reference to
// the caller's temporary would dangle after the first wait. The other show routines rely on the
// same.
Routine LeaderboardsPanel::showSubmitted(SdkTask<Stats::SubmitStatResult> task) {
    co_await completed(task);
    const auto& result = task.GetResult();
    std::string shown = text::join("SubmitStatNow status: ", statusName(result.status), '(',
                                   int(result.status), ')');
    // Either stat may be absent whatever the status is, so each is tested before it is read.
    if (result.submittedStat) shown += "\nsubmittedStat = " + pair(*result.submittedStat);
    if (result.aggregatedStat) shown += "\naggregatedStat = " + pair(*result.aggregatedStat);
    showMessage(shown);
}

Routine LeaderboardsPanel::showAggregated(SdkTask<Stats::AggregatedStatResult> task) {
    co_await completed(task);
    const auto& result = task.GetResult();
    showMessage("GetAggregatedStat status: " + statusName(result.status) +
                (result.aggregatedStat ? "\n" + pair(*result.aggregatedStat) : ""));
}

// --- Leaderboards

void LeaderboardsPanel::attempt(const std::function<void()>& request) {
    // The request runs before attempt returns, which is why the callers' lambdas may capture
    // locals such as the count by reference. Exceptions of other types pass through to the caller.
    try {
        request();
    } catch (const NotImplemented&) {
        showMessage("This service has no such thing");
    }
}

void LeaderboardsPanel::getTopEntries() {
    if (const auto count = wantedCount())
        attempt([&] {
            startRoutine(
                showEntries(Leaderboards::GetTopEntries(written("GetEntriesName"), *count)));
        });
}

void LeaderboardsPanel::getPlayerSurroundingEntries() {
    if (const auto count = wantedCount())
        attempt([&] {
            startRoutine(showEntries(
                Leaderboards::GetEntriesAroundCurrentPlayer(written("GetEntriesName"), *count)));
        });
}

// Pages on from the cursor in the "GetEntriesCursor" field, filled by a click on a row's cursor
// button or typed by hand. The count and name fields are read anew, so they can change between
// pages.
void LeaderboardsPanel::getMoreEntries(FetchDirection direction) {
    if (const auto count = wantedCount())
        attempt([&] {
            startRoutine(showEntries(Leaderboards::GetMoreEntries(
                written("GetEntriesName"), *count, written("GetEntriesCursor"), direction)));
        });
}

void LeaderboardsPanel::getCurrentPlayerEntry() {
    attempt([&] {
        startRoutine(showOwnEntry(Leaderboards::GetCurrentPlayerEntry(written("GetEntriesName"))));
    });
}

void LeaderboardsPanel::getInfo() {
    attempt([&] {
        startRoutine(showInfo(Leaderboards::GetLeaderboardInfo(written("GetEntriesName"))));
    });
}

Routine LeaderboardsPanel::showEntries(Entries task) {
    co_await completed(task);
    const auto& result = task.GetResult();
    // An Ok status without a page also counts as an error, and the message then names the Ok
    // status.
    if (result.status == LeaderboardStatus::Ok && result.page)
        renderEntries(*result.page);
    else
        showMessage("Error result, status: " + statusName(result.status));
}

Routine LeaderboardsPanel::showOwnEntry(SdkTask<LeaderboardEntryResult> task) {
    co_await completed(task);
    const auto& result = task.GetResult();
    if (result.status != LeaderboardStatus::Ok || !result.entry) {
        showMessage("Error result, status: " + statusName(result.status));
        co_return;
    }
    // Wrapped into a page of one so that the same code draws it. The cursors keep their defaults,
    // as a single entry comes without any.
    LeaderboardEntryPage page;
    page.leaderboardEntries = {*result.entry};
    renderEntries(page);
}

Routine LeaderboardsPanel::showInfo(SdkTask<LeaderboardInfoResult> task) {
    co_await completed(task);
    const auto& result = task.GetResult();
    showMessage(result.status == LeaderboardStatus::Ok && result.leaderboardInfo
                    ? text::join("Status: ", statusName(result.status),
                                 ", Count: ", result.leaderboardInfo->count,
                                 ", Name: ", result.leaderboardInfo->name)
                    : "Error result, status: " + statusName(result.status));
}

// --- What is shown

void LeaderboardsPanel::clearResultRows() {
    // Destroying the objects and emptying the list belong together: the list holds only the rows
    // of the page that is shown now.
    for (SceneObject& row : living(resultRows)) row.destroy();
    resultRows.clear();
    if (SceneObject* message = world().find("textResult")) message->setOn(false);
}

void LeaderboardsPanel::showMessage(const std::string& message) {
    // Has to come before the text is switched on, because clearing switches "textResult" off.
    clearResultRows();
    SceneObject* shown = object().child("textResult");
    if (!shown) return;
    shown->setOn(true);
    if (Text* text = shown->get<Text>()) text->text = message;
}

void LeaderboardsPanel::renderEntries(const LeaderboardEntryPage& page) {
    // Row i sits at -75 * i - 700: the first at -700, the third at -850.
    constexpr float rowHeight = 75, firstRow = 700;
    clearResultRows();
    SceneObject* content = object().child("LeaderboardsPanelContent");
    SceneObject* original = content ? content->child("ResultRowTemplate") : nullptr;
    // The old rows are gone by now, so without the content object or its template the panel stays
    // empty.
    if (!original) return;
    // An empty page gives -1 and the loop doesn't run. Staying in int matters, as 0 - 1 in an
    // unsigned type would be a huge number.
    const int last = int(page.leaderboardEntries.size()) - 1;
    for (int i = 0; i <= last; ++i) {
        const LeaderboardEntry& entry = page.leaderboardEntries[std::size_t(i)];
        const Ref<SceneObject> row = spawn(original, content);
        resultRows.push_back(row);
        // Makes the copy visible even where the template itself is kept switched off.
        row->setOn(true);
        row->setLocalPosition({0, -rowHeight * float(i) - firstRow, 0});
        // Cells that the template lacks are skipped, so a simpler row still works.
        const auto write = [&](const char* name, const std::string& value) {
            const SceneObject* cell = row->child(name);
            if (Text* text = cell ? cell->get<Text>() : nullptr) text->text = value;
        };
        // Players without a handle are shown by their id.
        write("Name", entry.playerIdentity.handle.value_or(entry.playerIdentity.playerId));
        write("Rank", std::to_string(entry.rank));
        write("Pos", std::to_string(entry.position));
        write("Score", std::to_string(entry.score));

        // The ends of the page lead to the next one.
        SceneObject* button = row->child("CursorButton");
        if (!button) continue;
        // Of ten entries, rows 0 and 9 keep the button. A single entry is both ends and gets the
        // start cursor, since i == 0 is tested first.
        button->setOn(i == 0 || i == last);
        const std::string cursor = i == 0 ? page.startCursor : page.endCursor;
        if (Text* label = button->getInChildren<Text>(true)) label->text = cursor;
        // The cursor is captured by value: the click comes long after the page and this loop's
        // locals are gone.
        if (Button* click = button->get<Button>())
            click->clicked.join(this, [cursor] { fill("GetEntriesCursor", cursor); });
    }
}
