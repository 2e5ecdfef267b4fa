#pragma once

#include "engine/Component.h"
#include "engine/SceneObject.h"
#include "workshop/builder/EntityFamilyToolboxPopup.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

class Canvas;
class Toggle;
struct BuilderContext;

// The toolbox at the lower edge of the screen. A kind's family opens above its card. Made from the template
// "builder_toolbox".
class MainToolbox final : public Component {
public:
    EntityToolbox& Toolbox() const { return *_toolbox; }

    // Shows the kinds that this level can contain.
    void Offer(const BuilderContext& visit) const;
    void Use(const BuilderManager& manager, const KindPictures& pictures, IToolboxDelegate& delegate);

    // Null if no family is open.
    EntityFamilyToolboxPopup* FamilyPopup() const { return _popup.Get(); }
    // Returns false if the kind has no family, or if the popup already shows it.
    bool DisplayFamilyPopup(std::string_view entityName);
    void DismissFamilyPopup();
    // Hides the popup with the family while the player drags an object into the level.
    void HideFamilyPopup() const;

    // Adapts the cards to the screen. On upright screens they are smaller, and in two rows.
    void Resize(const Canvas& canvas);

    // Call after the number of objects in the level has changed.
    void UpdateAvailability() const;
    // Marks the card of the held object, or that of its family. Closes the popup with the family if `entityName` is
    // empty.
    void ShowHand(std::string_view entityName);

    // The kind on the card below the pointer. Empty if there is none.
    std::string_view PointedName() const;

    void OnCreate() override;
    void LateUpdate() override;

private:
    void Fold();
    EntityToolboxItem* CardFor(std::string_view entityName) const;
    void PlacePopup() const;

    EntityToolbox* _toolbox = nullptr;
    Toggle* _itemsToggle = nullptr;
    const BuilderManager* _manager = nullptr;
    const KindPictures* _pictures = nullptr;
    Ref<EntityFamilyToolboxPopup> _popup;
    std::string _familyName; // shown in the popup
    std::string _openedBy;   // the popup is above the card of this kind
    std::string _inHand;
    Vector2 _cardSize;
    float _cardGap = 0;
};

} // namespace warren
