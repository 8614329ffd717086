#include "Packages.h"

#include <json/json.h>
#include <minizip/zip.h>

#include <algorithm>
#include <ctime>
#include <fstream>
#include <iostream>
#include <set>

#include "Texts.h"
#include "pictures/Picture.h"

namespace fs = std::filesystem;

namespace {

struct Package {
  const char* number;              // the package's number in the servers' answers
  const char* tree;                // the package's folder in "download/files"
  std::vector<const char*> parts;  // the files and folders of `tree` to pack; empty: all
};

// Players download only a few of the pictures. All others come with the application.
const Package kPackages[] = {
    {"2", "fixedImage", {"images/title_bg.png", "images/loading_bg.png"}},
    {"1", "fluidImage", {"images/title_bg.png"}},
    {"3", "dataDb", {}},
    {"4", "languageDb", {}},
};

std::set<std::string> filesOf(const Package& package, const fs::path& tree) {
  std::set<std::string> names;
  auto add = [&](const fs::path& path) { names.insert(path.lexically_relative(tree).generic_string()); };
  for (const char* part : package.parts.empty() ? std::vector<const char*>{""} : package.parts) {
    fs::path path = tree / part;
    if (fs::is_regular_file(path)) add(path);
    if (!fs::is_directory(path)) continue;
    for (const auto& entry : fs::recursive_directory_iterator(path)) {
      if (entry.is_regular_file()) add(entry.path());
    }
  }
  return names;
}

bool addEntry(zipFile zip, const std::string& name, const std::string& bytes) {
  zip_fileinfo info{};
  info.tmz_date.tm_year = 1980;  // a fixed date, so that the same content gives the same archive
  info.tmz_date.tm_mday = 1;
  return zipOpenNewFileInZip(zip, name.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED,
                             Z_DEFAULT_COMPRESSION) == ZIP_OK &&
         zipWriteInFileInZip(zip, bytes.data(), static_cast<unsigned>(bytes.size())) == ZIP_OK &&
         zipCloseFileInZip(zip) == ZIP_OK;
}

// Writes an entry for each folder before its files: the game makes only folders that have an entry.
bool writeArchive(const fs::path& file, const fs::path& tree, const std::set<std::string>& names) {
  zipFile zip = zipOpen64(file.c_str(), APPEND_STATUS_CREATE);
  if (!zip) return false;
  bool good = true;
  std::set<std::string> folders;
  for (const std::string& name : names) {
    for (size_t slash = name.find('/'); slash != std::string::npos; slash = name.find('/', slash + 1)) {
      std::string folder = name.substr(0, slash + 1);
      if (folders.insert(folder).second) good = good && addEntry(zip, folder, "");
    }
    good = good && addEntry(zip, name, readFile(tree / name));
  }
  return zipClose(zip, nullptr) == ZIP_OK && good;
}

int versionOfToday() {
  std::time_t now = std::time(nullptr);
  std::tm day = *std::gmtime(&now);
  return (((day.tm_year % 100) * 100 + day.tm_mon + 1) * 100 + day.tm_mday) * 100 + day.tm_hour;
}

bool writeMessages(const fs::path& content, const fs::path& file) {
  Schema schema;
  Translations translations;
  if (!readSchema(content, schema) || !translations.read(content)) return false;
  std::ofstream out(file, std::ios::binary);
  out << "name";
  for (const Language& language : kLanguages) out << '\t' << language.code;
  const TsvTable& messages = schema.sources["messages"];
  for (const TsvTable::Row& row : messages.rows) {
    const EnglishText text{messages.cell(row, "text_us"), placeOf("messages", row, "text_us")};
    out << '\n' << row.cells[0];
    for (const Language& language : kLanguages) out << '\t' << translations.translate(text, language);
  }
  out << '\n';
  return out.good();
}

}  // namespace

bool makePackages(const MakerPaths& paths) {
  fs::path out = paths.out.string() + ".server", files = paths.out / "download" / "files";
  fs::create_directories(out / "packages");
  fs::copy(paths.source / "server", out, fs::copy_options::overwrite_existing | fs::copy_options::recursive);
  if (!writeMessages(paths.source, out / "messages.tsv")) return false;
  for (const char* database : {"dataDb/datadb", "languageDb/languagedb"}) {
    if (!fs::exists(files / database)) continue;
    const fs::path file = out / fs::path(database).filename(), fresh = file.string() + ".new";
    fs::copy_file(files / database, fresh, fs::copy_options::overwrite_existing);
    fs::rename(fresh, file);  // a running server goes on with the old file
  }

  Json::Value earlier, manifest(Json::objectValue);
  std::ifstream manifestFile(out / "packages.json");
  Json::parseFromStream(Json::CharReaderBuilder(), manifestFile, &earlier, nullptr);
  int version = 0;  // of all packages, since the application names only one
  bool isNew = false;
  for (const Package& package : kPackages) {
    std::string name = std::string(package.tree) + ".zip";
    fs::path file = out / "packages" / name, fresh = file.string() + ".new";
    std::set<std::string> names = filesOf(package, files / package.tree);
    if (names.empty()) continue;
    if (!writeArchive(fresh, files / package.tree, names)) {
      std::cerr << "cannot write " << fresh << "\n";
      return false;
    }
    version = std::max(version, earlier[package.number]["version"].asInt());
    isNew = isNew || readFile(fresh) != readFile(file);
    fs::rename(fresh, file);
    Json::Value& entry = manifest[package.number];
    entry["file"] = name;
    entry["size"] = Json::UInt64(fs::file_size(file));
  }
  if (isNew) version = std::max(version + 1, versionOfToday());
  for (Json::Value& entry : manifest) entry["version"] = version;
  std::ofstream(out / "packages.json") << manifest;
  return true;
}
