/*
 * Finds art first among what is already loaded and otherwise in bundles. Pictures and effects are
 * fetched on request: the asset is loaded, read, added to the shared Media and passed to the
 * callback, with null or an empty optional if that fails. Update downloads bundles and, the first
 * time, also replaces characters. The coroutines can outlive the object, so they keep a weak
 * pointer to it and check that after waiting, before they touch a member.
 */
#include "shell/art/BundledArt.h"

#include "backend/Worker.h"
#include "backend/bundles/RemoteBundleManager.h"
#include "core/Logger.h"
#include "presentation/Media.h"
#include "shell/art/BundledPictures.h"

#include <utility>
#include <vector>

namespace warren {

namespace {

constexpr std::string_view Tag = "BundledArt";
constexpr std::string_view PicturesEnding = "_Atlas.json";
constexpr std::string_view FigureEnding = "_SkeletonData.json";

std::string FileOf(std::string_view name) {
    return std::string(name) + ".json";
}

void Report(const std::string& asset, const std::string& problem) {
    Logger::Error(Tag, "Failed to load asset " + asset + ": " + problem);
}

} // namespace

BundledArt::BundledArt(Media& media, const std::filesystem::path& folder)
    : _media(media), _own(media.Sprites()), _bundles(std::make_shared<RemoteBundleManager>(folder)) {}

void BundledArt::LoadPictures(std::string_view name, std::function<void(const SpriteAtlas*)> onLoaded) {
    // TakePictures registers its atlases under the same "bundles/" path, so a skin that was
    // fetched once is found here the next time and isn't read again.
    if (_media.Sprites().GetSpriteAtlas("bundles/" + std::string(name)))
        _own.LoadPictures(name, std::move(onLoaded));
    else
        (void)FetchPictures(std::string(name), std::move(onLoaded));
}

void BundledArt::LoadEffect(std::string_view name, std::function<void(const std::optional<RingEffect>&)> onLoaded) {
    // The lambda holds `name` and `onLoaded` by reference, so it relies on LocalArt calling it
    // before LoadEffect returns. FetchEffect then gets its own copies, because it continues after
    // this call.
    _own.LoadEffect(name, [&](const std::optional<RingEffect>& effect) {
        if (effect)
            onLoaded(effect);
        else
            (void)FetchEffect(std::string(name), std::move(onLoaded));
    });
}

// Takes the asset by value, so that it stays alive in the coroutine while the worker reads it. The
// slow decoding runs on the worker, but the sprites are added to Media after the wait.
Task<const SpriteAtlas*> BundledArt::TakePictures(BundledAsset asset) {
    using Pictures = Result<SpriteAtlas>;
    const std::weak_ptr<BundledArt> self = _self;
    Pictures pictures = co_await Worker::Instance().Run<Pictures>([asset] { return ReadBundledPictures(asset); });
    if (self.expired())
        co_return nullptr;
    if (!pictures) {
        Report(asset.name, pictures.Error());
        co_return nullptr;
    }
    // The ending is cut off, so "rabbit_sunny_Atlas.json" becomes "bundles/rabbit_sunny_Atlas",
    // the path that LoadPictures looks up.
    pictures->path = "bundles/" + asset.name.substr(0, asset.name.rfind('.'));
    // Checks again, because another view of the same character may have loaded the sprites during the wait.
    const SpriteAtlas* already = _media.Sprites().GetSpriteAtlas(pictures->path);
    co_return already ? already : &_media.Sprites().Add(std::move(*pictures));
}

Task<bool> BundledArt::FetchPictures(std::string name, std::function<void(const SpriteAtlas*)> onLoaded) {
    const std::weak_ptr<BundledArt> self = _self;
    const auto asset = co_await _bundles->LoadAsset(FileOf(name));
    const SpriteAtlas* pictures = asset && !self.expired() ? co_await TakePictures(*asset) : nullptr;
    // If this object is gone, the callback isn't called at all. If only the pictures are missing,
    // it gets null.
    if (!self.expired())
        onLoaded(pictures);
    co_return pictures != nullptr;
}

Task<bool> BundledArt::FetchEffect(std::string name, std::function<void(const std::optional<RingEffect>&)> onLoaded) {
    const std::weak_ptr<BundledArt> self = _self;
    const auto asset = co_await _bundles->LoadAsset(FileOf(name));
    if (self.expired())
        co_return false;
    std::optional<RingEffect> effect;
    if (asset) {
        if (Result<RingEffect> read = LocalArt::ReadEffect(asset->Text())) {
            // Particles are added before `onLoaded` runs, so that the effect's receiver can
            // already find them by name.
            TakeParticles(*asset, read->particles);
            effect = std::move(*read);
        } else {
            Report(name, read.Error());
        }
    }
    onLoaded(effect);
    co_return effect.has_value();
}

// Adds the particles of an effect, if the bundle contains them.
void BundledArt::TakeParticles(const BundledAsset& asset, const std::string& name) const {
    const std::string* json = asset.bundle->Find("particles/" + FileOf(name));
    // Particles that are already known under this name stay as they are; a bundle doesn't replace
    // them.
    if (!json || _media.Particles().Find(name))
        return;
    if (const auto failure = _media.Particles().Add(name, *json, _media.Sprites()))
        Report(name, failure->message);
}

Event<int>& BundledArt::OnUpdateProgress() const {
    return _bundles->onBundleUpdateProgress;
}

Task<bool> BundledArt::Update(const std::string& url, const std::string& backupUrl) {
    const std::weak_ptr<BundledArt> self = _self;
    // A second owner keeps the manager alive until the downloads end, even if this object is
    // destroyed meanwhile.
    const std::shared_ptr<RemoteBundleManager> bundles = _bundles;
    if (bundles->cdnURL.empty()) {
        bundles->cdnURL = url;
        bundles->cdnBackupURL = backupUrl;
    }
    // The second pass runs only if the first returns false, and then its result counts.
    const bool isComplete = co_await bundles->UpdateAll(true) || co_await bundles->UpdateAll(false);
    // The flag is set before the wait, so a second Update that arrives while characters are
    // loading doesn't load them again. Characters are loaded even if the update is incomplete.
    if (!self.expired() && !std::exchange(_hasLoadedRigs, true))
        co_await LoadRigs();
    co_return isComplete;
}

// Loads sprites first, because the characters need them.
Task<bool> BundledArt::LoadRigs() {
    const std::weak_ptr<BundledArt> self = _self;
    const std::vector<BundledAsset> assets = _bundles->BaseAssets();
    for (const BundledAsset& asset : assets) {
        if (!self.expired() && asset.name.ends_with(PicturesEnding))
            co_await TakePictures(asset);
    }
    for (const BundledAsset& asset : assets) {
        if (!self.expired() && asset.name.ends_with(FigureEnding))
            LoadRig(asset);
    }
    co_return true;
}

void BundledArt::LoadRig(const BundledAsset& asset) const {
    const std::string name = asset.name.substr(0, asset.name.size() - FigureEnding.size());
    // A character that can't be parsed is reported, and the one in Media remains.
    if (Result<RigData> figure = RigData::Parse(name, asset.Text(), _media.Sprites()))
        _media.ReplaceRig(std::move(*figure));
    else
        Report(asset.name, figure.Error());
}

} // namespace warren
