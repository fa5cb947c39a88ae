package halvane.api.leaderboards;

public interface LeaderboardInfoCallback {
    void onResult(Result result);

    class Result {
        public int status, count;
        public String name;
    }
}
