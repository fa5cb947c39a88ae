#pragma once
#include "engine/engine.h"
#include "game/core/save_key.h"

class CanvasElement;
class GameSave;
class Image;
class Text;
class TrinketDesk;

/// One save slot on the title screen: what its record holds, and the road into the game.
class SaveSlot : public Component {
public:
    /// What a flag (count 1) or a counter adds to the percentage of completion.
    struct PercentContributor {
        SaveKey id;
        int count = 1;
        float weight = 0;
    };

    std::string saveId;
    std::shared_ptr<GameSave> saveFile;  // apart from the game being played until it is chosen
    Ref<SceneObject> inactiveContent;    // a slot without a record, and why there is none:
    Ref<SceneObject> neverUsed, damaged, copyIsKept, noAnswer;
    Ref<SceneObject> activeContent;
    Ref<Text> gamePercent, gameTime;
    std::vector<Ref<SceneObject>> hpNodes, apNodes;
    Ref<SceneObject> iconArrows, iconArrowsUp, iconFire, iconFireUp;
    Ref<SceneObject> iconBombs, iconBombsUp, iconHookshot, iconHookshotUp;
    Ref<TrinketDesk> deskRef;
    std::vector<Ref<Image>> borders;
    Colour goldBorderColor{1, 0.8f, 0.35f, 1};
    std::vector<PercentContributor> stats;
    float slotPercentageComplete = 0;

    /// Makes this slot's record the current one and goes to its level, behind a white fade.
    void LoadSave();
    void useSaveFile();
    void EraseSave();
    bool IsEmpty() const;
    /// A slot that isn't selected is dimmed.
    void SetSelection(bool selected);
    void SetCanFlash(bool value);

    void populate();
    float calculatePercent() const;
    float checkStat(const std::string& id, int count, float weight) const;
    void setGold();
    void setWhite();
    void init();

    void onStart() override;
    void onEnable() override;

private:
    struct Stored {
        Ref<CanvasElement> element;
        Colour first;      // as the scene has it
        Colour selection;  // as a selected slot shows it
    };
    void readRecord();
    void sayWhatIsMissing();
    void writePercent();
    std::string sceneToLoad() const;
    void tint(CanvasElement& element);
    Stored* stored(const CanvasElement& element);
    std::vector<Stored> colours;
    bool didInit = false;
};

/// Shows the trinkets and the weapon of a record as things on a desk.
class TrinketDesk : public Component {
public:
    struct DeskItem {
        Ref<SceneObject> objRef;
        SaveKey reqKeyId;
    };
    std::string saveId = "slot1";  // empty: the game being played
    std::shared_ptr<GameSave> saveFile;
    std::vector<DeskItem> itemList, weaponList;

    void Load() { loadSave(); }
    void loadSave();
    void initTrinkets();
    void initWeapons();
    void loadDefaults();

    void onStart() override { loadSave(); }

private:
    void showOnlyFirstWeapon();
};
