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

// Who carries what the player takes out of a toolbox.
class IToolboxDelegate {
public:
    virtual ~IToolboxDelegate() = default;

    // A toolbox was pressed: what is in the hand is thrown away.
    virtual void PrepareForEntityMove() = 0;
    virtual void TakeOut(EntityToolboxItem& item) = 0;
    virtual void Carry(const PointerEvent& event) = 0;
    virtual void LetGo(EntityToolboxItem& item, const PointerEvent& event, bool isDragged) = 0;
    // One that can't be had.
    virtual void Refuse(EntityToolboxItem& item) = 0;
};

// A card: an object to be taken into the level. With the mouse it is in the hand as soon as it is pressed; a finger
// that drags takes it along, and one that taps chooses it.
//
// Made from the template "toolbox_card".
class EntityToolboxItem final : public Component, public InputListener {
public:
    std::string entityName;
    IToolboxDelegate* delegate = nullptr;

    bool IsAvailable() const { return _isAvailable; }
    void Show(const Sprite* picture);
    // One that isn't available is grey, and locked if the player could buy it.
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

// Pages of cards, as many on each as have room. The wheel of the mouse turns them, too. Made from a template with
// "cards", "left" and "right".
class EntityToolbox final : public Component, public InputListener {
public:
    IToolboxDelegate* delegate = nullptr;
    bool marksFamilies = true; // behind whose card are others

    // Both must live as long as it is shown.
    void Use(const BuilderManager& manager, const KindPictures& pictures);
    void SetNames(std::vector<std::string> names);
    void SetCardSize(Vector2 size, float gap);
    const std::vector<std::string>& Names() const { return _names; }

    void PageLeft();
    void PageRight();
    int Page() const { return _page; }
    int MaxPageIndex() const;

    // Null for one that is on another page.
    EntityToolboxItem* GetToolboxItem(std::string_view entityName) const;
    // Empty while the pointer is on none of its cards.
    std::string_view PointedName() const;
    // After the count of some object has changed.
    void UpdateAvailability() const;
    void SetChosen(std::string_view entityName);

    // The width that all names take on one page.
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
    Vector2 _size; // of the whole, when it was last spaced
    int _itemsPerPage = 1;
    int _page = 0;
    float _turned = 0; // the wheel, since it turned a page
};

} // namespace warren
