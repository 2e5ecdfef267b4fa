#pragma once

#include "engine/MainLoop.h"
#include "engine/Scene.h"
#include "presentation/EntityDisplays.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "simulation/LevelFixture.h"

#include <algorithm>

namespace warren {

// Draws small levels without a window.
struct LevelViewFixture : LevelFixture {
    Media& media = SharedMedia();
    MainLoop loop{game.GetScene()};
    LevelView& levelView = game.GetScene().Create("LevelView").AddComponent<LevelView>();

    LevelViewFixture() {
        levelView.Watch(game.Manager(), media, EntityDisplays());
        levelView.view = {{5, 5}, 10, 1};
    }

    // Each frame is as long as a tick.
    void RunFrames(int count) {
        while (count-- > 0)
            loop.RunFrame(MainLoop::FixedDelta);
    }

    // The horizontal distance from the centre of the ground to the centre of everything that `drawable` draws.
    template<class Drawable> float MiddleOnGround(Drawable& drawable, std::string_view groundId) {
        DrawList list;
        drawable.Draw(list);
        const auto isFurtherWest = [](const DrawVertex& a, const DrawVertex& b) { return a.position.x < b.position.x; };
        const auto [west, east] = std::ranges::minmax(list.Vertices(), isFurtherWest);
        return (west.position.x + east.position.x) / 2 - levelView.FindView(*Entity(groundId))->Center().x;
    }

    static Media& SharedMedia() {
        static const auto Loaded = Media::Load();
        return **Loaded;
    }
};

} // namespace warren
