package halvane.api;

public interface HalvanePluginCallback {
    void onHvEvent(String eventMessage);
}
