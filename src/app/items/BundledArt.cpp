#include "app/items/BundledArt.h"

#include "app/items/BundledPictures.h"
#include "backend/Worker.h"
#include "backend/bundles/RemoteBundleManager.h"
#include "core/Logger.h"
#include "engine/graphics/SpriteCache.h"

#include <utility>

namespace warren {

namespace {

constexpr std::string_view Tag = "BundledArt";

std::string FileOf(std::string_view name) {
    return std::string(name) + ".json";
}

void Report(const std::string& asset, const std::string& problem) {
    Logger::Error(Tag, "Failed to load asset " + asset + ": " + problem);
}

// None of these tasks belongs to the BundledArt: an answer may arrive after it is gone. The pictures stay.

Task<const SpriteAtlas*> TakePictures(SpriteCache& sprites, BundledAsset asset) {
    using Pictures = Result<SpriteAtlas>;
    Pictures pictures = co_await Worker::Instance().Run<Pictures>([asset] { return ReadBundledPictures(asset); });
    if (!pictures) {
        Report(asset.name, pictures.Error());
        co_return nullptr;
    }
    pictures->path = "bundles/" + asset.name.substr(0, asset.name.rfind('.'));
    // The sides of a figure ask at the same time.
    const SpriteAtlas* already = sprites.GetSpriteAtlas(pictures->path);
    co_return already ? already : &sprites.Add(std::move(*pictures));
}

Task<bool> FetchPictures(SpriteCache& sprites, std::shared_ptr<RemoteBundleManager> bundles, std::string name,
                         std::function<void(const SpriteAtlas*)> onLoaded) {
    const auto asset = co_await bundles->LoadAsset(FileOf(name));
    const SpriteAtlas* pictures = asset ? co_await TakePictures(sprites, *asset) : nullptr;
    onLoaded(pictures);
    co_return pictures != nullptr;
}

Task<bool> FetchEffect(std::shared_ptr<RemoteBundleManager> bundles, std::string name,
                       std::function<void(const std::optional<RingEffect>&)> onLoaded) {
    std::optional<RingEffect> effect;
    if (const auto asset = co_await bundles->LoadAsset(FileOf(name))) {
        if (Result<RingEffect> read = LocalArt::ReadEffect(asset->Text())) {
            effect = std::move(*read);
        } else {
            Report(name, read.Error());
        }
    }
    onLoaded(effect);
    co_return effect.has_value();
}

} // namespace

BundledArt::BundledArt(SpriteCache& sprites, std::shared_ptr<RemoteBundleManager> bundles)
    : _sprites(sprites), _own(sprites), _bundles(std::move(bundles)) {}

void BundledArt::LoadPictures(std::string_view name, std::function<void(const SpriteAtlas*)> onLoaded) {
    if (_sprites.GetSpriteAtlas("bundles/" + std::string(name)))
        _own.LoadPictures(name, std::move(onLoaded));
    else
        (void)FetchPictures(_sprites, _bundles, std::string(name), std::move(onLoaded));
}

void BundledArt::LoadEffect(std::string_view name, std::function<void(const std::optional<RingEffect>&)> onLoaded) {
    _own.LoadEffect(name, [&](const std::optional<RingEffect>& effect) {
        if (effect)
            onLoaded(effect);
        else
            (void)FetchEffect(_bundles, std::string(name), std::move(onLoaded));
    });
}

} // namespace warren
