#pragma once
#include "engine/engine.h"

class Image;

/// The ring that fills while the player holds a button to skip a cutscene.
class LoadingCircle : public Component {
public:
    static inline Ref<LoadingCircle> instance;

    Ref<Image> ring;              // shows the progress as its amount
    Ref<SceneObject> textObject;  // says what is going on, while there is any progress

    static void SetPercent(float p);

    void onCreate() override;
    void onStart() override;
    void onFrame() override;

private:
    void show(float progress);
    float percent = 0;
    bool updatedThisFrame = false;
};
