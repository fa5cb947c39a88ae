package halvane.api;

import halvane.api.cloudsave.CloudSaveCallback;
import halvane.api.cloudsave.GetSlotIdsCallback;
import halvane.api.leaderboards.LeaderboardEntriesCallback;
import halvane.api.leaderboards.LeaderboardEntryCallback;
import halvane.api.leaderboards.LeaderboardInfoCallback;
import halvane.api.player.GetPlayerIdentitiesCallback;
import halvane.api.stats.StatsCallback;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.Collections;
import java.util.List;
import java.util.Map;
import java.util.TreeMap;
import java.util.concurrent.ExecutorService;
import java.util.concurrent.Executors;
import java.util.concurrent.TimeUnit;

/**
 * Stands in for the service's library: one player, whose slots and stats last as long as the program. Names that
 * begin with "broken" get the answers that nobody wants.
 */
public class HvgSdk {
    public static HvgSdk latest;

    /** What was asked, with all arguments but listeners. */
    public final List<String> calls = Collections.synchronizedList(new ArrayList<>());
    public String player = "anna";

    private final ExecutorService answers = Executors.newSingleThreadExecutor(task -> {
        Thread thread = new Thread(task, "service");
        thread.setDaemon(true);
        return thread;
    });
    private final Map<String, String> slots = new TreeMap<>();
    private final Map<String, Long> stats = new TreeMap<>();
    private HalvanePluginCallback game;

    public HvgSdk() {
        latest = this;
    }

    /** Whatever it still has to say is said when this returns. */
    public void finish() throws InterruptedException {
        answers.shutdown();
        answers.awaitTermination(20, TimeUnit.SECONDS);
    }

    // --- The game itself

    public void init(Object applicationContext) {
        called("init", applicationContext);
    }

    public void registerHalvaneCallback(HalvanePluginCallback callback) {
        game = callback;
        report("anna", "");
    }

    /** Tells the game who plays now and who did before. */
    public void report(String player, String before) {
        this.player = player.isEmpty() ? null : player;
        String state = profile("current", player) + "," + profile("previous", before);
        String message = "{" + state + "}";
        answers.execute(() -> game.onHvEvent(
                "{\"eventId\":\"onUserStateChange\",\"eventMsg\":\"" + message.replace("\"", "\\\"") + "\"}"));
    }

    private static String profile(String which, String player) {
        return "\"" + which + "Profile\":{\"playerId\":\"" + player
                + "\",\"halvaneAccessToken\":\"secret\",\"locale\":{\"language\":\"de\"}}";
    }

    public static class CrashReporterConfig {
        public String getProjectId() { return "project"; }
        public String getGuid() { return "guid of " + latest.player; }
        public int getAbTestCount() { return 2; }
        public String getAbTestNumber(int i) { return "test" + i; }
        public String getAbCellNumber(int i) { return "cell" + i; }
    }

    public CrashReporterConfig getCrashReporterConfig() { return new CrashReporterConfig(); }
    public String getHvgSdkVersion() { return "4.2"; }
    public String getEngineBindingVersion() { return "1.7"; }

    public void showHalvaneMenu(Object activity, int location) { called("showHalvaneMenu", location); }
    public void hideHalvaneMenu(Object activity) { called("hideHalvaneMenu"); }
    public void showHalvaneAccessButton(Object activity) { called("showHalvaneAccessButton"); }
    public void hideHalvaneAccessButton(Object activity) { called("hideHalvaneAccessButton"); }
    public void setLocale(String language, String country, String variant) {
        called("setLocale", language, country, variant);
    }
    public void onPushToken(String token) { called("onPushToken", token); }
    public void onMessagingEvent(int type, String json) { called("onMessagingEvent", type, json); }
    public void onDeeplinkReceived(String url, boolean processedByGame) {
        called("onDeeplinkReceived", url, processedByGame);
    }
    public void sendCLEvent(String type, String json) {
        called("sendCLEvent", type, json);
        if (type.startsWith("broken")) throw new IllegalStateException("no such event");
    }
    public void logToEventSink(String name, String data) { called("logToEventSink", name, data); }

    // --- Slots

    public void saveSlot(String slotId, String payload, CloudSaveCallback callback) {
        called("saveSlot", slotId);
        slots.put(slotId, payload);
        answer(callback, 0, null, payload);
    }

    public void readSlot(String slotId, CloudSaveCallback callback) {
        called("readSlot", slotId);
        switch (slotId) {
            case "broken by throwing": throw new IllegalStateException("not today");
            case "broken by silence": answers.execute(() -> callback.onResult(null)); break;
            case "broken text": answer(callback, 0, null, "AAA*"); break;
            case "broken in two": answer(callback, 1, "bG9jYWw=", "cmVtb3Rl"); break;
            default: answer(callback, slots.containsKey(slotId) ? 0 : 1001, null, slots.get(slotId));
        }
    }

    public void deleteSlot(String slotId, CloudSaveCallback callback) {
        called("deleteSlot", slotId);
        slots.remove(slotId);
        answer(callback, 0, null, null);
    }

    public void resolveConflict(String slotId, int resolution, CloudSaveCallback callback) {
        called("resolveConflict", slotId, resolution);
        answer(callback, 0, null, null);
    }

