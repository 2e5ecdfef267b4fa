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

// The toolbox at the lower edge. Above a card opens the family of its object. Made from the template "builder_toolbox".
class MainToolbox final : public Component {
public:
    EntityToolbox& Toolbox() const { return *_toolbox; }

    // What may stand in such a level.
    void Offer(const BuilderContext& visit) const;
    void Use(const BuilderManager& manager, const KindPictures& pictures, IToolboxDelegate& delegate);

    // Null while there is none.
    EntityFamilyToolboxPopup* FamilyPopup() const { return _popup.Get(); }
    // False when its family is shown already, or it has none.
    bool DisplayFamilyPopup(std::string_view entityName);
    void DismissFamilyPopup();
    // Something is dragged out of it or of the toolbox. Until that ends it covers nothing of the level.
    void ClearWay() const;

    // On an upright screen small cards stand in two rows.
    void Resize(const Canvas& canvas);

    // After the count of some object has changed.
    void UpdateAvailability() const;
    // What is in the player's hand; its card is marked, or that of its family, which closes once the hand is empty.
    void ShowHand(std::string_view entityName);

    // The name of what the pointer is on, or of its family; empty when it is on no card.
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
    std::string _familyName; // that the popup shows
    std::string _openedBy;   // the member whose card it hangs over
    std::string _inHand;
    Vector2 _cardSize;
    float _cardGap = 0;
};

} // namespace warren
