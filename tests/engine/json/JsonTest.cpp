/*
 * Checks that the JSON tree survives a round trip through text, shares its nodes, and answers
 * wrong kinds and damaged text without failing.
 */
#include "engine/json/Json.h"

#include <gtest/gtest.h>
#include <limits>

TEST(Json, KeepsOrderKindsAndPrecisionThroughText)
{
    // Already in the form ToText writes, so it must come back to the letter: 2.0 keeps its point
    // and the members their order.
    const char* text = R"({
  "z": 1,
  "a": [
    0.1,
    2.0,
    -3
  ],
  "none": null,
  "quote": "a \"b\" \\ \u0001 é",
  "empty": {}
})";
    EXPECT_EQ(Json::Parse(text).ToText(), text);
    // As a double, 0.1f is 0.10000000149; the text must be the short one of the float.
    EXPECT_EQ(Json(0.1f).ToText(), "0.1");
    EXPECT_EQ(Json(1766620000.0).ToText(), "1766620000.0");
    EXPECT_EQ(Json(std::numeric_limits<double>::infinity()).ToText(), "null");
}

TEST(Json, NodesAreShared)
{
    Json tree = Json::Object();
    Json record = Json::Object();
    tree.Set("one", record);
    tree.Set("two", record);
    Json copy = tree.Clone();
    // Seen under both names, but not in the clone made before.
    record.Set("lit", true);
    EXPECT_TRUE(tree["one"]["lit"].AsBool());
    EXPECT_TRUE(tree["two"].Is(record));
    EXPECT_FALSE(copy["one"].Has("lit"));
}

TEST(Json, LargeObjectsFindReplaceAndRemove)
{
    Json object = Json::Object();
    for (int i = 0; i < 100; ++i)
        object.Set("key" + std::to_string(i), i);
    object.Remove("key10");
    object.Set("key50", "new");
    EXPECT_EQ(object.size(), 99u);
    EXPECT_FALSE(object.Has("key10"));
    EXPECT_EQ(object["key99"].AsInt(), 99);
    // Removing key10 moved key50 from place 50 to 49, and replacing its value kept it there.
    EXPECT_EQ(object.members()[49].second.AsText(), "new");
}

TEST(Json, TypedReadsOfOtherKindsAnswerTheFallback)
{
    // 1e300 is beyond a float and 99999999999 beyond an int, so both count as unreadable.
    Json json = Json::Parse(R"({"text": "x", "huge": 1e300, "long": 99999999999, "null": null})");
    EXPECT_EQ(json["text"].AsInt(7), 7);
    EXPECT_EQ(json["huge"].AsFloat(7), 7);
    EXPECT_EQ(json["long"].AsInt(7), 7);
    EXPECT_TRUE(json["null"].isNull());
    EXPECT_TRUE(json["missing"]["deeper"].isAbsent());
}

TEST(Json, DamagedTextIsRefusedWithTheReason)
{
    // Among them are text after the end, nesting 100000 deep, and a byte that is not valid UTF-8.
    for (std::string text : {std::string("{\"a\": "), std::string(""), std::string("[1] 2"), std::string("{\"a\" 1}"),
                             std::string(100000, '['), std::string("\"\xff\"")}) {
        std::string problem;
        EXPECT_TRUE(Json::Parse(text, &problem).isAbsent()) << text.substr(0, 20);
        EXPECT_FALSE(problem.empty()) << text.substr(0, 20);
    }
}
