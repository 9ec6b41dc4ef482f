/*
 * Tests loading resources by path, reading and writing PNG pictures, and the file helpers beneath
 * them. Resources hands out shared objects by path and type, so its tests compare pointers as well
 * as contents. The picture tests work in memory and through a file, which shows when pixels are
 * produced. The file tests put a folder into an awkward state, write into it, and then look at
 * what is left on disk.
 */
#include "engine/storage/resources.h"

#include <fstream>

#include "engine/storage/crypto.h"
#include "engine/storage/files.h"
#include "engine/storage/picture.h"
#include "tests/support/test_folder.h"
#include "tests/support/world_test.h"

struct ResourcesTest : WorldTest {};

TEST_F(ResourcesTest, LoadingAPathTwiceReturnsTheSameObject) {
  const auto text = Resources::Load<TextResource>("pictures");
  ASSERT_TRUE(text);
  EXPECT_EQ(text->text, Files::Read(Files::ContentFolder() / "pictures.json"));
  EXPECT_EQ(Resources::Load<TextResource>("pictures"), text);
  // Asking by the base type finds the same object, while asking for an unrelated type gives null
  // even though the path exists.
  EXPECT_EQ(Resources::Load<Resource>("pictures"), text);
  EXPECT_FALSE(Resources::Load<Sprite>("pictures"));

  const std::string folder = "Textures/GUI/Images_Killsigns";
  const auto sprite = Resources::Load<Sprite>(folder + "/image_killsign_00");
  ASSERT_TRUE(sprite);
  EXPECT_EQ(sprite->Name(), "image_killsign_00");
  // The slash at the end of the folder is accepted, and the result shares its objects with Load
  // instead of making second copies.
  EXPECT_EQ(Resources::LoadAll<Sprite>(folder + "/").front(), sprite);
  EXPECT_TRUE(Resources::LoadAll<TextResource>(folder).empty());

  const auto made = std::make_shared<Texture>(2, 2);
  Resources::Add("Made/here", made);
  EXPECT_EQ(Resources::Load<Texture>("Made/here"), made);
  EXPECT_FALSE(Resources::Load<Sprite>("Made/here"));
  EXPECT_EQ(Resources::LoadAll<Resource>("Made").size(), 1u);
}

TEST_F(ResourcesTest, PathsCantLeadOutOfTheContentFolder) {
  struct Probe : Resource {};
  // Reports a failure if it is ever called, so a null result below can't come from a source that
  // was asked and found nothing.
  Resources::AddKind<Probe>([](const std::string& path) -> std::shared_ptr<Probe> {
    ADD_FAILURE() << path << " must be rejected before any source is asked";
    return nullptr;
  });
  // The length of 9 keeps the zero byte after the 8 letters. Without it the string would end at
  // the zero and be the valid path "pictures".
  const std::string zero("pictures\0", 9);
  for (const std::string& path : {std::string(), std::string("../packages"), std::string("a/../pictures"),
                                  std::string("/etc/hostname"), std::string("a\\b"), zero}) {
    EXPECT_FALSE(Resources::Load<Resource>(path)) << path;
    EXPECT_FALSE(Resources::Load<Probe>(path)) << path;
    EXPECT_TRUE(Resources::LoadAll<Resource>(path).empty()) << path;
  }
}

TEST(Picture, PngIsWrittenAndReadBack) {
  Texture drawn(3, 2, Color::Red);
  // With four bytes per pixel, the 3 by 2 picture has 24 bytes. Byte 5 lies in the second pixel
  // and byte 23 ends the last one, so swapped or lost bytes would show.
  drawn.Pixels()[5] = 77;
  drawn.Pixels().back() = 128;
  const std::string png = drawn.ToPng();
  const auto read = Texture::FromPng(png, "test");
  ASSERT_TRUE(read);
  EXPECT_EQ(read->Width(), 3);
  EXPECT_EQ(read->Height(), 2);
  EXPECT_EQ(read->Pixels(), drawn.Pixels());

  // A picture cut anywhere before its end mark, even to nothing, must give null rather than a
  // partly filled texture.
  for (std::size_t size = 0; size < png.size() - 12; ++size) {  // the last 12 bytes only mark the end
    EXPECT_FALSE(Texture::FromPng(png.substr(0, size), "cut")) << size;
  }
  EXPECT_FALSE(Texture::FromPng("<html>no picture</html>", "page"));
}

