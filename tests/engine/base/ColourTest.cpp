#include "engine/base/Colour.h"

#include "engine/base/Vectors.h"

#include <gtest/gtest.h>

#include <cmath>

namespace engine {

TEST(Colour, ReadsAndWritesTheSameText)
{
    for (const char* text : {"#0E1B33", "#0E1B3380", "#FFFFFF", "#00000000"}) {
        Colour colour;
        EXPECT_TRUE(Form<Colour>::Read(text, colour));
        EXPECT_EQ(Form<Colour>::Write(colour), text);
    }
    EXPECT_EQ(Form<Colour>::Write({2, -1, NAN, 1}), "#FF0000");

    Colour untouched{0.25f, 0.5f, 0.75f, 1};
    for (const char* text : {"", "0E1B33", "#0E1B3", "#0E1B3G", "#-E1B33", "#0E1B338", "#0E1B33800"})
        EXPECT_FALSE(Form<Colour>::Read(text, untouched)) << text;
    EXPECT_EQ(untouched, (Colour{0.25f, 0.5f, 0.75f, 1}));
}

TEST(Vectors, ReadAndWritten)
{
    glm::vec3 value(9);
    EXPECT_TRUE(Form<glm::vec3>::Read("1  2.5 -3", value));
    EXPECT_EQ(value, glm::vec3(1, 2.5f, -3));
    EXPECT_EQ(Form<glm::vec3>::Write(value), "1 2.5 -3");
    for (const char* text : {"", "1 2", "1 2 3 4", "1,2,3", "1 2 x", "1 2 nan", "1 2 1e99"})
        EXPECT_FALSE(Form<glm::vec3>::Read(text, value)) << text;
    EXPECT_EQ(value, glm::vec3(1, 2.5f, -3));
    EXPECT_TRUE(Form<glm::vec3>::Read("0.1", value));
    EXPECT_EQ(value, glm::vec3(0.1f));
}

}
