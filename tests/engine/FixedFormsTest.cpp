#include "engine/physics/FixedForms.h"

#include "engine/base/Json.h"
#include "engine/base/Table.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(FixedForms, AVectorKeepsEveryBitInPrefabsAndInJson)
{
    const FixedVector3 written{Fixed::Tenth, -Fixed::Pi, 1000};
    const ValueType& type = *ValueTypeOf<FixedVector3>();

    FixedVector3 read;
    EXPECT_TRUE(ReadText(type, WriteText(type, &written), &read));
    EXPECT_EQ(read, written);
    EXPECT_EQ(FromJson<FixedVector3>(ToJson(written)), written);
    EXPECT_EQ(ToJson(FixedVector2{Fixed(1.5), Fixed(-2.25)}), "[6442450944,-9663676416]");
}

TEST(FixedForms, AVectorNeedsAllItsComponents)
{
    FixedVector2 read;
    for (const char* const text : {"", "1", "1 x", "1 2 3"})
        EXPECT_FALSE(ReadText(*ValueTypeOf<FixedVector2>(), text, &read)) << text;
    EXPECT_THROW(FromJson<FixedVector2>("[1]"), JsonError);
    EXPECT_EQ(FromJson<FixedVector2>("null"), FixedVector2());
}

}
}
