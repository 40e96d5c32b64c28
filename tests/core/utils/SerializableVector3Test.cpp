/*
 * Checks that a vector survives being written as text and read back, and that malformed text
 * throws.
 */
#include "core/utils/SerializableVector3.h"

#include <gtest/gtest.h>
#include <stdexcept>

TEST(SerializableVector3Test, IsKeptAsAText)
{
    SerializableVector3 vector(1.25f, 2.35f, -0.5f);
    EXPECT_EQ(vector.ToString(), "[1.25,2.35,-0.5]");
    // 1.25 is a tie and goes to the even digit; 2.35f lies slightly below 2.35, hence 2.3.
    EXPECT_EQ(vector.ToString(1), "[1.2,2.3,-0.5]");
    EXPECT_EQ(Vector3(SerializableVector3("[1.25, 2.35, -0.5]")), Vector3(vector));
    for (const char* text : {"", "[1,2]", "[1,2,x]", "1,,2"})
        EXPECT_THROW(SerializableVector3{text}, std::invalid_argument) << text;
}
