#pragma once

#include "engine/MainLoop.h"
#include "engine/Scene.h"
#include "presentation/EntityDisplays.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "simulation/LevelFixture.h"

namespace warren {

// Small levels that are watched, without a window.
struct LevelViewFixture : LevelFixture {
    Media& media = SharedMedia();
    MainLoop loop{game.GetScene()};
    LevelView& levelView = game.GetScene().Create("LevelView").AddComponent<LevelView>();

    LevelViewFixture() {
        levelView.Watch(game.Manager(), media, EntityDisplays());
        levelView.view = {{5, 5}, 10, 1};
    }

    // Frames of one tick.
    void RunFrames(int count) {
        while (count-- > 0)
            loop.RunFrame(MainLoop::FixedDelta);
    }

    static Media& SharedMedia() {
        static const auto Loaded = Media::Load();
        return **Loaded;
    }
};

} // namespace warren
