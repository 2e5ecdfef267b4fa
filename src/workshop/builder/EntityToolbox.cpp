/*
 * Lays out kinds of objects as pages of cards and turns presses, drags and taps on a card into
 * calls to the delegate. Names, card size and toolbox size determine how many cards fit; a change
 * to any of them goes through RespaceItems, which picks the page and has RefreshDisplayedEntities
 * rebuild its cards. Cards exist only for the open page, while the names cover all pages. No card
 * is made until Use has supplied the pictures, and each card copies the delegate when it is made,
 * so the delegate must be set before that.
 */
#include "workshop/builder/EntityToolbox.h"

#include "builder/BuilderManager.h"
#include "core/Logger.h"
#include "level/LocalBuilderItemManager.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Layout.h"
#include "ui/Picture.h"
#include "workshop/builder/KindPictures.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace warren {

namespace {

// How many cards of this size fit into the space, but at least one.
int CountIn(float room, float size, float gap) {
    // There is one gap fewer than cards, so a gap is added to the room first. With room 320, size
    // 100 and gap 10, 330 / 110 gives 3 cards; without the extra gap it would give 2.
    return std::max(1, static_cast<int>((room + gap) / (size + gap)));
}

} // namespace

// -- A card

void EntityToolboxItem::Show(const Sprite* picture) {
    auto& image = Child<Picture>(*this, "picture");
    if (picture)
        return image.SetSprite(picture);
    // Without a sprite, the card shows a black picture instead of staying blank, and the log names
    // the kind.
    image.SetColor({0, 0, 0, 1});
    LogWarning(*this, "Missing sprite for " + entityName);
}

void EntityToolboxItem::SetAvailable(bool isAvailable, bool isLocked) {
    constexpr Color Disabled = {0.55f, 0.5f, 0.6f, 0.45f};
    _isAvailable = isAvailable;
    Child<Element>(*this, "picture").tint = isAvailable ? White : Disabled;
    Child<Element>(*this, "lock").Owner().SetActive(isLocked);
}

void EntityToolboxItem::SetChosen(bool isChosen) {
    Child<Element>(*this, "on").Owner().SetActive(isChosen);
}

void EntityToolboxItem::SetHasFamily(bool hasFamily) {
    Child<Element>(*this, "more").Owner().SetActive(hasFamily);
}

void EntityToolboxItem::OnPointerDown(const PointerEvent& event) {
    // PrepareForEntityMove deletes the held object, so it must run before TakeOut, here and in the
    // touch paths.
    if (!event.IsTouch()) // a finger takes the object later, by a drag or a tap
        delegate->PrepareForEntityMove();
    _isDragged = false;
    // The other mouse buttons still clear the held object but take nothing from the card.
    _isTaken = _isAvailable && !event.IsTouch() && event.button == MouseButton::Left;
    if (_isTaken)
        delegate->TakeOut(*this);
}

void EntityToolboxItem::OnBeginDrag(const PointerEvent& event) {
    _isDragged = true;
    // The mouse already took the object when the button went down, so only a finger takes it here.
    if (!_isAvailable || !event.IsTouch())
        return;
    _isTaken = true;
    delegate->PrepareForEntityMove();
    delegate->TakeOut(*this);
}

void EntityToolboxItem::OnDrag(const PointerEvent& event) {
    if (_isTaken)
        delegate->Carry(event);
}

void EntityToolboxItem::OnPointerUp(const PointerEvent& event) {
    // Clearing the flag with the same step ensures that one TakeOut gets at most one LetGo.
    if (std::exchange(_isTaken, false))
        delegate->LetGo(*this, event, _isDragged);
}

void EntityToolboxItem::OnPointerClick(const PointerEvent& event) {
    if (!_isAvailable)
        return delegate->Refuse(*this);
    // What remains is a tap: nothing was taken on the way, so the object is taken and let go in
    // one go.
    if (!event.IsTouch() || _isDragged)
        return;
    delegate->PrepareForEntityMove();
    delegate->TakeOut(*this);
    delegate->LetGo(*this, event, false);
}

// -- All cards

void EntityToolbox::OnCreate() {
    _area = &Child<Element>(*this, "cards");
    _left = &Child<Button>(*this, "left");
    _right = &Child<Button>(*this, "right");
    _left->onClick.AddForever([this] { PageLeft(); });
    _right->onClick.AddForever([this] { PageRight(); });
}

void EntityToolbox::Use(const BuilderManager& manager, const KindPictures& pictures) {
    _manager = &manager;
    _pictures = &pictures;
    RefreshDisplayedEntities();
}

void EntityToolbox::SetNames(std::vector<std::string> names) {
    _names = std::move(names);
    if (_names.empty())
        LogWarning(*this, "Builder group is empty");
    if (LocalBuilderItemManager::BuilderItems().empty())
        LogWarning(*this, "Builder items cache is empty");
    // The old page number means nothing for the new names, so it is reset before the layout uses
    // it to find the first visible card.
    _page = 0;
    RespaceItems();
}

void EntityToolbox::SetCardSize(Vector2 size, float gap) {
    Grid& grid = *_area->GetComponent<Grid>();
    grid.cellWidth = size.x;
    grid.cellHeight = size.y;
    grid.gap = {gap, gap};
    RespaceItems();
}

int EntityToolbox::MaxPageIndex() const {
    // Rounds up to whole pages: 13 names at 6 per page give 18 / 6 - 1 = 2, the third page. With
    // no names the result would be -1, hence the lower limit of 0.
    return std::max(0, (static_cast<int>(_names.size()) + _itemsPerPage - 1) / _itemsPerPage - 1);
}