TEST(Picture, PaintsOnceAndOnlyWhenNeeded) {
  int times = 0;
  // The last byte counts the calls of the painter. Two reads of it add up to 1 + 1 = 2; painting
  // again would give 1 + 2 = 3.
  const Texture painted(
      1, 1, [&times] { return std::vector<std::uint8_t>{1, 2, 3, static_cast<std::uint8_t>(++times)}; });
  EXPECT_EQ(painted.Width(), 1);
  EXPECT_EQ(times, 0);
  EXPECT_EQ(painted.Pixels().back() + painted.Pixels().back(), 2);

  const TestFolder folder;
  const Files::Path file = folder / "picture.png";
  ASSERT_TRUE(Files::Write(file, Texture(2, 1, Color::Red).ToPng()));
  // Both textures are made while the file exists, but their pixels are read on first use: those of
  // `read` before the removal, those of `lost` after it.
  const auto read = Texture::FromFile(file), lost = Texture::FromFile(file);
  EXPECT_EQ(read->Pixels(), Texture(2, 1, Color::Red).Pixels());
  std::filesystem::remove(file);
  EXPECT_EQ(lost->Pixels(), Texture(2, 1).Pixels()) << "a picture whose file is gone must be transparent";
  EXPECT_FALSE(Texture::FromFile(file));
}

TEST(Picture, TooLargePicturesAreRefused) {
  // The text must be valid base64, because the decoded result is dereferenced without a check.
  const auto read = [](const char* base64) { return Texture::FromPng(*Crypto::FromBase64(base64), "test"); };
  EXPECT_TRUE(read(
      "iVBORw0KGgoAAAANSUhEUgAAEAAAAAABAQAAAAB2WlbRAAAADklEQVR42mNgGAUjGgAAAgEAAdzMQn4AAAAASUVORK5CYII="));
  EXPECT_FALSE(read(
      "iVBORw0KGgoAAAANSUhEUgAAEAEAAAABAQAAAACZmD3vAAAADklEQVR42mNgGAUjGwAAAgIAAXj995MAAAAASUVORK5CYII="));
  EXPECT_FALSE(
      read("iVBORw0KGgoAAAANSUhEUgAAAAEAABABAQAAAABQsGXqAAAAH0lEQVR42u3BAQ0AAADCoPdPbQ43oAAAAAAAAACAfwMgAgABN"
           "k63HgAAAABJRU5ErkJggg=="));
}

TEST(Files, UnfinishedFilesOfKilledProcessesAreRemoved) {
  const TestFolder folder;
  // `left` belongs to the file written below and is made an hour old; `running` belongs to another
  // file and is new.
  const Files::Path left = folder / "a.json.new-0123abcd", running = folder / "b.json.new-0123abcd";
  // Each stream closes at the end of its statement, so no later flush can change the time set
  // next.
  for (const auto& file : {left, running}) std::ofstream(file) << "{";
  std::filesystem::last_write_time(left,
                                   std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
  EXPECT_TRUE(Files::Write(folder / "a.json", "{}"));
  EXPECT_FALSE(Files::Exists(left));
  EXPECT_TRUE(Files::Exists(running)) << "the file must stay, because another process may be writing it";
}

TEST(Files, NamesFromOutsideCantLeadOutOfTheirFolder) {
  const std::vector<std::pair<std::string, std::string>> cases = {
      {"Weekly Cup", "Weekly Cup"},
      {"../../etc/passwd", "_.._.._etc_passwd"},
      {"", "_"},
      {"..", "_.."},
      {"a\nb\\c", "a_b_c"},
      {"\xd0\x9a\xd1\x83\xd0\xb1\xd0\xbe\xd0\xba", "\xd0\x9a\xd1\x83\xd0\xb1\xd0\xbe\xd0\xba"},
  };
  // Separators and line breaks become "_", and an empty name or a leading dot gets "_" in front:
  // "../../etc/passwd" turns into ".._.._etc_passwd" and then "_.._.._etc_passwd". Bytes above 127
  // stay as they are.
  for (const auto& [text, name] : cases) EXPECT_EQ(Files::PlainName(text), name);
  EXPECT_LT(Files::PlainName(std::string(5000, 'x')).size(), 200u);
}

TEST_F(ResourcesTest, AFileThatCannotBeWrittenLeavesNothingBehind) {
  const Files::Path folder = Files::PlayerFolder() / "written";
  // A folder with something in it can't be replaced by a file, so the write to its path has to
  // fail.
  ASSERT_TRUE(Files::MakeFolder(folder / "taken" / "by a folder"));
  EXPECT_FALSE(Files::Write(folder / "taken", "text"));
  EXPECT_TRUE(Files::Write(folder / "free", "old") && Files::Write(folder / "free", "text"));
  EXPECT_EQ(Files::Read(folder / "free"), "text");
  const auto files = std::filesystem::directory_iterator(folder);
  // The two entries are "taken" and "free"; a temporary file left by one of the writes would be a
  // third.
  EXPECT_EQ(std::distance(begin(files), end(files)), 2);
}
