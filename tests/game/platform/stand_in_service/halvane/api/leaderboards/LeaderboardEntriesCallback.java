package halvane.api.leaderboards;

import java.util.List;

public interface LeaderboardEntriesCallback {
    void onResult(Result result);

    class Result {
        public int status;
        public String startCursor, endCursor;
        public boolean hasMoreAfterEnd, hasMoreBeforeStart;
        public List<Entry> entries;
    }

    class Entry {
        public int position, rank;
        public long score;
        public String playerId, handle;
    }
}
