/*
 * Animates gained items as up to 16 pictures that fly into a badge of the inventory header.
 * Begin() announces the whole amount to the badge and divides it among the pieces. Update() then
 * advances the time and hands each piece's worth to the badge as it lands, while Draw() derives
 * the positions from the same time. When all have landed, the object destroys itself, and End()
 * settles what is left and runs the completion.
 */
#include "app/items/CurrencyFlight.h"

#include "app/items/InventoryHeader.h"
#include "backend/records/Item.h"
#include "core/SharedRandom.h"
#include "engine/Scene.h"
#include "engine/SceneObject.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Picture.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

constexpr int32_t MostPieces = 16;
constexpr float FlightSeconds = 0.65f;
constexpr float SecondsBetween = 0.05f;
constexpr float Size = 24;

} // namespace

void CurrencyFlight::Begin(std::string_view itemClass, int32_t amount, Vector2 from, InventoryHeaderBadge& badge,
                           std::function<void()> completion) {
    _picture = Child<Picture>(badge, "icon").GetSprite();
    _sound = itemClass == ItemClass::Gold  ? "gold_pickup"
             : itemClass == ItemClass::Gem ? "gem_pickup"
                                           : "generic_pickup";
    _from = from;
    _badge = &badge;
    _amount = amount;
    _completion = std::move(completion);
    badge.Await(amount);
    const int32_t count = std::min(amount, MostPieces);
    for (int32_t i = 0; i < count; ++i) {
        // Differences of rounded running totals, so that the worths add up to exactly the awaited
        // amount. With 40 items in 16 pieces the totals run 2, 5, 7, 10 and so on up to 40, which
        // gives worths of 2, 3, 2, 3. The product is 64 bits wide so that large amounts don't
        // overflow.
        const int64_t worth = int64_t{amount} * (i + 1) / count - int64_t{amount} * i / count;
        _pieces.push_back({static_cast<int32_t>(worth),
                           SecondsBetween * static_cast<float>(i),
                           {SharedRandom::Between(-70, 70), SharedRandom::Between(-60, 10)}});
    }
}

float CurrencyFlight::ProgressOf(const Piece& piece) const {
    return std::clamp((_time - piece.delay) / FlightSeconds, 0.f, 1.f);
}

void CurrencyFlight::Arrive(Piece& piece) {
    // Set even without a badge, so that the flight can still finish after the badge is gone.
    piece.hasArrived = true;
    if (!_badge)
        return;
    _badge->OnArrived(piece.worth);
    if (&piece == &_pieces.front() || &piece == &_pieces.back())
        _badge->Burst();
    if (const auto& play = MediaOf(*this).playSound)
        play(_sound);
}

void CurrencyFlight::Update() {
    _time += GetScene().clock.unscaledDelta;
    for (Piece& piece : _pieces) {
        if (!piece.hasArrived && ProgressOf(piece) >= 1)
            Arrive(piece);
    }
    if (!std::ranges::all_of(_pieces, &Piece::hasArrived))
        return;
    if (_badge && _badge->IsActiveAndEnabled())
        _badge->DisplayChangeCount(_amount);
    GetScene().Destroy(Owner());
}

// Ends the flight: the badge counts the items that haven't arrived yet, and the completion runs. Also used if the
// interface is closed before the last item arrives.
void CurrencyFlight::End() {
    for (Piece& piece : _pieces) {
        if (!piece.hasArrived && _badge)
            _badge->OnArrived(piece.worth);
    }
    _pieces.clear();
    // The field is emptied before the call, so the completion can't run twice.
    if (const auto completion = std::exchange(_completion, nullptr))
        completion();
}

void CurrencyFlight::Draw(const Painter& painter) {
    if (!_badge || !_picture)
        return;
    const Rect badge = _badge->GetComponent<Element>()->RectOnCanvas();
    const Vector2 to = {badge.x + badge.height / 2, badge.y + badge.height / 2};
    for (const Piece& piece : _pieces) {
        const float progress = ProgressOf(piece);
        if (piece.hasArrived || progress <= 0)
            continue;
        // Starts slowly, in a random direction, and speeds up towards the badge.
        const float share = progress * progress;
        // The bend is zero at both ends and full halfway: at progress 0.5 a piece has covered a
        // quarter of the straight way and is off it by the whole bend.
        const Vector2 bend = piece.bend * (4 * progress * (1 - progress));
        Painter piecePainter = painter;
        piecePainter.place =
            painter.place * Transform2D::Of(_from + (to - _from) * share + bend - Vector2{Size / 2, Size / 2});
        piecePainter.size = {Size, Size};
        Picture::DrawFitted(*_picture, piecePainter, White);
    }
}

} // namespace warren
