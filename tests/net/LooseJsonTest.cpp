#include "engine/base/Errors.h"
#include "net/loose_json/JsonTable.h"

#include <gtest/gtest.h>

namespace net {
namespace {

using namespace std::string_literals;

TEST(LooseJson, AListForgivesWhatIsMissingAndGoesByTheTextOfItsItems)
{
    const std::string text = R"([1,2.5,"x",true,null,{"a":1},"[7]","true"])";
    const auto decoded = Json::Decode(text);
    ASSERT_FALSE(decoded->ToObject());
    const JsonArray& list = *decoded->ToArray();
    EXPECT_EQ((std::vector{list.GetInt(0), list.GetInt(1), list.GetInt(9)}), (std::vector{1, 0, 0}));
    EXPECT_EQ(list.GetDouble(1), 2.5);
    EXPECT_EQ((std::vector{list.GetString(2), list.GetString(3), list.GetString(4)}),
        (std::vector{"x"s, "True"s, ""s}));
    EXPECT_EQ(
        (std::vector{list.GetBool(0), list.GetBool(3), list.GetBool(7)}), (std::vector{true, false, true}));
    EXPECT_FALSE(list.GetObject(5));
    EXPECT_EQ(list.GetArray(6)->GetInt(0), 7);
    EXPECT_THROW(list.GetArray(4), engine::OutOfRange);
    EXPECT_EQ(Json::Encode(Json::DecodeValue(text)), text);
}

TEST(LooseJson, AnObjectKeepsTheLastOfARepeatedNameAndCutsFractionsOff)
{
    const auto decoded = Json::Decode(R"({"a": "x", "b": "TRUE", "a": 3, "d": "-7.9", "e": [], "f": true})");
    const JsonObject& object = *decoded->ToObject();
    EXPECT_EQ(
        (std::vector{object.GetInt("a"), object.GetInt("d"), object.GetInt("b")}), (std::vector{3, -7, 0}));
    EXPECT_TRUE(object.GetBool("b") && object.GetBool("f"));
    EXPECT_EQ(object.GetString("c"), "");
    EXPECT_TRUE(object.GetArray("e") && !object.GetObject("e"));
    EXPECT_THROW(object.GetObject("c"), engine::OutOfRange);
}

TEST(LooseJson, ASingleValueMustBeOfTheKindThatIsAskedFor)
{
    EXPECT_FALSE(Json::Decode("42") || Json::Decode("{") || Json::DecodeString("42"));
    EXPECT_EQ(Json::DecodeString(R"("x")"), "x");
    EXPECT_EQ(Json::DecodeDouble("0.5"), 0.5);
    EXPECT_TRUE(Json::DecodeBool("true"));
    EXPECT_THROW(Json::DecodeDouble("1"), engine::InvalidCast);
    EXPECT_THROW(Json::DecodeBool("1"), engine::InvalidCast);
}

TEST(LooseJson, ATableConvertsWhatItCanAndThrowsForTheRest)
{
    const JsonTable table{{"half", 2.5}, {"small", 4}, {"large", int64_t{1} << 40}, {"word", "False"s},
        {"yes", true}, {"none", {}}, {"sub", engine::MakeRef<JsonTable>()}};
    EXPECT_EQ(
        (std::vector{table.ToInt("half"), table.ToInt("yes"), table.ToInt("none")}), (std::vector{2, 1, 0}));
    EXPECT_TRUE(table.ToBoolean("small") && !table.ToBoolean("word"));
    EXPECT_TRUE(
        table.IsTable("sub") && !table.IsArray("none") && table.GetSubtable("sub") && !table.ToArray("none"));
    for (const char* unfit : {"large", "word", "sub"})
        EXPECT_THROW(table.ToInt(unfit), engine::InvalidCast) << unfit;
    EXPECT_THROW(table.ToArray("sub"), engine::InvalidCast);
    EXPECT_THROW(table.IsTable("missing"), engine::OutOfRange);
    EXPECT_EQ(table.ToJson("small") + table.ToJson("large") + table.ToJson("half") + table.ToJson("word"),
        "4\"False\"");
    EXPECT_EQ(table.ToJson(),
        R"({"half":2.5,"small":4,"large":1099511627776,"word":"False","yes":true,"none":null,"sub":{}})");
}

}
}
