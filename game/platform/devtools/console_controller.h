#pragma once
#include "engine/engine.h"

class Button;
class Light;
class Text;

/// Leads a pad over the console's buttons, and tunes the shadows of the level's sun: Aim with the
/// D-pad lowers their bias, normal bias and near plane, the D-pad alone raises them.
class ConsoleController : public Component {
public:
    // Set by the scene.
    Ref<SceneObject> selector;  // stands on the chosen button
    std::vector<Ref<Button>> column1, column2, column3, column4, column5, column6, column7;
    Ref<Text> lightText;

    int currColumn = 0, index = 0;
    Ref<Light> sourceLight;

    void DoGetLightSource();
    void ClearLight();

    void onFrame() override;
    void onStep() override;

private:
    const std::vector<Ref<Button>>& column(int number) const;
    void move(int columns, int rows);
    void tuneLight();
    bool buttonDown = false;  // a held stick moves once
};
