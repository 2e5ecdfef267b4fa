/*
 * Provides what the level tests share: a fixture that loads the shipped catalogue before each
 * test, helpers that place objects and build movements, and a reader for the stored level files.
 */
#pragma once

#include "InProject.h"

#include "engine/Files.h"
#include "engine/RecordJson.h"
#include "engine/Reproducible.h"
#include "level/LevelDefinition.h"
#include "level/LocalBuilderItemManager.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

namespace warren {

// A test that needs the catalogue.
class LevelTest : public testing::Test {
protected:
    void SetUp() override {
        const auto failure = LocalBuilderItemManager::LoadShipped();
        // A fatal failure in SetUp keeps the test body from running without the catalogue.
        ASSERT_FALSE(failure) << failure->message;
    }

    // Creates an object and puts it into the level.
    static TileObjectPtr Place(LevelDefinition& level, const std::string& name, const std::string& id,
                               Coordinate cell) {
        // The name selects the object in the catalogue. Its id and cell are set before Insert, so
        // that the level receives it complete.
        const TileObjectPtr object = LocalBuilderItemManager::GetTileObject(name);
        object->id = id;
        object->startCoordinate = cell;
        level.Insert(object);
        return object;
    }

    static PositionalMovement Move(int32_t x, int32_t y, int32_t speed = 1) {
        PositionalMovement movement(Coordinate(x, y));
        movement.speed = speed;
        return movement;
    }
};

inline std::string ReadTestFile(const std::string& name) {
    std::string content;
    const std::error_code error = Files::Read(InProject("tests/level/levels/" + name), content);
    EXPECT_FALSE(error) << name << ": " << error.message();
    return content;
}

} // namespace warren
