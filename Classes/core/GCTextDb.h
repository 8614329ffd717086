// The texts of the game center, and the languages that its translation page offers.
#pragma once

#include <map>
#include <string>

struct sqlite3;

// A language that the translation page offers, with its name in the player's language.
struct GCTransLanguageData {
  int no = 0;
  int languageType = 0;  // the number of the player's language
  int languageCode = 0;
  std::string language;
  std::string languageCodeText;  // the translation service's code for the language
};

class GCTextDb {
 public:
  static GCTextDb& getInstance();
  static void reloadData();  // to be called when the language has changed

  std::string getGameCenterText(int no) const;  // empty for an unknown number
  bool checkLanguageType(int no) const { return languageTypes_.count(no) > 0; }
  const std::map<int, GCTransLanguageData>& getTransLanguages() const { return transLanguages_; }
  const GCTransLanguageData* getTransLanguageCode(int languageCode) const;  // null for an unknown code

 private:
  GCTextDb();
  ~GCTextDb();
  void load();
  sqlite3* database_ = nullptr;
  std::map<int, std::string> languageTypes_, texts_;
  std::map<int, GCTransLanguageData> transLanguages_;
};

// Short for `getGameCenterText`.
std::string gcText(int no);
// The numbers of texts that several pages show.
constexpr int kGCOk = 11, kGCNo = 67, kGCYes = 119, kGCSent = 51, kGCLastSeen = 43, kGCTryAgain = 135;
constexpr int kGCNetworkError = 56;  // "We cannot reach the server."
constexpr int kGCLevel = 132;        // "Lv %d"
constexpr int kGCNoRoom = 68;        // the device has no room left
