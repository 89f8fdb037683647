#pragma once

#include <vector>

#include "platform/scene/component.h"
#include "presentation/tween.h"

namespace kv {

class EquipItem;
class GetNewEquipmentBtn;
class Grid;
class Rect;

// The inventory's list: one tile for every owned item, the rarest first. Its views only show, hide and scale them.
class ItemsScrollListController final : public Component {
public:
    static inline Ref<ItemsScrollListController> inst;
    static constexpr float Time_HideDown = 0.2f, Time_ShowUpDelay = 0.028f, RotationZ_HideDown = -90.f;

    void Init();

    // Tiles follow the pools by themselves. A deleted one waits until no screen can show it any more.
    void AddItemOnScene(EquipItem* item);
    void SortItemOnScene(EquipItem* item);
    void PlanItemForDestroying(EquipItem* item, bool realItem);
    void DestroyPlannedItems();

    // A switch spins the shown tiles out and then builds the view; the others build it at once.
    void SwitchView_forInvMenu();
    void SwitchView_forMergeSystem();
    void SwitchView_inMergeSystem(EquipItem* chosen);
    void PrepareItemsList_forInvMenu_onShowUp();
    void PrepareItemsList_forInvMenu_fromMerge();
    void PrepareItemsList_forMergeSystem();
    void UpdateItemsList_inMergeSystem(const EquipItem* chosen, bool afterMerge);
    void Refit();  // after a tile was shown or hidden from outside

    EquipItem* GetFirstUnequippedItem() const;  // among the shown; may be none

    std::vector<EquipItem*> siblingItemsList;  // in the order of the tiles

    // scene
    Rect* rt = nullptr;
    Grid* grid = nullptr;
    GetNewEquipmentBtn* getNewEquipBtn = nullptr;
    Object* go_noneToMerge = nullptr;  // the words below the last tile when a merge lacks items and none is left for it
    Object* junkyard = nullptr;
    int maxItemsToShowNicely = 20;  // later tiles come with the last of these

    void Describe(auto& fields) { KV_FIELDS(rt, grid, getNewEquipBtn, go_noneToMerge, junkyard, maxItemsToShowNicely); }

private:
    void SwitchView(Action build);
    void BeginView();
    void ScaleIn(EquipItem* item);
    float StaggerDelay() const { return static_cast<float>(staggered) * Time_ShowUpDelay; }
    Sequence FitRectCourotine();

    std::vector<EquipItem*> itemsToDestroy;
    TweenValue tween_hideDown;
    Action buildNextView;
    int staggered = 0;
    bool refitIsDue = false;
};

}  // namespace kv
