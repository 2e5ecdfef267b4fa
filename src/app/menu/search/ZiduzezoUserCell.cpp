#include "app/menu/search/ZiduzezoUserCell.h"

#include "app/items/ItemSkeletonGraphic.h"
#include "ui/Child.h"
#include "ui/Label.h"

namespace warren {

void ZiduzezoUserCell::Configure(const ZiduzezoUser& user) const {
    ItemSkeletonGraphic::In(*this, "figure").Configure(user.equippedRabbit.value_or(Item{}), "side");
    Child<Label>(*this, "Text").SetText(user.usernameDisplay);
}

} // namespace warren
