/*
 * Runs the bar of cards and the popup with a kind's family, which is made when it opens and
 * destroyed when it is dismissed. Offer() chooses the kinds. Use() stores the manager, pictures
 * and delegate that the popup later borrows, so it must come before a family is opened. Resize()
 * computes the sizes of cards and bar, from which Fold() derives how far the bar sinks below the
 * screen. At most one popup is open, and LateUpdate() keeps it above its card.
 */
#include "workshop/builder/MainToolbox.h"

#include "builder/BuilderContext.h"
#include "engine/Scene.h"
#include "level/LocalBuilderItemManager.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/SafeArea.h"
#include "ui/Toggle.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace warren {

namespace {

constexpr float RoundCorners = 8; // height of the lower round corners, which are hidden below the edge of the screen

// An unknown group counts as empty, so that Offer() can append it without a check.
std::vector<std::string> NamesOfGroup(std::string_view name) {
    const auto group = LocalBuilderItemManager::GetBuilderGroup(name);
    return group ? group->GetBuilderItemNames() : std::vector<std::string>();
}

} // namespace

void MainToolbox::OnCreate() {
    _toolbox = &Owner().AddComponent<EntityToolbox>();
    _itemsToggle = &Child<Toggle>(*this, "items");
    _itemsToggle->SetIsOn(true);
    // Added after the toggle is switched on, so that this first change can't call Fold() before
    // Resize() has given the bar a height.
    _itemsToggle->onValueChanged.AddForever([this](bool) { Fold(); });
}

// Shows the kinds that this level can contain. Local lobbies also get those of kingdom levels, for testing.
void MainToolbox::Offer(const BuilderContext& visit) const {
    std::vector<std::string> names = NamesOfGroup("main");
    const auto add = [&names](std::string_view group) {
        std::ranges::move(NamesOfGroup(group), std::back_inserter(names));
    };
    if (visit.level->isLobby)
        add("lobby");
    // For example, a kingdom lobby without a file gets "main" and "lobby", and one with a file
    // gets "kingdom_level" as well.
    if (visit.level->isKingdom && (!visit.level->isLobby || !visit.file.empty()))
        add("kingdom_level");
    _toolbox->SetNames(std::move(names));
}

void MainToolbox::Use(const BuilderManager& manager, const KindPictures& pictures, IToolboxDelegate& delegate) {
    // An open popup was set up with the former manager and pictures, so it goes before they are
    // replaced.
    DismissFamilyPopup();
    _manager = &manager;
    _pictures = &pictures;
    _toolbox->delegate = &delegate;
    _toolbox->Use(manager, pictures);
}

bool MainToolbox::DisplayFamilyPopup(std::string_view entityName) {
    const auto family = LocalBuilderItemManager::GetFamilyBuilderGroup(entityName);
    // A family with a single item opens no popup. Asking for one still closes the popup of another
    // family.
    const bool hasFamily = family && family->builderItems.size() > 1;
    if (_popup && hasFamily && family->name == _familyName)
        return false;
    DismissFamilyPopup();
    if (!hasFamily)
        return false;
    _familyName = family->name;
    _openedBy = entityName;
    _popup = &GetComponent<Element>()->GetCanvas()->Make<EntityFamilyToolboxPopup>("builder_family", Owner().Parent());
    EntityToolbox& toolbox = _popup->Toolbox();
    toolbox.delegate = _toolbox->delegate;
    toolbox.marksFamilies = false;
    toolbox.SetCardSize(_cardSize, _cardGap);
    toolbox.SetNames(family->GetBuilderItemNames());
    toolbox.Use(*_manager, *_pictures);
    _popup->onSelectFamilyEntityItem.AddForever([this](EntityToolboxItem& item) {
        item.IsAvailable() ? _toolbox->delegate->TakeOut(item) : _toolbox->delegate->Refuse(item);
    });
    PlacePopup();
    return true;
}

void MainToolbox::DismissFamilyPopup() {
    if (_popup)
        GetScene().Destroy(_popup->Owner());
    _popup = nullptr;
    _familyName.clear();
}

// Only makes the popup invisible: the dragged card may belong to it, and must still get events.
void MainToolbox::HideFamilyPopup() const {
    if (!_popup)
        return;
    Element& popup = *_popup->GetComponent<Element>();
    popup.tint.a = 0;
    popup.isTouchable = false;
}

