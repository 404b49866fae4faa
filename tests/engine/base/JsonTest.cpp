/*
 * Checks that records described by a field table pass between C++ and JSON without loss, and that
 * what does not fit is refused with its place named. Player holds fields of many kinds, and its
 * table gives the keys under which reading and writing find them. The same tables serve DeepClone
 * and EqualFields, with which whole records are copied and compared. The last test keeps 32
 * threads alive after they have parsed, to measure what their parsers still hold.
 */
#include "engine/base/Json.h"
#include "engine/base/Table.h"

#include <gtest/gtest.h>

#include <future>
#include <latch>
#include <malloc.h>
#include <thread>

namespace engine {
namespace {

// The jump to 7 sets value and place apart: Forward is third in the list, so code that took one
// for the other would fail.
NAMED_ENUM(Position, Keeper, Defender, Forward = 7)

struct Prize {
    virtual ~Prize() = default;
    int Amount = 1;
    static const Table kTable;
};
const Table Prize::kTable = Describe<Prize>("TestPrize", {{"amount", &Prize::Amount}});

struct Cup final : Prize {
    std::string Name = "cup";
    static const Table kTable;
};
const Table Cup::kTable = Describe<Cup, Prize>("TestCup", {{"name", &Cup::Name}});

struct Player {
    std::string Name = "nobody";
    bool Fit = false;
    // Holds -128 to 127, so an age of 300 has to be refused instead of wrapping round to 44.
    int8_t Age = 18;
    float Height = 1.8f;
    engine::Position Position{};
    std::vector<int> Goals;
    std::vector<Ref<Prize>> Prizes;
    std::optional<int> Number;
    OrderedMap<std::string, int> Stats;
    std::map<engine::Position, double> Ratings;
    JsonText Extra;
    static const Table kTable;
};
const Table Player::kTable = Describe<Player>("TestPlayer",
    {
        {"name", &Player::Name},
        {"fit", &Player::Fit},
        {"age", &Player::Age},
        {"height", &Player::Height},
        {"position", &Player::Position},
        {"goals", &Player::Goals},
        {"prizes", &Player::Prizes},
        {"number", &Player::Number},
        {"stats", &Player::Stats},
        {"ratings", &Player::Ratings},
        {"extra", &Player::Extra},
    });

}

TEST(Json, RecordSurvivesWritingAndReading)
{
    // The first prize names no type and becomes a plain Prize, the second asks for a Cup, and null
    // gives an empty reference.
    const std::string text =
        R"({"name":"J\u00fcrgen \"9\"\n","fit":true,"age":-5,"height":0.55,"position":"Forward",)"
        R"("goals":[3,1],"prizes":[{"amount":2},{"type":"TestCup","name":"gold","amount":3},null],)"
        R"("number":9,"stats":{"z":1,"a":2},"ratings":{"Defender":1.5},"extra":{"b":[1,{}]}})";
    const Player player = FromJson<Player>(text);
    EXPECT_EQ(player.Name, "Jürgen \"9\"\n");
    EXPECT_EQ(player.Position, Position::Forward);
    // Stats keeps the order of the text; a sorted map would begin with "a".
    EXPECT_EQ(player.Stats.begin()->first, "z");
    ASSERT_EQ(player.Prizes.size(), 3u);
    EXPECT_EQ(RefCast<Cup>(player.Prizes[1])->Name, "gold");
    EXPECT_FALSE(player.Prizes[2]);

    // The class names are needed here: without them the gold cup would be read back as a plain
    // Prize and the comparison would fail.
    JsonWriter writer(JsonStyle::Indented, JsonClasses::Named);
    const std::string written = writer.Value(player).Take();
    // Widened to double, the float is about 0.55000001, so the writer has to choose digits by the
    // precision of a float.
    EXPECT_NE(written.find("\"height\": 0.55,"), std::string::npos) << written;
    const Player again = FromJson<Player>(written);
    EXPECT_TRUE(EqualFields(Player::kTable, &again, &player)) << written;
    // Raw JSON comes back compact although the writer around it indents.
    EXPECT_EQ(again.Extra.Text, R"({"b":[1,{}]})");
}

