/*
 * Draws the row of places for a merge and fills them from the left with the chosen items. Show can
 * be called after every change, because it reuses the places that exist and makes those that are
 * lacking.
 */
#include "app/menu/merge/MergeRecipe.h"

#include "app/items/ItemSkeletonGraphic.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Squash.h"

namespace warren {

const Element& MergeRecipe::Place(size_t index) {
    auto& row = Child<Element>(*this, "places");
    const auto& places = row.Owner().Children();
    return index < places.size() ? *places[index]->GetComponent<Element>()
                                 : row.GetCanvas()->Make<Element>("merge_place", &row.Owner());
}

void MergeRecipe::Show(size_t placeCount, const std::vector<InventoryItem>& chosen, size_t foundCount) {
    for (size_t i = 0; i < placeCount; ++i) {
        const Element& place = Place(i);
        Child<Element>(place, "found").Owner().SetActive(i < foundCount);
        SceneObject& figure = Child<Element>(place, "figure").Owner();
        // Must be read before SetActive changes it. When a third item joins two, just the third
        // place pops; a replaced item changes its figure without popping.
        const bool isNew = i < chosen.size() && !figure.IsActive();
        figure.SetActive(i < chosen.size());
        if (i < chosen.size())
            ItemSkeletonGraphic::In(place, "figure").Configure(chosen[i].GetItemInfo());
        if (isNew)
            place.GetComponent<Squash>()->Pop();
    }
}

} // namespace warren
