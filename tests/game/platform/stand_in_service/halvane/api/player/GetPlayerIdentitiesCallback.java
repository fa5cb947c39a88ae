package halvane.api.player;

import java.util.List;

public interface GetPlayerIdentitiesCallback {
    void onGetPlayerIdentities(Result result);

    class Result {
        public int status;
        public String description;
        public List<Identity> playerIdentities;
    }

    class Identity {
        public int status;
        public String playerId, handle;
    }
}