void EntityToolbox::PageLeft() {
    // The buttons wrap around at both ends, unlike the wheel.
    _page = _page > 0 ? _page - 1 : MaxPageIndex();
    RefreshDisplayedEntities();
}

void EntityToolbox::PageRight() {
    _page = _page < MaxPageIndex() ? _page + 1 : 0;
    RefreshDisplayedEntities();
}

// Doesn't wrap around at the last page, because a swipe on a touchpad can turn several pages.
void EntityToolbox::OnWheel(const PointerEvent& event) {
    // Small movements add up until they reach 1: three steps of 0.4 turn one page. A larger
    // movement also turns just one, and the rest is dropped.
    _turned += event.wheel.x - event.wheel.y;
    if (std::abs(_turned) < 1)
        return;
    const int page = std::clamp(_page + (_turned > 0 ? 1 : -1), 0, MaxPageIndex());
    _turned = 0;
    if (std::exchange(_page, page) != page)
        RefreshDisplayedEntities();
}

void EntityToolbox::Update() {
    // Nothing reports a new size, so it is compared with the size of the last layout in each
    // update.
    if (GetComponent<Element>()->Size() != _size)
        RespaceItems();
}

float EntityToolbox::PreferredWidth() const {
    const Grid& grid = *_area->GetComponent<Grid>();
    const auto count = static_cast<float>(_names.size());
    return count * (grid.cellWidth + grid.gap.x) - grid.gap.x + GetComponent<Element>()->GetPlace().padding.Width();
}

// Adapts the number of cards per page to the available size. The first visible card stays visible.
void EntityToolbox::RespaceItems() {
    const Element& whole = *GetComponent<Element>();
    const Insets& padding = whole.GetPlace().padding;
    const Grid& grid = *_area->GetComponent<Grid>();
    const float gapOfButtons = GetComponent<Row>()->gap;
    // Must be read before _itemsPerPage changes, because the page number only makes sense with the
    // old count.
    const int firstShown = _page * _itemsPerPage;
    _size = whole.Size();

    const float height = _size.y - padding.Height();
    const int rows = CountIn(height, grid.cellHeight, grid.gap.y);
    float width = _size.x - padding.Width();
    _itemsPerPage = rows * CountIn(width, grid.cellWidth, grid.gap.x);
    const bool hasPages = static_cast<int>(_names.size()) > _itemsPerPage;
    // The page buttons take width from the cards, so the count is repeated with less room, but
    // only if the names don't fit without buttons.
    if (hasPages) {
        width -= 2 * (_left->GetComponent<Element>()->GetPlace().width + gapOfButtons);
        _itemsPerPage = rows * CountIn(width, grid.cellWidth, grid.gap.x);
    }
    _left->Owner().SetActive(hasPages);
    _right->Owner().SetActive(hasPages);
    // If page 2 of 6 cards began at index 12 and 5 cards fit now, 12 / 5 keeps page 2, which shows
    // indices 10 to 14. Both factors of _itemsPerPage are at least 1, so it never divides by zero.
    _page = std::min(firstShown / _itemsPerPage, MaxPageIndex());
    RefreshDisplayedEntities();
}

void EntityToolbox::RefreshDisplayedEntities() {
    if (!_pictures)
        return;
    // Pointers from GetToolboxItem and names from PointedName refer to these cards, so they must
    // not be kept across a page turn or new layout.
    for (const EntityToolboxItem* card : _cards)
        GetScene().DestroyImmediately(card->Owner());
    _cards.clear();
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    const size_t first = static_cast<size_t>(_page) * static_cast<size_t>(_itemsPerPage);
    const size_t end = std::min(_names.size(), first + static_cast<size_t>(_itemsPerPage));
    for (size_t i = first; i < end; ++i) {
        auto& card = canvas.Make<EntityToolboxItem>("toolbox_card", &_area->Owner());
        card.entityName = _names[i];
        card.delegate = delegate;
        card.Show(_pictures->Find(_names[i]));
        const auto family = LocalBuilderItemManager::GetFamilyBuilderGroup(_names[i]);
        // A family with a single kind offers no choice, so it gets no mark.
        card.SetHasFamily(marksFamilies && family && family->builderItems.size() > 1);
        card.SetChosen(_names[i] == _chosen);
        _cards.push_back(&card);
    }
    UpdateAvailability();
}

EntityToolboxItem* EntityToolbox::GetToolboxItem(std::string_view entityName) const {
    const auto found = std::ranges::find(_cards, entityName, &EntityToolboxItem::entityName);
    return found == _cards.end() ? nullptr : *found;
}

std::string_view EntityToolbox::PointedName() const {
    const auto isPointed = [](const EntityToolboxItem* card) { return card->GetComponent<Button>()->IsHovered(); };
    const auto found = std::ranges::find_if(_cards, isPointed);
    return found == _cards.end() ? std::string_view() : (*found)->entityName;
}

void EntityToolbox::UpdateAvailability() const {
    for (EntityToolboxItem* card : _cards) {
        const std::string& name = card->entityName;
        // A kind needs a picture, must be available to the player, and must be below its placement
        // limit. The lock depends only on whether it is for sale.
        card->SetAvailable(_pictures->Find(name) && _manager->IsBuilderItemAvailable(name) &&
                               !_manager->HasReachedPlacementLimit(name),
                           _manager->IsBuilderItemForSale(name));
    }
}

void EntityToolbox::SetChosen(std::string_view entityName) {
    if (_chosen == entityName)
        return;
    // The name is remembered even if its card is on another page, so that the card is marked once
    // its page opens.
    _chosen = entityName;
    for (EntityToolboxItem* card : _cards)
        card->SetChosen(card->entityName == _chosen);
}

} // namespace warren
