// The texts of the game-center pages, by number, and the languages of their translation popup.
#pragma once

#include <map>
#include <string>

struct sqlite3;

class GCTextData {
 public:
  GCTextData(int no, std::string text) : no_(no), text_(std::move(text)) {}
  int getNo() const { return no_; }
  const std::string& getText() const { return text_; }

 private:
  int no_;
  std::string text_;
};

class GCTransLanguageData {
 public:
  GCTransLanguageData(int no, int languageType, int languageCode, std::string language, std::string code)
      : no_(no),
        type_(languageType),
        languageCode_(languageCode),
        language_(std::move(language)),
        code_(std::move(code)) {}
  int getNo() const { return no_; }
  int getlanguageType() const { return type_; }
  int getLanguageCode() const { return languageCode_; }
  const std::string& getLanguage() const { return language_; }
  const std::string& getLanguageCodeText() const { return code_; }

 private:
  int no_, type_, languageCode_;
  std::string language_, code_;
};

class GCTextDb {
 public:
  static GCTextDb& getInstance();
  static void reloadData();  // in the language that is current now

  std::string getGameCenterText(int no) const;  // empty when there is none
  bool checkLanguageType(int no) const { return languageTypes_.count(no) > 0; }
  const std::map<int, GCTransLanguageData>& getTransLanguages() const { return transLanguages_; }
  int getTransLanguageCount() const { return static_cast<int>(transLanguages_.size()); }
  const GCTransLanguageData* getTransLanguageCode(int languageCode) const;  // the one with the highest number

 private:
  GCTextDb();
  ~GCTextDb();
  void load();
  sqlite3* database_ = nullptr;
  std::map<int, GCTextData> languageTypes_, texts_;
  std::map<int, GCTransLanguageData> transLanguages_;
};

// The short way to one text.
std::string gcText(int no);
