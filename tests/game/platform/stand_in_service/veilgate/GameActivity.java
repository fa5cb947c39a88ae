package veilgate;

/** Stands in for what shows the game on a phone. */
public class GameActivity {
    public static GameActivity currentActivity = new GameActivity();

    public Object getApplicationContext() {
        return "the application";
    }

    public void start() { currentActivity = this; }
    public void stop() { currentActivity = null; }
}
