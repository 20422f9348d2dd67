#include <gtest/gtest.h>

#include "engine/core/Base64.h"
#include "engine/core/Errors.h"
#include "engine/net/Compression.h"
#include "engine/net/Uri.h"

namespace Engine {
namespace {

TEST(Uri, IsReadIntoItsNormalForm) {
  const std::pair<const char*, const char*> cases[] = {
      {"HTTP://Example.TEST:80", "http://example.test/"},
      {"https://me:pw@host:8443/a b/\xC3\xA9?x=%41 #top",
       "https://me:pw@host:8443/a%20b/%C3%A9?x=%41%20#top"},
      {"ws://[::1]:9/s\r\n", "ws://[::1]:9/s%0D%0A"},
      {"game://load-external-user?userId=7", "game://load-external-user/?userId=7"},
      {"file:///a/b", "file:///a/b"},
      {"mailto:help@example.test?subject=x", "mailto:help@example.test?subject=x"}};
  for (const auto& [text, normal] : cases) EXPECT_EQ(Uri(text).ToString(), normal);

  for (const char* text : {"", "no address", "/path", ":x", "a:", "http://", "http:host", "http://a b/",
                           "http://host:65536/", "http://host:-1/", "http://[::1/", "http://[::1]x/"})
    EXPECT_FALSE(Uri::TryParse(text)) << text;
}

TEST(Uri, GivesItsPartsAndTakesAnotherQuery) {
  Uri uri("wss://host/a?old=1#end");
  uri.SetQuery("new=#2");
  EXPECT_EQ(uri.ToString(), "wss://host/a?new=%232#end");
  EXPECT_EQ(uri.GetPathAndQuery(), "/a?new=%232");
  EXPECT_EQ(uri.GetPort(), 443);
  EXPECT_EQ(Uri("http://[::1]:9").GetHost(), "::1");
}

TEST(Base64, AgreesWithTheStandard) {
  const std::pair<std::string, std::string> cases[] = {
      {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foobar", "Zm9vYmFy"}, {{'\xfb', '\xff', '\0'}, "+/8A"}};
  for (const auto& [bytes, text] : cases) {
    EXPECT_EQ(ToBase64(bytes), text);
    EXPECT_EQ(FromBase64(text + "\n"), bytes);
  }
  for (const char* text : {"Zg", "Z===", "Zg==Zg==", "Zm9-"})
    EXPECT_THROW(FromBase64(text), FormatError) << text;
}

TEST(Compression, ReadsWhatOtherProgramsWrite) {
  EXPECT_EQ(Decompress(FromBase64("H4sIAAAAAAACA8tIzcnJBwCGphA2BQAAAA=="), Compression::Gzip, 5), "hello");
  EXPECT_EQ(Decompress(FromBase64("y0jNyckHAA=="), Compression::Deflate, 5), "hello");
  EXPECT_EQ(Decompress(FromBase64("eJzLSM3JyQcABiwCFQ=="), Compression::Deflate, 5), "hello");
}

TEST(Compression, JoinsPartsThatWereCompressedAlone) {
  const std::string large(100'000, 'x');
  const CompressedPart first("hello "), second(large), nothing("");
  EXPECT_EQ(Decompress(JoinAsGzip({&first, &nothing, &second, &first}), Compression::Gzip, 200'000),
            "hello " + large + "hello ");
  EXPECT_EQ(Decompress(JoinAsGzip({}), Compression::Gzip, 0), "");
}

TEST(Compression, RefusesWhatIsCutOffOrTooLarge) {
  const std::string plain(100'000, 'x');
  for (const Compression format : {Compression::Gzip, Compression::Deflate}) {
    const std::string packed = Compress(plain, format);
    EXPECT_EQ(Decompress(packed, format, plain.size()), plain);
    EXPECT_EQ(Decompress(Compress("", format), format, 0), "");
    EXPECT_THROW(Decompress(packed, format, plain.size() - 1), FormatError);
    for (std::size_t length = 0; length < packed.size(); length++)
      EXPECT_THROW(Decompress(packed.substr(0, length), format, plain.size()), FormatError) << length;
  }
}

}  // namespace
}  // namespace Engine
