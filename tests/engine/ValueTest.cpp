// Reading JSON and property lists; transforms and rectangles.
#include <gtest/gtest.h>

#include <climits>

#include "engine/base/Geometry.h"
#include "engine/base/Value.h"

TEST(Value, AnyKindTurnsIntoWhatIsAskedFor) {
  Json::Value v;
  ASSERT_TRUE(Value::parse(R"({"n":7, "r":2.75, "s":"12", "d":" 3.9 ", "t":true, "y":"TRUE", "no":"false",
      "big":99999999999, "huge":1e300, "word":"abc", "half":"12abc", "list":[1,"2"], "null":null})",
                           v));
  struct Case {
    const char* key;
    int64_t number;
    double real;
    bool truth;
    const char* text;
  };
  const std::vector<Case> cases = {
      {"n", 7, 7, true, "7"},
      {"r", 2, 2.75, true, "2.75"},
      {"s", 12, 12, true, "12"},
      {"d", 3, 3.9, true, " 3.9 "},
      {"t", 1, 1, true, "true"},
      {"y", 1, -1, true, "TRUE"},
      {"no", 0, -1, false, "false"},
      {"word", -1, -1, true, "abc"},
      {"half", -1, -1, true, "12abc"},
      {"list", -1, -1, true, "none"},
      {"null", -1, -1, true, "none"},
      {"missing", -1, -1, true, "none"},
      {"huge", Value::kMostNumber, 1e300, true, "1e+300"},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.key);
    EXPECT_EQ(Value::number(v, test.key, -1), test.number);
    EXPECT_EQ(Value::real(v, test.key, -1), test.real);
    EXPECT_EQ(Value::truth(v, test.key, true), test.truth);
    EXPECT_EQ(Value::text(v, test.key, "none"), test.text);
  }
  EXPECT_EQ(Value::integer(v, "big"), Value::kMostInteger);
  EXPECT_EQ(Value::integer(Value::element(Value::member(v, "list"), 1)), 2);
  EXPECT_TRUE(Value::element(Value::member(v, "n"), 5).isNull());
  EXPECT_TRUE(Value::member(Value::member(v, "list"), "key").isNull());
}

TEST(Value, BrokenTextsAreNoValues) {
  Json::Value v;
  for (const std::string text : {"", "{", "{\"a\":}", "[1] x", "\xff\xfe", "{\"a\" 1}"}) {
    EXPECT_FALSE(Value::parse(text, v)) << text;
    EXPECT_TRUE(v.isNull());
  }
  EXPECT_FALSE(Value::parse(std::string(100000, '['), v));
  EXPECT_TRUE(Value::plistFromText("<plist><dict><key>").isNull());
  EXPECT_TRUE(Value::plistFromText("no list").isNull());

  const Json::Value list = Value::plistFromText(
      "<?xml version=\"1.0\"?><plist><dict><key>a</key><integer>5</integer><key>b</key><array><string>x "
      "&amp; "
      "y</string><true/></array><key>lost</key></dict></plist>");
  EXPECT_EQ(Value::write(list), R"({"a":"5","b":["x & y",true]})");
}

TEST(Geometry, TransformsThereAndBack) {
  const Transform t = Transform{0, 2, -1, 0, 5, 7} * Transform{3, 0, 0, 1, 1, 1};
  const Point p = t.apply(Point{4, -2});
  EXPECT_EQ(p, (Point{6, 33}));
  EXPECT_EQ(t.inverse().apply(p), (Point{4, -2}));
  EXPECT_EQ(t.apply(Rect(0, 0, 2, 1)), Rect(3, 9, 1, 12));
  EXPECT_EQ((Transform{0, 0, 0, 1, 5, 5}.inverse().a), 0);
  EXPECT_FALSE(Rect(0, 0, 5, 5).intersects(Rect(6, 0, 5, 5)));
  EXPECT_EQ(Rect(0, 0, 5, 5).intersection(Rect(3, -1, 5, 5)), Rect(3, 0, 2, 4));
}
