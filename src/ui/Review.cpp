/*
 * Finds layout problems by trying pages with sample content. Fill() opens the panels of a page and
 * fills its empty lists, dropdowns and labels, and FillList() calls it again for the rows.
 * FindFlaws() draws the canvas, gathers visible texts and controls through Collect(), and returns
 * one message per problem, beginning with the path of an element. Fill the page first, because
 * labels without text aren't collected.
 */
#include "ui/Review.h"

#include "core/Ancestors.h"
#include "ui/Canvas.h"
#include "ui/Control.h"
#include "ui/Dropdown.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/ScrollList.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/ScrollerFormNavigation.h"
#include "ui/panels/NotificationPanel.h"

#include <algorithm>

namespace warren {

namespace {

constexpr std::string_view Words = "NEXT_LEVEL";

constexpr float SmallestText = 0.7f; // as a fraction of the size in the style
constexpr float Slack = 1.5f;        // units by which elements may overlap

// A text or control that must be visible.
struct Part {
    const Element* element;
    // Only the visible part, after clipping. The element itself still gives the whole rect.
    Rect rect;
    bool isControl;
};

// Fills an empty label with a typical long text.
void FillText(Label& label) {
    const std::string& name = label.Owner().name;
    const SceneObject* parent = label.Owner().Parent();
    if (!label.Source().empty() || (parent && parent->name == "line")) // skips filled labels and those of text fields
        return;
    if (parent && parent->GetComponent<KeyBadge>())
        label.SetText("R");
    else if (name == "price")
        label.SetText("12345");
    else if (name == "description" || (parent && parent->GetComponent<NotificationPanel>()))
        label.SetTerm("Errors/NO_INTERNET");
    else
        label.SetTerm(Words);
}

void FillList(ScrollList& list) {
    constexpr size_t Rows = 12;
    if (list.Count() == 0)
        list.Show<CellView>("row", Rows, [](CellView& row, int) { Review::Fill(row.Owner()); });
}

std::string PathOf(const Element& element) {
    const Element* parent = element.Parent();
    const std::string& name = element.Owner().name;
    // The path leaves out the object with the canvas: a button in a page directly below it becomes
    // "page/button".
    return parent && !parent->GetComponent<Canvas>() ? PathOf(*parent) + "/" + name : name;
}

Rect Common(Rect one, Rect other) {
    const float x = std::max(one.x, other.x);
    const float y = std::max(one.y, other.y);
    // Rects that don't meet give a negative size: 0 to 10 and 15 to 20 have a common width of -5.
    // Callers compare the size with `Slack`, so this needs no special case.
    return {x, y, std::min(one.XMax(), other.XMax()) - x, std::min(one.YMax(), other.YMax()) - y};
}

bool IsWithin(Rect inner, Rect outer) {
    const Rect common = Common(inner, outer);
    // An element 100 units wide may stick out by 1, as 99 is at least 98.5, but not by 2.
    return common.width >= inner.width - Slack && common.height >= inner.height - Slack;
}

// Adds an element before its children, and siblings in their order; FindFlaws() relies on this to
// tell which of two parts lies on top. `seen` is a copy, so clipping narrows it only for this
// branch.
void Collect(const Element& element, Rect seen, std::vector<Part>& parts) {
    const Rect rect = element.RectOnCanvas();
    if (element.clips)
        seen = Common(seen, rect);
    // Also skips all descendants, because a transparent or clipped away element hides them too.
    if (element.tint.a <= 0 || seen.width <= Slack || seen.height <= Slack)
        return;
    const Label* label = element.GetComponent<Label>();
    const bool isControl = element.GetComponent<Control>();
    if (isControl || (label && !label->Shown().empty())) {
        const Rect visible = Common(rect, seen);
        if (visible.width > Slack && visible.height > Slack)
            parts.push_back({&element, visible, isControl});
    }
    element.ForEachChild([&](const Element& child) { Collect(child, seen, parts); });
}

bool IsScrolled(const Element& element) {
    for (const Element* above = element.Parent(); above; above = above->Parent()) {
        if (above->clips)
            return true;
    }
    return false;
}

// The area that the element must not leave: its card, or the screen. Scrolled content may be anywhere.
Rect BoundsOf(const Element& element, Rect screen) {
    // The climb starts at the element itself. If it meets an element with `isFree` before any card
    // or clipping parent, only the screen is the limit.
    for (const Element* above = &element; above && !above->GetPlace().isFree; above = above->Parent()) {
        const Element* parent = above->Parent();
        // An element always lies within its own rect, so scrolled content is never reported as
        // sticking out.
        if (parent && parent->clips)
            return element.RectOnCanvas();
        // A card in a scrolled area may lie partly off the screen, so there the card alone is the
        // limit.
        if (parent && parent->GetComponent<Picture>())
            return IsScrolled(*parent) ? parent->RectOnCanvas() : Common(parent->RectOnCanvas(), screen);
    }
    return screen;
}

// Whether keys can't scroll this area, because its form isn't a ScrollerFormNavigation.
bool IsUnreachableByKeys(const Scroll& scroll) {
    // A scroll area with no form above it isn't reported.
    const FormNavigation* form = Ancestors::Find<FormNavigation>(&scroll.Owner());
    return form && !dynamic_cast<const ScrollerFormNavigation*>(form);
}

} // namespace

void Review::Fill(SceneObject& page) {
    page.SetActive(true);
    // Toasts inside the page stay hidden, because they may cover parts of it.
    for (DisplayPanel* panel : page.GetComponentsInChildren<DisplayPanel>(true)) {
        // The page itself is displayed even if it is a notification.
        if (&panel->Owner() == &page || !dynamic_cast<NotificationPanel*>(panel))
            panel->Display({.slide = 0});
    }
    for (ScrollList* list : page.GetComponentsInChildren<ScrollList>(true))
        FillList(*list);
    for (Dropdown* dropdown : page.GetComponentsInChildren<Dropdown>(true)) {
        if (dropdown->Options().empty())
            dropdown->SetOptions({std::string(Words)});
    }
    // Labels that already have a source, such as those in rows filled by FillList(), keep it.
    for (Label* label : page.GetComponentsInChildren<Label>(true))
        FillText(*label);
    // The page must have an Element, as this isn't checked.
    Element& element = *page.GetComponent<Element>();
    if (element.GetPlace().isFree)
        element.EditPlace().margin = {}; // removes the margin, which depends on elements that are missing here
}

std::vector<std::string> Review::FindFlaws(Canvas& canvas) {
    DrawList drawn; // draws the canvas, because labels fit their text only when they are drawn
    canvas.Draw(drawn);
    const Rect screen = canvas.Root().RectOnCanvas();
    std::vector<Part> parts;
    Collect(canvas.Root(), screen, parts);

    std::vector<std::string> flaws;
    for (const Scroll* scroll : canvas.Owner().GetComponentsInChildren<Scroll>()) {
        if (IsUnreachableByKeys(*scroll))
            flaws.push_back(PathOf(*scroll->GetComponent<Element>()) + " needs a ScrollerFormNavigation above it");
    }
    for (const auto& [element, rect, isControl] : parts) {
        const Label* label = element->GetComponent<Label>();
        // A text shrunk to 0.6 of its size is reported, one at 0.8 isn't.
        if (label && label->ShrunkTo() < SmallestText)
            flaws.push_back(PathOf(*element) + " has no room for \"" + label->Shown() + "\"");
        // Compares the whole rect, because `rect` has already lost whatever was clipped.
        if (!IsWithin(element->RectOnCanvas(), BoundsOf(*element, screen)))
            flaws.push_back(PathOf(*element) + " sticks out");
    }
    for (size_t i = 0; i < parts.size(); ++i) {
        // Starts after `i`, so each pair is compared once and `j` is the part that was collected
        // later, the upper one in the message.
        for (size_t j = i + 1; j < parts.size(); ++j) {
            const Rect common = Common(parts[i].rect, parts[j].rect);
            // A control and the label inside it overlap on purpose.
            const bool belongTogether = Ancestors::Contain(&parts[j].element->Owner(), parts[i].element->Owner()) ||
                                        Ancestors::Contain(&parts[i].element->Owner(), parts[j].element->Owner());
            // Both sides must exceed the slack: a common area of 40 x 1 is ignored, one of 40 x 2
            // is reported.
            if (!belongTogether && common.width > Slack && common.height > Slack)
                flaws.push_back(PathOf(*parts[j].element) + " lies over " + PathOf(*parts[i].element));
        }
    }
    return flaws;
}

} // namespace warren
