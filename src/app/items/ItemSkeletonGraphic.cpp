/*
 * Shows an item as an animated rig, with the particle effects of a ring. Configure() picks the rig
 * and starts the idle animation, then asks for skin, glow and effects, which may arrive later;
 * each answer carries the number of its request and is dropped if another Configure() came in
 * between. Update() moves the animation and then the effects that follow its bones, and Draw()
 * fits the result into the element. The ring preview is built on top of this as a cycle of
 * animations that start one another by their completion callbacks.
 */
#include "app/items/ItemSkeletonGraphic.h"

#include "app/items/RarityExtensions.h"
#include "backend/items/RemoteItemManager.h"
#include "core/Logger.h"
#include "core/SharedRandom.h"
#include "core/SkeletonAnimationExtensions.h"
#include "presentation/SkeletonInfo.h"
#include "shell/App.h"
#include "shell/Program.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/RigPicture.h"

#include <algorithm>
#include <array>

namespace warren {

namespace {

constexpr int Track = 0;
// Blinking has its own track, so that it can play while the body's animation goes on.
constexpr int BlinkTrack = 3;

// Bounds of an idle figure, in tiles around the centre of its own tile. Those of rabbits leave space for ears and tall
// hats.
constexpr Rect RabbitBounds = {-0.5f, -0.38f, 1, 1.36f};
constexpr Rect ThingBounds = {-0.46f, -0.44f, 0.92f, 0.92f};
// Bounds of gold, gems, hints and slow time, which are drawn smaller.
constexpr Rect PurseBounds = {-0.35f, -0.34f, 0.7f, 0.7f};

Rect BoundsOf(std::string_view itemClass) {
    constexpr std::array InPurse = {ItemClass::Gold, ItemClass::Gem, ItemClass::Hint, ItemClass::SlowTime};
    if (itemClass == ItemClass::Rabbit)
        return RabbitBounds;
    return std::ranges::count(InPurse, itemClass) > 0 ? PurseBounds : ThingBounds;
}

// Items without a rig look like a present. Gold and gems have other rigs here than in a level.
const RigData* FindRig(Media& media, const std::string& itemClass, std::string_view direction) {
    // Only rabbits have a rig for each direction; its name is the class, an underscore and the
    // direction, as in "_side".
    const RigData* rig = media.GetRig(itemClass == ItemClass::Rabbit ? itemClass + "_" + std::string(direction)
                                      : itemClass == ItemClass::Gold ? "money"
                                      : itemClass == ItemClass::Gem  ? "gems"
                                                                     : itemClass);
    // Can still be null if the present is missing too, so callers must check.
    return rig ? rig : media.GetRig("reward");
}

Direction DirectionOf(std::string_view side) {
    if (side == "side")
        return Direction::East;
    // "front" and any unknown side count as South.
    return side == "back" ? Direction::North : Direction::South;
}

} // namespace

ItemSkeletonGraphic& ItemSkeletonGraphic::In(const Component& screen, std::string_view path) {
    SceneObject& place = Child<Element>(screen, path).Owner();
    // Hides the template's example picture, which is only there for previews.
    if (auto* example = place.GetComponent<RigPicture>())
        example->SetEnabled(false);
    auto* graphic = place.GetComponent<ItemSkeletonGraphic>();
    return graphic ? *graphic : place.AddComponent<ItemSkeletonGraphic>();
}

void ItemSkeletonGraphic::Configure(const ItemInfo& item, std::string_view direction) {
    // If item A is request 1 and item B request 2, a skin for A that arrives late carries 1 and is
    // ignored.
    ++_request;
    // Effects of the previous item would otherwise go on beside the new one until others are
    // loaded.
    _idle.isShown = _burst.isShown = false;
    _item = item;
    // The class is filled in before the skin, because the default skin depends on it.
    if (_item.itemClass.empty())
        _item.itemClass = ItemClass::Rabbit;
    if (_item.skinName.empty())
        _item.skinName = DefaultItem(_item.itemClass).skinName;
    ShowFigure(direction);
    // The steps below use the rig without a check of their own.
    if (!_rig)
        return;
    WearSkin();
    TintGlow();
    if (_item.itemClass == ItemClass::Rabbit && _item.equippedRing)
        DisplayRingIdleParticle(*_item.equippedRing);
}

Media& ItemSkeletonGraphic::GameMedia() const {
    return AppOf(*this).GetProgram().GetMedia();
}

void ItemSkeletonGraphic::ShowFigure(std::string_view direction) {
    _direction = direction;
    const RigData* data = FindRig(GameMedia(), _item.itemClass, direction);
    if (!data) {
        _rig.reset();
        return;
    }
    // Items that share rig data keep the rig and just change skin and animation. Other data needs
    // a new rig and a new RigPlay, as both are made for one set of data.
    if (!_rig || &_rig->Data() != data) {
        _rig.emplace(*data);
        _play = std::make_unique<RigPlay>(*data);
    }
    PlayIdleAnimation();
    // Starts at a random time, so that neighbours don't move in sync.
    if (const auto entry = _play->state.Current(Track))
        entry->SetTime(SharedRandom::Between(0, entry->Duration()));
    // Replaces the mix that PlayIdleAnimation() has just begun, so that the new item takes its
    // pose at once instead of blending from the old one.
    _rig->BeginMix(0);
    _untilBlink = SharedRandom::Between(0, 4);
}

void ItemSkeletonGraphic::WearSkin() {
    // Worn until the item's own skin arrives. It also takes off the skin of the previous item if
    // the rig was kept.
    _rig->SetSkin("default");
    GameMedia().skins.GetSkinAsync(*GameMedia().remoteArt, _rig->Data(), _item.skinName, "",
                                   [self = Ref(this), request = _request](const RigSkin& skin) {
                                       // Only Configure() changes the rig, and it raises _request
                                       // first. An equal number therefore means that this is still
                                       // the rig the skin was requested for.
                                       if (self && self->_request == request)
                                           self->_rig->SetSkin(skin);
                                   });
}

void ItemSkeletonGraphic::TintGlow() {
    const int glow = _rig->Data().FindSlot("glow");
    // Transparent until the rarity is known, and for good on anything but a ring. This also
    // removes the glow of an earlier ring.
    _rig->Tint(glow, {1, 1, 1, 0});
    if (_item.itemClass != ItemClass::Ring || glow < 0)
        return;
    // The test in the callback relies on Rarity being ordered from the lowest to the highest.
    RemoteItemManager::GetItemRarity(_item.itemClass, _item.skinName, this, [this, request = _request, glow](Rarity r) {
        // Common and uncommon rings don't glow: their grey would look like a stain.
        if (_request == request && r > Rarity::Uncommon)
            _rig->Tint(glow, RarityExtensions::ToColor(r, MediaOf(*this).palette));
    });
}

void ItemSkeletonGraphic::PlayIdleAnimation() {
    // Starts itself again whenever an idle ends, with a new random choice, instead of looping a
    // single animation.
    const auto entry = PlayIdle(DirectionOf(_direction), [this] { PlayIdleAnimation(); });
    _rig->BeginMix(entry ? entry->mixDuration : 0);
}

void ItemSkeletonGraphic::Blink() {
    // Set before the early return, because an item that can't blink would otherwise try again in
    // every frame.
    _untilBlink = SharedRandom::Between(2, 4);
    const RigAnimation* blink = SkeletonInfo::RandomAnimationVariation(
        _rig->Data(), "close_eyes", DirectionOf(_direction), SharedRandom::Generator());
    if (!blink || _item.itemClass != ItemClass::Rabbit)
        return;
    // Clears the track after one blink, so that the body's animation controls the eyes again.
    AnimationStateExtensions::SetAnimation(_play->state, BlinkTrack, blink->name,
                                           [this] { _play->state.ClearTrack(BlinkTrack); });
}

void ItemSkeletonGraphic::Play(std::string_view animation) {
    if (_play && _play->state.SetAnimation(Track, animation, true))
        _rig->BeginMix(0);
}

std::shared_ptr<TrackEntry> ItemSkeletonGraphic::PlayOnce(std::string_view animation,
                                                          std::function<void()> onComplete) {
    if (!_play)
        return nullptr;
    // Uses the idle's track, and nothing here brings the idle back; a caller that wants it starts
    // it in onComplete, as the ring preview does.
    auto entry = AnimationStateExtensions::SetAnimation(_play->state, Track, animation, std::move(onComplete));
    if (entry)
        _rig->BeginMix(0);
    return entry;
}

std::shared_ptr<TrackEntry> ItemSkeletonGraphic::PlayIdle(Direction direction, std::function<void()> onComplete) {
    return _play ? warren::PlayIdleAnimation(_play->state, _rig->Data(), direction, SharedRandom::Generator(),
                                             std::move(onComplete))
                 : nullptr;
}

void ItemSkeletonGraphic::LoadEffect(const ItemInfo& ring, std::string_view moment, Effect& effect) {
    // The skin "moon" and the moment "idle" give "ring_moon_particle_idle".
    const std::string name = "ring_" + ring.skinName + "_particle_" + std::string(moment);
    GameMedia().remoteArt->LoadEffect(
        name, [self = Ref(this), request = _request, &effect](const std::optional<RingEffect>& loaded) {
            // `effect` refers to a member of this graphic, so it may be used only after self has
            // been found alive.
            if (!self || self->_request != request || !loaded)
                return;
            const ParticleTemplate* found = self->GameMedia().Particles().Find(loaded->particles);
            if (!found)
                return;
            // Changes a copy, because the template belongs to the media and serves others too.
            ParticleTemplate particles = *found;
            for (ParticleEmitter& emitter : particles.emitters)
                emitter.isAdditive = false; // additive particles look like white stains on a light card
            effect.description = *loaded;
            effect.isShown = true;
            effect.particles.Play(particles, SharedRandom::Generator());
            const CanvasMedia& media = MediaOf(*self);
            // Both may be empty: a canvas without a sound function, or an effect without a clip.
            if (media.playSound && !loaded->audioClip.empty())
                media.playSound(loaded->audioClip);
        });
}

void ItemSkeletonGraphic::DisplayRingIdleParticle(const ItemInfo& ring) {
    LoadEffect(ring, "idle", _idle);
}

void ItemSkeletonGraphic::DisplayRingBurstParticle(const ItemInfo& ring) {
    // The idle effect gives way to the burst, and stays hidden until DisplayRingIdleParticle()
    // loads it again.
    _idle.isShown = false;
    LoadEffect(ring, "burst", _burst);
}

void ItemSkeletonGraphic::DisplayRingPreview(const ItemInfo& rabbit, const ItemInfo& ring) {
    if (ring.itemClass != ItemClass::Ring) {
        LogWarning(*this, "Attempting to display ring preview for non-ring object");
        return;
    }
    // The ring goes on a copy, so that the caller's rabbit, which may be the player's own record,
    // stays as it is.
    ItemInfo wearer = rabbit;
    wearer.equippedRing = std::make_shared<ItemInfo>(ring);
    // The preview's animations all face south, which is the "front" rig.
    Configure(wearer, "front");
    if (_rig)
        PlayRingPreviewAnimations();
}

void ItemSkeletonGraphic::PlayRingPreviewAnimations() {
    // From the second round on, the idle effect is still shown from the round before.
    _idle.isShown = false;
    const auto entry = PlayOnce("spawn_portal_south", [this] {
        DisplayRingIdleParticle(*_item.equippedRing);
        IdleInPreview(2);
    });
    if (!entry)
        return;
    // Waits for the event, so that the burst comes when the rabbit leaves the portal and not when
    // the animation starts.
    entry->onEvent.AddForever([this](TrackEntry&, const AnimationEvent& event) {
        if (event.name == "portal_exit")
            DisplayRingBurstParticle(*_item.equippedRing);
    });
}

void ItemSkeletonGraphic::IdleInPreview(int rounds) {
    if (rounds == 0) {
        PlayRingPreviewAnimations();
        return;
    }
    // Counts down by callbacks: 2 plays an idle, 1 plays another, and 0 starts the portal again.
    PlayIdle(Direction::South, [this, rounds] { IdleInPreview(rounds - 1); });
}

void ItemSkeletonGraphic::UpdateParticleBoneFollower(Effect& effect) const {
    const int bone = _rig->Data().FindBoneIndex(effect.description.boneToFollow);
    // An effect whose bone isn't in the rig stays at the figure's origin.
    effect.particles.position = bone < 0 ? Vector2() : _rig->BonePlace(bone).position;
}

void ItemSkeletonGraphic::Update() {
    if (!_rig)
        return;
    // Unscaled time keeps the interface moving at its own speed when the game's clock is slowed or
    // stopped.
    const float seconds = GetScene().clock.unscaledDelta;
    _untilBlink -= seconds;
    if (_untilBlink <= 0)
        Blink();
    _play->state.Update(seconds);
    _rig->AdvanceMix(seconds);
    // The pose is built anew in each frame; parts that the current animations don't move would
    // otherwise keep their place from an earlier one.
    _rig->SetToSetUpPose();
    _rig->Apply(_play->state);
    for (Effect* effect : {&_idle, &_burst}) {
        if (effect->isShown) {
            // Follows the bone after the pose is applied, or the effect would lag a frame behind.
            UpdateParticleBoneFollower(*effect);
            effect->particles.Advance(seconds);
        }
    }
}

void ItemSkeletonGraphic::DrawEffects(const Painter& painter, const Transform2D& place, bool areInFront) {
    for (Effect* effect : {&_idle, &_burst}) {
        // A sortFudge of 0 or more is drawn in front of the figure, a negative one behind it.
        // Draw() calls this once for either side, so a shown effect is drawn exactly once.
        if (!effect->isShown || (effect->description.sortFudge >= 0) != areInFront)
            continue;
        effect->particles.SetColor(_rig->color);
        effect->particles.Draw(painter.list, painter.order, place);
    }
}

void ItemSkeletonGraphic::Draw(const Painter& painter) {
    if (!_rig)
        return;
    const Rect bounds = BoundsOf(_item.itemClass);
    // The smaller ratio makes the whole figure fit: a rabbit in an element of 200 by 136 has 200 /
    // 1 and 136 / 1.36, so the scale is 100.
    const float scale = std::min(painter.size.x / bounds.width, painter.size.y / bounds.height);
    const Vector2 middle = {bounds.x + bounds.width / 2, bounds.y + bounds.height / 2};
    // Puts the centre of the bounds, not that of the tile, in the middle of the element. For a
    // rabbit it is at (0, 0.3), so a scale of 100 moves the figure by -30 vertically.
    const Transform2D place = painter.Middle() * Transform2D::Of(middle * -scale, 0, {scale, scale});
    // Comes before DrawEffects(), which takes the particles' colour from the rig.
    _rig->color = GetColor() * painter.tint;
    DrawEffects(painter, place, false);
    _rig->Draw(painter.list, place, painter.order);
    DrawEffects(painter, place, true);
}

} // namespace warren
