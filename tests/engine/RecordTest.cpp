/*
 * Describes a few sample types field by field and checks how these descriptions drive reading,
 * writing, cloning and comparing JSON records. Goat combines inherited, optional, nested, shared
 * and raw JSON fields, so one type exercises nearly all field kinds and flags. The Describe
 * specialisations fix both the order of the written fields and the rules for each one. The tests
 * then go from JSON to objects and back, and also cover error messages, length limits, reading
 * over existing objects and the precision of floats.
 */
#include "engine/RecordJson.h"

#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <nlohmann/json.hpp>

namespace warren {

enum class Mood : uint8_t { Calm = 1, Wild = 2 };
inline constexpr EnumName MoodNames[] = {{"Calm", 1}, {"Wild", 2}};
// Links the enum to its names, so that JSON can give a mood as "Wild" as well as 2. Writing uses
// the number.
template<> inline constexpr std::span<const EnumName> NamesOf<Mood> = MoodNames;

struct Spot {
    int32_t x = 0;
    int32_t y = 0;
};

struct Named {
    virtual ~Named() = default;
    std::string id;
};

struct Mover {
    std::optional<int32_t> speed;
    float reach = 1;
    // Decides whether reach is written: a mover without a speed, or with speed 0, leaves it out.
    bool CanReach() const { return speed.value_or(0) > 0; }
};

struct Goat : Named, Mover {
    Mood mood = Mood::Calm;
    std::optional<float> angle;
    Spot home;
    std::vector<std::string> friends;
    std::shared_ptr<Goat> kid;
    OrderedMap<Spot> places;
    JsonText notes;
    int64_t age = 0;
    uint32_t mask = 0;
    bool isAsleep = false;
};

// A new Spot must have x, while a missing y keeps its default. ReadOver accepts a missing x too,
// because the existing object already has one.
template<> Record<Spot> Describe() {
    return {{"x", &Spot::x, Field::Required}, {"y", &Spot::y}};
}

template<> Record<Mover> Describe() {
    return {
        {"speed", &Mover::speed, Field::Rounded},
        {"reach", &Mover::reach, Field::When<&Mover::CanReach>},
    };
}

// Fields are written in this order, with those of Mover first. DifferingFields reports names in
// the same order.
template<> Record<Goat> Describe() {
    return {
        RecordOf<Mover>(),
        {"id", &Goat::id, Field::Updatable},
        {"mood", &Goat::mood, Field::Updatable},
        {"angle", &Goat::angle, Field::OmitEmpty},
        {"home", &Goat::home},
        {"friends", &Goat::friends, Field::OmitEmpty},
        {"kid", &Goat::kid, Field::Updatable},
        {"places", &Goat::places},
        {"notes", &Goat::notes, Field::UpTo(2)},
        {"age", &Goat::age, Field::ReadOnly},
        {"mask", &Goat::mask, Field::OmitEmpty},
        {"isAsleep", &Goat::isAsleep},
    };
}

namespace {

// The text must match the output byte for byte, so it holds no field that writing would omit. That
// is why age, which is read but not written, is absent, and why the kid has neither speed nor
// reach. The places are deliberately not in alphabetical order, to show that their order is kept.
constexpr std::string_view FullGoat =
    R"({"speed":2,"reach":0.1,"id":"a\"ü\n","mood":2,"angle":90.0,"home":{"x":-1,"y":2},"friends":["b","c"],)"
    R"("kid":{"id":"k","mood":1,"home":{"x":0,"y":0},"places":{},"isAsleep":false},)"
    R"("places":{"z":{"x":1,"y":0},"a":{"x":2,"y":0}},"notes":{"any":[1,{"b":2.5}]},"mask":4294967295,"isAsleep":true})";

TEST(Record, ReadsAndWritesTheSameJson) {
    const auto goat = FromJson<Goat>(FullGoat);
    ASSERT_TRUE(goat) << goat.Error();
    EXPECT_EQ(ToJson(*goat), FullGoat);
    EXPECT_EQ(goat->kid->id, "k");
    EXPECT_EQ(goat->places.begin()->first, "z");

    const Goat clone = Clone(*goat);
    // The clone needs its own kid with equal content: the pointers differ, but the comparison of
    // fields looks at what they point to.
    EXPECT_NE(clone.kid, goat->kid);
    EXPECT_TRUE(AreFieldsEqual(clone, *goat));
}

TEST(Record, OmitsEmptyValues) {
    Goat goat;
    goat.angle = 0.0f;
    goat.age = 7;
    // A flagged angle is omitted even when it holds 0, and so are the empty id and the null kid.
    // Fields such as mood, home and isAsleep are written with their defaults.
    EXPECT_EQ(ToJson(goat), R"({"mood":1,"home":{"x":0,"y":0},"places":{},"isAsleep":false})");
}

TEST(Record, WritesAndComparesNamedFields) {
    Goat goat;
    goat.id = "a";
    // The kid is updatable too, but it is null here and therefore omitted.
    EXPECT_EQ(ToJson(goat, RecordOf<Goat>().RemoteUpdatableProperties()), R"({"id":"a","mood":1})");

    Goat other = goat;
    other.mood = Mood::Wild;
    other.kid = std::make_shared<Goat>();
    EXPECT_EQ(DifferingFields(goat, other), (std::vector<std::string_view>{"mood", "kid"}));
}

// Covers input that is tolerated: 3.5 is rounded to 4, the text "3" is read as a number, unknown
// keys are skipped, and null leaves a text unchanged. When a key occurs twice, the later value
// counts, as for id.
TEST(Record, ReadsUnusualButValidJson) {
    const auto goat = FromJson<Goat>(
        R"({"speed":3.5,"mood":"Wild","id":null,"unknown":[[1]],"age":5,"id":"late","reach":2,"kid":{"speed":"3"}})");
    ASSERT_TRUE(goat) << goat.Error();
    EXPECT_EQ(goat->speed, 4);
    EXPECT_EQ(goat->kid->speed, 3);
    EXPECT_EQ(goat->mood, Mood::Wild);
    EXPECT_EQ(goat->id, "late");
    EXPECT_EQ(goat->age, 5);
    EXPECT_EQ(goat->reach, 2);
}

TEST(Record, SkipsNullsInLists) {
    using Goats = std::vector<std::shared_ptr<Goat>>;
    auto goats = FromJson<Goats>(R"([null,{"id":"a"},null])");
    ASSERT_TRUE(goats);
    ASSERT_EQ(goats->size(), 1);
    EXPECT_EQ(goats->front()->id, "a");

    // Null pointers are skipped when writing as well, so three of them give an empty list.
    EXPECT_EQ(ToJson(Goats(3)), "[]");
}

// Returns a JSON object with `count` different keys, which a parser takes long to compare.
std::string Numbered(int count) {
    std::string members = R"("0":{})";
    for (int i = 1; i < count; ++i)
        members += ",\"" + std::to_string(i) + "\":{}";
    return members;
}

TEST(Record, ErrorsNameTheFaultyValue) {
    // Most numbers lie just outside a limit: 2147483648 is one more than an int32_t can hold, and
    // 9007199254740992 is 2 to the power of 53. 1e39 fits a double but not a float, whereas 1e999
    // doesn't even fit a double, so that error names no field. The cut-off text has 8 characters,
    // hence the error from character 9 on.
    const std::pair<std::string, std::string> faults[] = {
        {R"({"kid":{"friends":["a",1]}})", "kid.friends[1]: a text is expected"},
        {R"({"places":{"a b":{"y":1}}})", "places.a b.x: is missing"},
        {R"({"places":{"a":{"x":null}}})", "places.a.x: a whole number is expected"},
        {R"({"home":{"x":1.5}})", "home.x: a whole number is expected"},
        {R"({"home":{"x":2147483648}})", "home.x: the number is out of range"},
        {R"({"mask":-1})", "mask: the number is out of range"},
        {R"({"mood":18446744073709551615})", "mood: the number is out of range"},
        {R"({"age":9007199254740992})", "age: the number is out of range"},
        {R"({"mood":"Sad"})", "mood: the name \"Sad\" is unknown"},
        {R"({"speed":null})", "speed: a whole number is expected"},
        {R"({"speed":1e300})", "speed: the number is out of range"},
        {R"({"angle":1e39})", "angle: the number is out of range"},
        {R"({"isAsleep":1})", "isAsleep: true or false is expected"},
        {R"([])", "an object is expected"},
        {R"({"id":"a)", "no valid JSON from character 9 on"},
        {R"({"age":1e999})", "the JSON holds a number that is out of range"},
        {std::string(100'000, '['), "the JSON is too large or too deeply nested"},
        {R"({"places":{)" + Numbered(9'000) + R"(},"places":{)" + Numbered(9'000) + "}}",
         "the JSON is too large or too deeply nested"},
    };
    for (const auto& [json, error] : faults)
        EXPECT_EQ(FromJson<Goat>(json).Error(), error) << json.substr(0, 100);
}

// Strings in untrusted JSON are limited to 1 KB, even if the field's description doesn't mention a limit.
TEST(Record, LimitsStringsInUntrustedJson) {
    // One character more than 1 KB, so that the first case below, which drops one, is exactly at
    // the limit. The limit also applies to the keys of places. As notes may be longer, its list of
    // 1029 characters is accepted, but its object of 2057 is not.
    const std::string word(1025, 'x');
    const std::pair<std::string, bool> texts[] = {
        {R"({"id":")" + word.substr(1) + R"("})", true},
        {R"({"id":")" + word + R"("})", false},
        {R"({"friends":["a",")" + word + R"("]})", false},
        {R"({"kid":{"id":")" + word + R"("}})", false},
        {R"({"places":{")" + word + R"(":{"x":1}}})", false},
        {R"({"notes":[")" + word + R"("]})", true},
        {R"({"notes":{")" + word + R"(":")" + word + R"("}})", false},
    };
    for (const auto& [json, isTaken] : texts) {
        EXPECT_TRUE(FromJson<Goat>(json)) << "trusted JSON has no length limit";
        EXPECT_EQ(bool(FromJson<Goat>(json, {.texts = TextLengths::AsDescribed})), isTaken) << json.substr(0, 20);
    }
}

// Reading over an object changes just the given fields: home keeps its x, while a list is replaced
// as a whole. The kid is shared with another owner, so it has to be copied before its mood
// changes.
TEST(Record, ReadOverKeepsOtherFields) {
    Goat goat;
    goat.home = {1, 2};
    goat.friends = {"a"};
    goat.kid = std::make_shared<Goat>();
    goat.kid->id = "shared";
    const auto before = goat.kid;

    const auto settings = nlohmann::ordered_json::parse(R"({"home":{"y":5},"friends":["b"],"kid":{"mood":"Wild"}})");
    EXPECT_FALSE(ReadOver(settings, goat));
    EXPECT_EQ(goat.home.x, 1);
    EXPECT_EQ(goat.home.y, 5);
    EXPECT_EQ(goat.friends, std::vector<std::string>{"b"});
    EXPECT_EQ(goat.kid->id, "shared");
    EXPECT_EQ(goat.kid->mood, Mood::Wild);
    EXPECT_EQ(before->mood, Mood::Calm) << "other owners of the old object must not see the change";

    const auto typo = nlohmann::ordered_json::parse(R"({"home":{"z":5}})");
    // Unknown keys are normally ignored. Here they must be refused, also inside nested objects,
    // with the full path in the message.
    const auto failure = ReadOver(typo, goat, RecordOf<Goat>(), UnknownKeys::Refuse);
    ASSERT_TRUE(failure);
    EXPECT_EQ(failure->message, "home.z: there is no such setting");
}

TEST(Record, FloatsSurviveJson) {
    // Includes the smallest positive float, 1e-45, and the largest one, 3.4028235e38.
    std::vector<float> values = {0.1f, -7.038531e-26f, 16777216, 1e-45f, 3.4028235e38f, -2.5f, 8.5e9f, 1e22f};
    uint32_t bits = 1;
    for (int i = 0; i < 20'000; ++i) {
        // The unsigned product wraps around, which gives the same varied bit patterns in each run.
        bits = bits * 1664525 + 1013904223;
        const auto value = std::bit_cast<float>(bits);
        // JSON has no notation for infinity or NaN.
        if (std::isfinite(value))
            values.push_back(value);
    }
    const auto read = FromJson<std::vector<float>>(ToJson(values));
    ASSERT_TRUE(read);
    EXPECT_EQ(*read, values);
}

} // namespace
} // namespace warren
