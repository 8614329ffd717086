#include "core/GCTextDb.h"

#include "core/DownFileUtils.h"
#include "core/LanguageUtil.h"
#include "core/MyUtil.h"
#include "core/Sqlite.h"

GCTextDb& GCTextDb::getInstance() {
  static GCTextDb database;
  return database;
}

GCTextDb::GCTextDb() {
  std::string copy = DownFileUtils::Instance().getWritablePath() + "GameCenterDb";
  MyUtil::copyFile("GameCenterDb", copy);
  database_ = openInMemory(copy);
  load();
}

GCTextDb::~GCTextDb() { sqlite3_close(database_); }

void GCTextDb::reloadData() { getInstance().load(); }

void GCTextDb::load() {
  languageTypes_.clear();
  texts_.clear();
  transLanguages_.clear();
  SqlQuery types(database_, "SELECT no,text FROM languageType ORDER BY no");
  while (types.next()) languageTypes_[types.integer(0)] = types.text(1);

  int language = LanguageUtil::Instance().getCurrentLanguageType();
  bool known = checkLanguageType(language);
  std::string column = known ? LanguageUtil::Instance().getCurrentLanguageChar() : "us";
  SqlQuery texts(database_, "SELECT no,text_" + column + " FROM gameCenterText ORDER BY no");
  while (texts.next()) texts_[texts.integer(0)] = texts.text(1);

  SqlQuery languages(
      database_,
      "SELECT a.no, language_type, language_code, a.language, b.code FROM transLanguage a "
      "INNER JOIN transLanguageCode b ON a.language_code = b.no WHERE a.language_type = ? ORDER BY sort");
  if (!languages) return;
  languages.bind(1, known ? language : kEnglishLanguage);
  while (languages.next()) {
    const int no = languages.integer(0);
    transLanguages_[no] = {no, languages.integer(1), languages.integer(2), languages.text(3),
                           languages.text(4)};
  }
}

std::string GCTextDb::getGameCenterText(int no) const {
  auto found = texts_.find(no);
  return found == texts_.end() ? std::string() : found->second;
}

const GCTransLanguageData* GCTextDb::getTransLanguageCode(int languageCode) const {
  for (auto language = transLanguages_.rbegin(); language != transLanguages_.rend(); ++language) {
    if (language->second.languageCode == languageCode) return &language->second;
  }
  return nullptr;
}

std::string gcText(int no) { return GCTextDb::getInstance().getGameCenterText(no); }
