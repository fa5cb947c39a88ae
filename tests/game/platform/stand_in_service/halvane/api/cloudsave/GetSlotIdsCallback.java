package halvane.api.cloudsave;

import java.util.List;

public interface GetSlotIdsCallback {
    void onResult(int status, List<String> slotIds);
}
