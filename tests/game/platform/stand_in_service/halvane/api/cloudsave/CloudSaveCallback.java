package halvane.api.cloudsave;

public interface CloudSaveCallback {
    void onResult(Result result);

    class Result {
        public int status;
        public String description;
        public Copy local, remote;
    }

    class Copy {
        public String serverTimestamp, data;

        public Copy(String serverTimestamp, String data) {
            this.serverTimestamp = serverTimestamp;
            this.data = data;
        }
    }
}
