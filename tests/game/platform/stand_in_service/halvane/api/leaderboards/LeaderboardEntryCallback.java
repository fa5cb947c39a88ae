package halvane.api.leaderboards;

public interface LeaderboardEntryCallback {
    void onResult(Result result);

    class Result extends LeaderboardEntriesCallback.Entry {
        public int status;
    }
}