    public void getSlotIds(GetSlotIdsCallback callback) {
        List<String> ids = slots.isEmpty() ? null : new ArrayList<>(slots.keySet());
        answers.execute(() -> callback.onResult(0, ids));
    }

    private void answer(CloudSaveCallback callback, int status, String local, String remote) {
        CloudSaveCallback.Result result = new CloudSaveCallback.Result();
        result.status = status;
        result.description = status == 0 ? null : "status " + status;
        if (local != null) result.local = new CloudSaveCallback.Copy("1", local);
        if (remote != null) result.remote = new CloudSaveCallback.Copy("2", remote);
        answers.execute(() -> callback.onResult(result));
    }

    // --- Leaderboards

    private static final String[] names = {"Anna", "Björn", "Chloé", "Dora", "Emil 🦉"};

    private static <T extends LeaderboardEntriesCallback.Entry> T fill(T entry, int place) {
        entry.position = place;
        entry.rank = place + 1;
        entry.score = 5_000_000_000L - place;
        entry.playerId = names[place].split(" ")[0].toLowerCase();
        entry.handle = names[place];
        return entry;
    }

    private void answer(LeaderboardEntriesCallback callback, String board, int first, int count) {
        LeaderboardEntriesCallback.Result result = new LeaderboardEntriesCallback.Result();
        result.entries = new ArrayList<>();
        for (int i = first; i < Math.min(first + count, names.length); ++i)
            result.entries.add(fill(new LeaderboardEntriesCallback.Entry(), i));
        if (board.equals("broken by a hole")) result.entries.set(1, null);
        result.startCursor = "before " + first;
        result.endCursor = "after " + (first + result.entries.size());
        result.hasMoreBeforeStart = first > 0;
        result.hasMoreAfterEnd = first + count < names.length;
        answers.execute(() -> callback.onResult(board.equals("broken by silence") ? null : result));
    }

    public void getTopEntries(String board, int maxEntries, LeaderboardEntriesCallback callback) {
        called("getTopEntries", board, maxEntries);
        answer(callback, board, 0, maxEntries);
    }

    public void getMoreEntries(
            String board, String cursor, int maxEntries, int direction, LeaderboardEntriesCallback callback) {
        called("getMoreEntries", board, cursor, maxEntries, direction);
        int place = Integer.parseInt(cursor.replaceAll("\\D", ""));
        answer(callback, board, direction == 1 ? place : Math.max(0, place - maxEntries), maxEntries);
    }

    public void getEntriesAroundCurrentPlayer(String board, int maxEntries, LeaderboardEntriesCallback callback) {
        called("getEntriesAroundCurrentPlayer", board, maxEntries);
        answer(callback, board, 0, maxEntries);
    }

    public void getCurrentPlayerEntry(String board, LeaderboardEntryCallback callback) {
        called("getCurrentPlayerEntry", board);
        answers.execute(() -> callback.onResult(fill(new LeaderboardEntryCallback.Result(), 0)));
    }

    public void getLeaderboardInfo(String board, LeaderboardInfoCallback callback) {
        called("getLeaderboardInfo", board);
        LeaderboardInfoCallback.Result result = new LeaderboardInfoCallback.Result();
        result.count = names.length;
        result.name = board;
        answers.execute(() -> callback.onResult(result));
    }

    // --- Stats

    private void answer(StatsCallback callback, String name, long submitted) {
        StatsCallback.Result result = new StatsCallback.Result();
        result.status = name.startsWith("broken") ? 2000 : stats.containsKey(name) ? 0 : 1001;
        result.statName = name;
        result.submittedStatValue = submitted;
        result.aggregatedStatValue = stats.getOrDefault(name, 0L);
        answers.execute(() -> callback.onResult(result));
    }

    public void submitStat(String name, long value) {
        called("submitStat", name, value);
        stats.merge(name, value, Long::sum);
    }

    public void submitStatNow(String name, long value, StatsCallback callback) {
        submitStat(name, value);
        answer(callback, name, value);
    }

    public void getAggregatedStat(String name, StatsCallback callback) {
        answer(callback, name, 0);
    }

    // --- Players

    public static class Player {
        private final String id;

        private Player(String id) {
            this.id = id;
        }

        public String getPlayerId() { return id; }
        public String getHandle() { return "The great " + id; }
    }

    public Player getCurrentPlayer() {
        return player == null ? null : new Player(player);
    }

    public void getPlayerIdentities(String[] ids, GetPlayerIdentitiesCallback callback) {
        called("getPlayerIdentities", (Object[]) ids);
        GetPlayerIdentitiesCallback.Result result = new GetPlayerIdentitiesCallback.Result();
        result.playerIdentities = new ArrayList<>();
        for (String id : ids) {
            GetPlayerIdentitiesCallback.Identity identity = new GetPlayerIdentitiesCallback.Identity();
            identity.playerId = id;
            if (id.equals("notfound")) identity.status = 1;
            else identity.handle = "The great " + id;
            result.playerIdentities.add(identity);
        }
        answers.execute(() -> callback.onGetPlayerIdentities(result));
    }

    private void called(String method, Object... arguments) {
        calls.add(method + Arrays.toString(arguments));
    }
}
