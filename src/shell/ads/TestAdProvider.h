#pragma once

#include "backend/ads/IAdProvider.h"

namespace warren {

class Canvas;

// For developers: a sign that stands where an advertisement would. It leaves by itself, or earlier when it is closed.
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
