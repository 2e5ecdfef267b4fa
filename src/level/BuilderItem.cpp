/*
 * Converts a catalogue entry into the object that a level holds, and lists the fields of the entry
 * and its price for their records. Fields that the entry leaves out are replaced by defaults on
 * the way, so the resulting object has a complete kind and a direction within the enum's range.
 */
#include "level/BuilderItem.h"

#include "engine/Record.h"
#include "level/TileObject.h"

namespace warren {

// The values are matched to TileObjectKind by position, so their order must follow that type. A
// missing material or element becomes None.
TileObjectKind BuilderItem::Kind() const {
    return {type, subType, materialType.value_or(MaterialType::None), elementalType.value_or(ElementalType::None),
            layer};
}

std::shared_ptr<TileObject> BuilderItem::ToTileObject() const {
    auto object = std::make_shared<TileObject>(name, "");
    object->SetKind(Kind());
    const Direction direction = startDirection.value_or(Direction::North);
    const bool isKnown = direction >= Direction::None && direction <= Direction::West; // the server may send anything
    // Direction::None lies within the range and is kept. A missing direction has already become
    // North, and a value beyond West becomes North here.
    object->SetStartDirection(isKnown ? direction : Direction::North);
    return object;
}

template<> Record<Price> Describe() {
    return {
        {"amount", &Price::amount},
        {"currencyType", &Price::currencyType},
    };
}

template<> Record<BuilderItem> Describe() {
    return {
        {"id", &BuilderItem::id},
        {"storeProduct", &BuilderItem::storeProduct},
        {"name", &BuilderItem::name, Field::Updatable},
        {"displayName", &BuilderItem::displayName, Field::Updatable},
        {"minAppVersion", &BuilderItem::minAppVersion, Field::Updatable},
        {"type", &BuilderItem::type, Field::Updatable},
        {"subType", &BuilderItem::subType, Field::Updatable},
        {"materialType", &BuilderItem::materialType, Field::Updatable | Field::OmitEmpty},
        {"elementalType", &BuilderItem::elementalType, Field::Updatable | Field::OmitEmpty},
        {"layer", &BuilderItem::layer, Field::Updatable},
        {"startDirection", &BuilderItem::startDirection, Field::Updatable | Field::OmitEmpty},
        {"unlockPrice", &BuilderItem::unlockPrice, Field::Updatable},
    };
}

} // namespace warren
