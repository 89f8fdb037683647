#pragma once

#include "core/flow.h"
#include "platform/scene/component.h"

namespace kv {

class AdsController;
class BackgroundController;
class CoreTargetHint;
class CustomizationMenu;
class DailyMissionsController;
class EnemyController;
class ChallengeController;
class InventoryMenu;
class HUD_HealthBar_new;
class IAP_Controller;
class Income;
class IncomeVIP;
class LBoxesController;
class MainCamera;
class MenuOptionsAndPause;
class NewMainMenu;
class ObservableParent;
class PlanetsMenu;
class PatrolScreen;
class PVPscreenMenu;
class PlayerController;
class PlayerCustomizer;
class PowerupController;
class SidePanels;
class RateUs;
class TopUI;
class TweenController;
class UpCardsController;
class UserXpBtn;
class UserXpMenu;

// Composes the game: it sets up every manager in a fixed order, and holds the current state.
class GameManager : public Component, public Flow {
public:
    static inline Ref<GameManager> inst;
    static inline PerRun<bool> CanLoadGame;  // the boot screen allows it
    static inline Signal<> stateChanged;     // after the new state's Apply

    void LoadGame();                         // enters INIT once it may, and only once
    void SetGameState(GameState& newState);  // asking for the current state does nothing
    static GameStateType CurrGameState() { return GameState::current; }

    float levelHardnessPercent() const;

    // Flow
    void Enter(GameStateType state) override;
    void ShowMainMenu() override;
    void OnPlayButtonPressed() override;
    void ProceedToBattle() override;
    void OnButtonNextPressed(int goldaAddedOverDefault, int coresAdded) override;
    void OnButtonRetryPressed() override;

    // scene
    TweenController* tweenController = nullptr;
    EnemyController* enemyController = nullptr;
    BackgroundController* backgroundController = nullptr;
    PlayerController* playerController = nullptr;
    PlayerCustomizer* playerCustomizer = nullptr;
    CustomizationMenu* customizationMenu = nullptr;
    MainCamera* mainCamera = nullptr;
    ObservableParent* observableParent = nullptr;
    UpCardsController* upCardsController = nullptr;
    ChallengeController* challengeController = nullptr;
    InventoryMenu* inventoryMenu = nullptr;
    IAP_Controller* iapController = nullptr;
    Income* income = nullptr;
    IncomeVIP* incomeVIP = nullptr;
    PlanetsMenu* planetsMenu = nullptr;
    PVPscreenMenu* pvpScreenMenu = nullptr;
    SidePanels* sidePanels = nullptr;
    LBoxesController* lBoxesController = nullptr;
    PatrolScreen* patrolScreen = nullptr;
    DailyMissionsController* dailyMissionsController = nullptr;
    UserXpMenu* userXpMenu = nullptr;
    TopUI* topUI = nullptr;
    UserXpBtn* userXpBtn = nullptr;
    RateUs* rateUs = nullptr;
    AdsController* adsController = nullptr;
    NewMainMenu* mainMenu = nullptr;
    HUD_HealthBar_new* healthBar = nullptr;
    PowerupController* powerupController = nullptr;
    MenuOptionsAndPause* optionsAndPause = nullptr;
    CoreTargetHint* coreTargetHint = nullptr;
    Object* go_menuGameoverAds = nullptr;  // holds the level-end screens
    int levelsToMaxHardness = 40;

    void Describe(auto& fields) {
        KV_FIELDS(lBoxesController);
        KV_FIELDS(tweenController);
        KV_FIELDS(enemyController);
        KV_FIELDS(backgroundController);
        KV_FIELDS(playerController);
        KV_FIELDS(playerCustomizer, customizationMenu);
        KV_FIELDS(mainCamera);
        KV_FIELDS(observableParent);
        KV_FIELDS(go_menuGameoverAds);
        KV_FIELDS(upCardsController);
        KV_FIELDS(challengeController, inventoryMenu);
        KV_FIELDS(iapController, income);
        KV_FIELDS(incomeVIP);
        KV_FIELDS(planetsMenu, pvpScreenMenu);
        KV_FIELDS(sidePanels);
        KV_FIELDS(patrolScreen, dailyMissionsController);
        KV_FIELDS(userXpMenu, topUI, userXpBtn);
        KV_FIELDS(rateUs);
        KV_FIELDS(adsController);
        KV_FIELDS(mainMenu);
        KV_FIELDS(healthBar);
        KV_FIELDS(powerupController);
        KV_FIELDS(optionsAndPause);
        KV_FIELDS(coreTargetHint);
        KV_RANGE(levelsToMaxHardness, 1, 10000);
    }

private:
    void OnCreate() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnApplicationPause(bool paused) override;

    GameState* currentGameState = nullptr;
};

}  // namespace kv
