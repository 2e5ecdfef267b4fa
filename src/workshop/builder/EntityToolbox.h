#pragma once

#include "engine/Component.h"
#include "ui/InputListener.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

class BuilderManager;
class Button;
class Element;
class EntityToolboxItem;
class KindPictures;
struct Sprite;

// Handles the objects that the player takes out of a toolbox.
class IToolboxDelegate {
public:
    virtual ~IToolboxDelegate() = default;

    // Called when the player presses the toolbox. Deletes the held object.
    virtual void PrepareForEntityMove() = 0;
    virtual void TakeOut(EntityToolboxItem& item) = 0;
    virtual void Carry(const PointerEvent& event) = 0;
    virtual void LetGo(EntityToolboxItem& item, const PointerEvent& event, bool isDragged) = 0;
    // Called when the player clicks a card that isn't available.
    virtual void Refuse(EntityToolboxItem& item) = 0;
};

// A card with which the player places an object. The mouse takes the object when the card is pressed, a
// finger when it drags or taps the card.
//
// Made from the template "toolbox_card".
class EntityToolboxItem final : public Component, public InputListener {
public:
    std::string entityName;
    IToolboxDelegate* delegate = nullptr;

    bool IsAvailable() const { return _isAvailable; }
    void Show(const Sprite* picture);
    // Shows the card grey if the kind isn't available, and with a lock if the player can buy it.
    void SetAvailable(bool isAvailable, bool isLocked);
    void SetChosen(bool isChosen);
    void SetHasFamily(bool hasFamily);

    bool Wants(Gesture gesture) const override { return gesture != Gesture::Wheel; }
    void OnPointerDown(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;

private:
    bool _isAvailable = true;
    bool _isTaken = false;
    bool _isDragged = false;
};

// Pages of cards, with as many cards as fit. The mouse wheel turns the pages, too. Made from a template
// with "cards", "left" and "right".
class EntityToolbox final : public Component, public InputListener {
public:
    IToolboxDelegate* delegate = nullptr;
    bool marksFamilies = true; // marks cards that open a family of kinds

    // `manager` and `pictures` must exist as long as the toolbox is shown.
    void Use(const BuilderManager& manager, const KindPictures& pictures);
    void SetNames(std::vector<std::string> names);
    void SetCardSize(Vector2 size, float gap);
    const std::vector<std::string>& Names() const { return _names; }

    void PageLeft();
    void PageRight();
    int Page() const { return _page; }
    int MaxPageIndex() const;

    // The card of this kind. Null if it isn't on the open page.
    EntityToolboxItem* GetToolboxItem(std::string_view entityName) const;
    // The kind on the card below the pointer. Empty if there is none.
    std::string_view PointedName() const;
    // Call after the number of objects in the level has changed.
    void UpdateAvailability() const;
    void SetChosen(std::string_view entityName);

    // The width at which all cards fit on one page.
    float PreferredWidth() const;

    void OnCreate() override;
    void Update() override;
    bool Wants(Gesture gesture) const override { return gesture != Gesture::Drag; }
    void OnPointerDown(const PointerEvent&) override { delegate->PrepareForEntityMove(); }
    void OnWheel(const PointerEvent& event) override;

private:
    void RespaceItems();
    void RefreshDisplayedEntities();

    const BuilderManager* _manager = nullptr;
    const KindPictures* _pictures = nullptr;
    std::vector<std::string> _names;
    std::vector<EntityToolboxItem*> _cards;
    std::string _chosen;
    Element* _area = nullptr;
    Button* _left = nullptr;
    Button* _right = nullptr;
    Vector2 _size; // size of the toolbox at the last layout
    int _itemsPerPage = 1;
    int _page = 0;
    float _turned = 0; // wheel movement since the last page turn
};

} // namespace warren
