/*
 * Supplies pictures and effects on request, with bundles as the fallback, and swaps in figures
 * from the base bundles. A request that the local art doesn't serve starts a coroutine that loads
 * a JSON asset, reads it, adds what it finds to the shared media and then calls the callback, with
 * null or an empty optional on failure. Update() brings the bundles up to date, and its first run
 * also replaces the figures.
 */
#include "app/items/BundledArt.h"

#include "app/items/BundledPictures.h"
#include "backend/Worker.h"
#include "backend/bundles/RemoteBundleManager.h"
#include "core/Logger.h"
#include "presentation/Media.h"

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

Task<const SpriteAtlas*> TakePictures(Media& media, BundledAsset asset) {
    using Pictures = Result<SpriteAtlas>;
    // The worker reads its own copy of the asset, and the media is touched only after the await.
    Pictures pictures = co_await Worker::Instance().Run<Pictures>([asset] { return ReadBundledPictures(asset); });
    if (!pictures) {
        Report(asset.name, pictures.Error());
        co_return nullptr;
    }
    // The key drops the extension, so hat.json is stored as bundles/hat, the path that
    // LoadPictures() looks for.
    pictures->path = "bundles/" + asset.name.substr(0, asset.name.rfind('.'));
    // The sides of a figure ask at the same time.
    const SpriteAtlas* already = media.Sprites().GetSpriteAtlas(pictures->path);
    // If another request for the same atlas finished during the await, its atlas is used and this
    // one is dropped, so pointers already handed out stay the current ones.
    co_return already ? already : &media.Sprites().Add(std::move(*pictures));
}

// The manager, the name and the callback are held by value, because the caller doesn't wait: the
// manager stays alive until the coroutine ends, even if the BundledArt is gone by then.
Task<bool> FetchPictures(Media& media, std::shared_ptr<RemoteBundleManager> bundles, std::string name,
                         std::function<void(const SpriteAtlas*)> onLoaded) {
    const auto asset = co_await bundles->LoadAsset(FileOf(name));
    const SpriteAtlas* pictures = asset ? co_await TakePictures(media, *asset) : nullptr;
    onLoaded(pictures);
    co_return pictures != nullptr;
}

// The particles of an effect may come with it.
void TakeParticles(Media& media, const BundledAsset& asset, const std::string& name) {
    const std::string* json = asset.bundle->Find("particles/" + FileOf(name));
    // Particles already known under this name are kept, and an effect without a particle file is
    // no error.
    if (!json || media.Particles().Find(name))
        return;
    if (const auto failure = media.Particles().Add(name, *json, media.Sprites()))
        Report(name, failure->message);
}

Task<bool> FetchEffect(Media& media, std::shared_ptr<RemoteBundleManager> bundles, std::string name,
                       std::function<void(const std::optional<RingEffect>&)> onLoaded) {
    std::optional<RingEffect> effect;
    if (const auto asset = co_await bundles->LoadAsset(FileOf(name))) {
        if (Result<RingEffect> read = LocalArt::ReadEffect(asset->Text())) {
            // The particles go in before the callback runs, so that whoever receives the effect
            // can already find them by name.
            TakeParticles(media, *asset, read->particles);
            effect = std::move(*read);
        } else {
            Report(name, read.Error());
        }
    }
    onLoaded(effect);
    co_return effect.has_value();
}

void TakeFigure(Media& media, const BundledAsset& asset) {
    const std::string name = asset.name.substr(0, asset.name.size() - FigureEnding.size());
    if (Result<RigData> figure = RigData::Parse(name, asset.Text(), media.Sprites()))
        media.ReplaceRig(std::move(*figure));
    else
        Report(asset.name, figure.Error());
}

} // namespace

BundledArt::BundledArt(Media& media, const std::filesystem::path& folder)
    : _media(media), _own(media.Sprites()), _bundles(std::make_shared<RemoteBundleManager>(folder)) {}

void BundledArt::LoadPictures(std::string_view name, std::function<void(const SpriteAtlas*)> onLoaded) {
    if (_media.Sprites().GetSpriteAtlas("bundles/" + std::string(name)))
        _own.LoadPictures(name, std::move(onLoaded));
    else
        (void)FetchPictures(_media, _bundles, std::string(name), std::move(onLoaded));
}

void BundledArt::LoadEffect(std::string_view name, std::function<void(const std::optional<RingEffect>&)> onLoaded) {
    _own.LoadEffect(name, [&](const std::optional<RingEffect>& effect) {
        if (effect)
            onLoaded(effect);
        else
            (void)FetchEffect(_media, _bundles, std::string(name), std::move(onLoaded));
    });
}

void BundledArt::FetchFrom(std::string url, std::string backupUrl) {
    if (!_bundles->cdnURL.empty())
        return;
    _bundles->cdnURL = std::move(url);
    _bundles->cdnBackupURL = std::move(backupUrl);
}

Event<int>& BundledArt::OnUpdateProgress() {
    return _bundles->onBundleUpdateProgress;
}

Task<bool> BundledArt::Update(bool useCache) {
    const bool isComplete = co_await _bundles->UpdateAll(useCache);
    // The flag is raised before the await, so an overlapping Update() doesn't take the figures
    // again. This step runs whatever UpdateAll() returned, and the result speaks only for the
    // bundles.
    if (!std::exchange(_hasFigures, true))
        co_await TakeFigures();
    co_return isComplete;
}

// Their pictures come first.
Task<bool> BundledArt::TakeFigures() {
    const std::vector<BundledAsset> assets = _bundles->BaseAssets();
    for (const BundledAsset& asset : assets) {
        if (asset.name.ends_with(PicturesEnding))
            co_await TakePictures(_media, asset);
    }
    // A figure is parsed against the loaded sprites, so this pass starts only when the atlases of
    // the first pass are in, whatever order the assets come in. An atlas that fails is logged and
    // doesn't stop the rest.
    for (const BundledAsset& asset : assets) {
        if (asset.name.ends_with(FigureEnding))
            TakeFigure(_media, asset);
    }
    co_return true;
}

} // namespace warren