TEST(Json, KeysNullsAndOddValues)
{
    // Every case starts from the same filled player. A missing key leaves its field alone, while
    // null puts back the default of a new Player, such as 18 for the age. Keys and enum names
    // match whatever their case, numbers may stand in quotes, and 2.5 is cut to 2.
    const struct {
        const char* text;
        const char* name;
        bool fit;
        int age;
        Position position;
    } cases[] = {
        {R"({})", "Ada", true, 30, Position::Defender},
        {R"({"name":null,"fit":null,"age":null,"position":null})", "nobody", false, 18, Position::Keeper},
        {R"({"NAME":"x","fit":"1","Age":"21","position":"forward","unknown":{"a":1}})", "x", true, 21,
            Position::Forward},
        {R"({"name":17,"fit":"true","age":2.5,"position":1})", "17", false, 2, Position::Defender},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        Player player;
        player.Name = "Ada";
        player.Fit = true;
        player.Age = 30;
        player.Position = Position::Defender;
        ReadJson(std::string_view(c.text), player);
        EXPECT_EQ(player.Name, c.name);
        EXPECT_EQ(player.Fit, c.fit);
        EXPECT_EQ(player.Age, c.age);
        EXPECT_EQ(player.Position, c.position);
    }
}

TEST(Json, ExistingRecordsAreExtendedOrReplaced)
{
    // Extend appends to the two goals there are, 2 + 3 = 5, while Replace keeps just the 3 from
    // the text.
    for (const Existing existing : {Existing::Extend, Existing::Replace}) {
        Player player;
        player.Goals = {1, 2};
        player.Prizes = {MakeRef<Cup>()};
        ReadJson(std::string_view(R"({"goals":[3,4,5],"prizes":[{}]})"), player, existing);
        EXPECT_EQ(player.Goals.size(), existing == Existing::Extend ? 5u : 3u);
        EXPECT_EQ(player.Prizes.size(), existing == Existing::Extend ? 2u : 1u);
    }
}

TEST(Json, RefusesWhatDoesNotFitAndSaysWhere)
{
    const struct {
        const char* text;
        const char* message;
    } cases[] = {
        {"{\"name\":", "no JSON"},
        {"[1]", "the document should be TestPlayer"},
        {R"({"age":300})", "age should be a smaller number"},
        {R"({"goals":[1,"x"]})", "goals[1] should be a number"},
        {R"({"goals":["nan"]})", "goals[0] should be a number"},
        {R"({"prizes":[{},{"amount":[]}]})", "prizes[1].amount"},
        {R"({"position":"Referee"})", "one of Position"},
        {R"({"ratings":{"Referee":1}})", "\"Referee\" is no key"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        try {
            FromJson<Player>(c.text);
            ADD_FAILURE() << "was accepted";
        } catch (const JsonError& error) {
            EXPECT_NE(std::string(error.what()).find(c.message), std::string::npos) << error.what();
        }
    }
    // The brackets balance, so it is the depth of 200 that is refused and not the syntax.
    EXPECT_THROW(JsonDocument(std::string(200, '[') + std::string(200, ']')), JsonError);
}

TEST(Tables, CloneKeepsWhatIsSharedInside)
{
    const auto original = MakeRef<Player>();
    const auto cup = MakeRef<Cup>();
    original->Prizes = {cup, cup};
    const Ref<Player> copy = DeepClone(original);
    EXPECT_NE(copy, original);
    EXPECT_NE(copy->Prizes[0], original->Prizes[0]);
    // One cup stood in the list twice, so the copy must hold one new cup twice, not two cups.
    EXPECT_EQ(copy->Prizes[0], copy->Prizes[1]);
    RefCast<Cup>(copy->Prizes[0])->Name = "silver";
    EXPECT_EQ(cup->Name, "cup");
    EXPECT_FALSE(EqualFields(Player::kTable, copy.Get(), original.Get()));
}

TEST(Json, TheMemoryOfParsersDoesNotGrowWithTheThreads)
{
    const auto megabytes = [] { return (mallinfo2().uordblks + mallinfo2().hblkhd) >> 20; };
    const std::string text = ToJson(std::vector<int>(128'000));
    const size_t before = megabytes();
    std::latch mayEnd(1);
    std::vector<std::jthread> threads;
    // The threads parse one after another, but none ends before the latch opens, so memory bound
    // to a living thread is still there when it is measured.
    for (int i = 0; i < 32; ++i) {
        std::promise<void> parsing;
        const std::future<void> parsed = parsing.get_future();
        threads.emplace_back([&, parsing = std::move(parsing)]() mutable {
            JsonDocument(text).Root();
            parsing.set_value();
            mayEnd.wait();
        });
        parsed.wait();
    }
    // Has to be an EXPECT: an ASSERT would return before the latch opens, and the jthreads would
    // then be joined for ever.
    EXPECT_LT(megabytes(), before + 16) << "one parser takes more than 3";
    mayEnd.count_down();
}

}
