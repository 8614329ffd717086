// Every picture, sheet, sound and file that the code names must be in the content.

// g++ 12 warns of std::regex without reason when the sanitizers are on.
#pragma GCC diagnostic ignored "-Wmaybe-uninitialized"
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <pugixml.hpp>
#include <regex>
#include <set>
#include <sstream>

namespace fs = std::filesystem;

namespace {

fs::path content() {
  const char* path = std::getenv("MG3_CONTENT");
  return path ? fs::path(path) : fs::path(CONTENT);
}

std::string read(const fs::path& path) {
  std::ostringstream text;
  text << std::ifstream(path, std::ios::binary).rdbuf();
  return text.str();
}

// Adds the names of all animations in a resource pack.
void addPacked(const std::string& pack, std::set<std::string>& names) {
  const std::string ending = ".sam";
  for (size_t at = 0; (at = pack.find(ending, at)) != std::string::npos; at += ending.size()) {
    size_t first = at;
    while (first > 0 && (std::isalnum(static_cast<unsigned char>(pack[first - 1])) || pack[first - 1] == '_'))
      --first;
    names.insert(pack.substr(first, at + ending.size() - first));
  }
}

// Returns all names by which the code may ask for pictures and other files. The file a/b/c.png has three:
// "a/b/c.png", "b/c.png" and "c.png".
std::set<std::string> namesInContent() {
  std::set<std::string> names;
  for (const auto& entry : fs::recursive_directory_iterator(content())) {
    if (!entry.is_regular_file()) continue;
    std::string path = fs::relative(entry.path(), content()).string();
    for (size_t slash = 0; slash != std::string::npos; slash = path.find('/', slash + 1)) {
      names.insert(path.substr(slash == 0 ? 0 : slash + 1));
    }
    if (entry.path().extension() == ".rpk") addPacked(read(entry.path()), names);
    pugi::xml_document document;
    if (entry.path().extension() != ".plist" || !document.load_file(entry.path().c_str())) continue;
    for (pugi::xpath_node key :
         document.select_nodes("/plist/dict/key[.='frames']/following-sibling::dict[1]/key")) {
      names.insert(key.node().text().get());
    }
  }
  return names;
}

// For a format such as "splash_%d.png" one fitting picture is enough.
bool has(const std::set<std::string>& names, const std::string& wanted) {
  if (wanted.find('%') == std::string::npos) return names.count(wanted) > 0;
  std::string form = std::regex_replace(wanted, std::regex(R"([.+*()\[\]])"), R"(\$&)");
  form = std::regex_replace(form, std::regex(R"(%0?\d*d)"), R"(\d+)");
  std::regex pattern(std::regex_replace(form, std::regex("%s"), ".+"));
  return std::any_of(names.begin(), names.end(),
                     [&](const auto& name) { return std::regex_match(name, pattern); });
}

TEST(Names, TheContentHasEveryNameInTheCode) {
  std::set<std::string> names = namesInContent();
  ASSERT_FALSE(names.empty()) << "make the content first";
  const std::regex literal(R"re("([a-zA-Z0-9%][\w%./-]*\.(?:png|plist|fnt|sam|ogg|tmx|rpk|ttf))")re");
  const std::regex frame(R"re(\.frame = "([\w%]+)")re");
  const std::regex button(R"re(SpriteMenuItem([13]?)\(\s*"([\w%]+)")re");
  for (const auto& entry : fs::recursive_directory_iterator(CODE)) {
    if (entry.path().extension() != ".cpp") continue;
    std::string code = read(entry.path());
    auto expect = [&](const std::string& name) {
      EXPECT_TRUE(has(names, name)) << entry.path().filename().string() << " asks for " << name;
    };
    for (std::sregex_iterator i(code.begin(), code.end(), literal), end; i != end; ++i) expect((*i)[1]);
    for (std::sregex_iterator i(code.begin(), code.end(), frame), end; i != end; ++i)
      expect((*i)[1].str() + ".png");
    for (std::sregex_iterator i(code.begin(), code.end(), button), end; i != end; ++i) {
      std::string base = (*i)[2], kind = (*i)[1];
      expect(base + ".png");
      if (kind != "1") expect(base + "_pressed.png");
      if (kind == "3") expect(base + "_inactive.png");
    }
  }
}

}  // namespace
