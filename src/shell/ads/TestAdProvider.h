#pragma once

#include "backend/ads/IAdProvider.h"

namespace warren {

class Canvas;

// A placeholder for an advertisement, in development builds. It closes by itself after 5 seconds, or earlier if the
// player closes it.
class TestAdProvider final : public IAdProvider {
public:
    explicit TestAdProvider(Canvas& canvas) : _canvas(canvas) {}

    std::string_view ProviderId() const override { return "test-ads"; }
    Task<bool> LoadAd() override;
    bool IsAdReady() const override { return _isLoaded; }
    Task<ShownAd> ShowAd() override;

private:
    Canvas& _canvas;
    bool _isLoaded = false;
};

} // namespace warren