void MainToolbox::Resize(const Canvas& canvas) {
    constexpr float Padding = 10;
    const Screen& screen = canvas.GetScreen();
    const bool isUpright = screen.width < screen.height;
    _cardSize = isUpright ? Vector2{42, 52} : Vector2{60, 68};
    _cardGap = isUpright ? 5 : 4;
    // Two rows on an upright screen take 2 * 52 + 5 = 109 units, the single row otherwise 68.
    const float cards = isUpright ? 2 * _cardSize.y + _cardGap : _cardSize.y;
    const float unsafe = SafeArea::DeviceSafeArea(screen).y / canvas.PixelsPerUnit();
    Place& place = GetComponent<Element>()->EditPlace();
    place.padding.top = Padding;
    // The safe area is in pixels and has to be converted to canvas units. Without one, the padding
    // is 10 + 8 = 18, of which Fold() hides 8 below the edge.
    place.padding.bottom = Padding + RoundCorners + unsafe;
    place.height = cards + place.padding.Height();
    _toolbox->SetCardSize(_cardSize, _cardGap);
    // Has to come last, because it uses the new height. It also closes the popup, whose cards
    // still have the old size.
    Fold();
}

// Hides or shows the cards, depending on the toggle. The toggle itself stays visible.
void MainToolbox::Fold() {
    DismissFamilyPopup();
    Place& place = GetComponent<Element>()->EditPlace();
    // The margin is negative to push the bar down: by 8 while the cards are shown, by its whole
    // height when folded.
    place.margin.bottom = _itemsToggle->IsOn() ? -RoundCorners : -place.height;
}

void MainToolbox::UpdateAvailability() const {
    _toolbox->UpdateAvailability();
    if (_popup)
        _popup->Toolbox().UpdateAvailability();
}

void MainToolbox::ShowHand(std::string_view entityName) {
    if (_inHand == entityName)
        return;
    _inHand = entityName;
    if (entityName.empty())
        DismissFamilyPopup();
    const EntityToolboxItem* card = CardFor(entityName);
    // The card found may belong to another member of the family, which is then marked in its
    // place. The popup below marks the kind itself.
    _toolbox->SetChosen(card ? card->entityName : entityName);
    if (!_popup)
        return;
    _popup->selectedFamilyMemberName = entityName;
    _popup->Toolbox().SetChosen(entityName);
}

std::string_view MainToolbox::PointedName() const {
    const std::string_view name = _toolbox->PointedName();
    return name.empty() && _popup ? _popup->Toolbox().PointedName() : name;
}

// Returns the card of this kind, or else that of another kind in its family.
EntityToolboxItem* MainToolbox::CardFor(std::string_view entityName) const {
    if (EntityToolboxItem* card = _toolbox->GetToolboxItem(entityName))
        return card;
    const auto family = LocalBuilderItemManager::GetFamilyBuilderGroup(entityName);
    if (!family)
        return nullptr;
    for (const std::string& name : family->GetBuilderItemNames()) {
        if (EntityToolboxItem* card = _toolbox->GetToolboxItem(name))
            return card;
    }
    return nullptr;
}

void MainToolbox::LateUpdate() {
    if (_popup)
        PlacePopup();
}

// Centers the popup above its card, but keeps it on the screen.
void MainToolbox::PlacePopup() const {
    constexpr float Gap = 6;
    const EntityToolboxItem* card = CardFor(_openedBy);
    Element& popup = *_popup->GetComponent<Element>();
    const Rect bar = GetComponent<Element>()->RectOnCanvas();
    const float screen = popup.GetCanvas()->Root().Size().x;
    // Never wider than the screen, so that the upper limit of the clamp below can't fall under its
    // lower limit of 0.
    const float width = std::min(_popup->Toolbox().PreferredWidth(), screen);
    const float middle = card ? card->GetComponent<Element>()->MiddleOnCanvas().x : screen / 2;
    // On a screen 400 wide, a popup of 200 above a card at 350 would start at 250. It is moved to
    // 200, where its right edge meets that of the screen.
    const float left = std::clamp(middle - width / 2, 0.f, screen - width);
    const float bottom = bar.YMax() + Gap;
    const Place& place = popup.GetPlace();
    // This runs in every LateUpdate() while a popup is open, so the place is only edited if
    // something has moved.
    if (place.width == width && place.margin.left == left && place.margin.bottom == bottom)
        return;
    Place& edited = popup.EditPlace();
    edited.width = width;
    edited.margin.left = left;
    edited.margin.bottom = bottom;
}

} // namespace warren
