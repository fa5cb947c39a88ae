package halvane.api.stats;

public interface StatsCallback {
    void onResult(Result result);

    class Result {
        public int status;
        public String statName;
        public long submittedStatValue, aggregatedStatValue;
    }
}
