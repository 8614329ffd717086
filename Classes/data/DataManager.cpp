#include "data/DataManager.h"

#include <algorithm>
#include <memory>

#include "app/GameCenterAdaptor.h"
#include "core/DownFileUtils.h"
#include "core/LanguageUtil.h"
#include "core/MyUtil.h"
#include "core/TextFormat.h"
#include "engine/base/Log.h"
#include "engine/services/Files.h"

namespace {

std::unique_ptr<DataManager>& holder() {
  static std::unique_ptr<DataManager> manager;
  return manager;
}

std::vector<std::string> sourcesOf(const std::string& database) {
  const std::string found = DownFileUtils::Instance().getFullPath(database);
  const std::string packaged = "download/files/" + database;
  return found == packaged ? std::vector{packaged} : std::vector{found, packaged};
}

std::string copyOf(const std::string& source, const std::string& name) {
  const std::string copy = DownFileUtils::Instance().getWritablePath() + name;
  MyUtil::copyFile(source, copy);
  return copy;
}

}  // namespace

DataManager& DataManager::Instance() {
  if (!holder()) holder().reset(new DataManager);
  return *holder();
}

void DataManager::destroyInstance() {
  logLine("DATAMANAGER - destroy");
  holder().reset();
}

void DataManager::reloadData() {
  if (holder() && !holder()->loadData()) holder().reset();
  Instance();
}

// Uses the packaged design data or texts if the downloaded ones are damaged. The next start of the game then
// downloads them again.
DataManager::DataManager() {
  const auto designs = sourcesOf("dataDb/datadb"), allTexts = sourcesOf("languageDb/languagedb");
  for (const std::string& design : designs) {
    for (const std::string& texts : allTexts) {
      if (open(design, texts) && loadData()) {
        if (design == designs.back()) GameCenterAdaptor::FetchDesignDataAgain();
        if (texts == allTexts.back()) GameCenterAdaptor::FetchTextsAgain();
        return;
      }
      logLine("%s and %s cannot be used", design.c_str(), texts.c_str());
    }
  }
}

DataManager::~DataManager() { sqlite3_close(database_); }

bool DataManager::open(const std::string& design, const std::string& texts) {
  const std::string textCopy = copyOf(texts, "languagedb_copy");
  std::string error;
  sqlite3_close(database_);
  database_ = openInMemory(copyOf(design, "datadb_copy"), &error);
  if (!database_) {
    logLine("OPEN : FAIL FILE DB (DATA MANAGER) , %s", error.c_str());
    return false;
  }
  logLine("DB OPEN COMPLETE");
  if (SqlQuery(database_, "ATTACH DATABASE ? AS 'langdb'").bind(1, textCopy).run()) return true;
  logLine("SQL error: %s\n", sqlite3_errmsg(database_));
  return false;
}

// `source` is a table of the design data, `texts` a table of texts. If both are given, reads only the rows
// whose number is in both tables.
template <class Record>
void DataManager::load(DataTable<Record>& table, const std::string& source, const std::string& texts) {
  const std::string key = std::string("origin.") + Record::kKey;
  std::string from = source.empty() ? "langdb." + texts + " origin" : source + " origin";
  if (!source.empty() && !texts.empty()) from += " INNER JOIN langdb." + texts + " lang ON lang.no = " + key;
  std::string sql = "SELECT " + key + Record::columnNames() + " FROM " + from + " ORDER BY " + key;
  MyUtil::replaceString(sql, "%s", language_);
  SqlQuery query(database_, sql);
  while (query.next()) {
    Record record;
    record.read({query});
    if constexpr (requires { record.finish(); }) record.finish();
    table.add(std::move(record));
  }
  if (query.reachedEnd()) return;
  loaded_ = false;
  assertLine("cannot read " + source + " " + texts);
}

bool DataManager::loadData() {
  loaded_ = true;  // `load` sets it to false when it cannot read a table
  language_ = LanguageUtil::Instance().getCurrentLanguageChar();
  tables_ = {};
  load(tables_.areaExpand, "expandT", "expandtextT");
  load(tables_.award, "awardT", "awardtextT");
  load(tables_.character, "characterT");
  loadWords();
  load(tables_.charge, "chargeT");
  load(tables_.collection, "collectionT", "collectiontextT");
  load(tables_.fixedObj, "fixedObjectT", "fixedObjectTextT");
  load(tables_.cookTable, "cookTableT");
  load(tables_.sellTable, "sellTableT");
  load(tables_.growObj, "growObjectT", "growObjecttextT");
  load(tables_.item, "itemT", "itemtextT");
  load(tables_.level, "levelT");
  load(tables_.bingoReward, "miniBingoRewardT");
  load(tables_.bingoBoard, "miniBoardT");
  load(tables_.bingoBoardReward, "miniBoardRewardT");
  load(tables_.bingoCost, "miniCostT");
  load(tables_.gachaReward, "miniGachaRewardT");
  load(tables_.mission, "missionT", "missiontextT");
  load(tables_.dailySubMission, "dailySubMissionT", "dailySubMissiontextT");
  load(tables_.popular, "popularT");
  load(tables_.popup, "popupT", "popuptextT");
  load(tables_.text, "textT", "texttextT");
  load(tables_.tip, "tipT", "tiptextT");
  load(tables_.gameCenter, "", "gamecentertextT");
  load(tables_.promotion, "", "promotiontextT");
  load(tables_.ui, "", "uitextT");
  load(tables_.intro, "", "introtextT");
  load(tables_.miniGame, "", "minigametextT");
  load(tables_.mainMenu, "", "mainmenutextT");
  load(tables_.sideMenu, "", "sidemenutextT");
  load(tables_.drinkMenu, "", "drinkmenutextT");
  load(tables_.touchReward, "touchRewardT");
  load(tables_.language, "", "languagetextT");

  constexpr int kGuest = 2, kDelivery = 3, kMaterial = 2;
  const char* characters = "SELECT no FROM characterT WHERE type=? ORDER BY no";
  runQuery(characters, guests_, {kGuest});
  runQuery(characters, deliveries_, {kDelivery});
  runQuery("SELECT no FROM growObjectT WHERE groupType=? ORDER BY no", materials_, {kMaterial});

  // Only checks that these tables can be read. The mini-games read them later.
  for (const char* table :
       {"treasureShip", "treasureSmallSpot", "treasureBigSpot", "treasureIland", "rouletteData"}) {
    loaded_ = SqlQuery(database_, std::string("SELECT * FROM ") + table).run() && loaded_;
  }
  return loaded_;
}

void DataManager::loadWords() {
  DataTable<CharWordData> words;
  load(words, "charWordT", "charWordtextT");
  for (const CharWordData& word : words.all()) {
    ChaObjData* character = tables_.character.find(word.getCharNo());
    if (character && word.getType() >= 0) {
      character->addWordData(word.getType(), word);
    } else {
      logLine("speech word %d belongs nowhere", word.getNo());
    }
  }
}

void DataManager::miss(const char* lookup, int no) const {
  assertLineAt("DataManager", lookup, __LINE__, "no record " + std::to_string(no));
}

const FixedObjData* DataManager::getFixedObjData(int no) const {
  const FixedObjData* record = tables_.fixedObj.find(no);
  if (record) return record;
  logLine("Cannot find FixedObject no : %d", no);
  miss(__func__, no);
  return nullptr;
}

const AreaExpandData* DataManager::getAreaExpandDataByLevel(int areaType, int level) const {
  const AreaExpandData* found = nullptr;
  for (const AreaExpandData& record : tables_.areaExpand.all()) {
    if (record.getType() == areaType && record.getLevel() == level) found = &record;
  }
  if (!found) miss(__func__, level);
  return found;
}

const CollectionData* DataManager::getCollectionDataContainsItem(int itemNo) const {
  for (const CollectionData& record : tables_.collection.all()) {
    if (record.containsItem(itemNo)) return &record;
  }
  return nullptr;
}

const TipData* DataManager::getTipDataRand() const {
  const std::vector<TipData>& tips = tables_.tip.all();
  return tips.empty() ? nullptr : &tips[MyUtil::get_rand() % tips.size()];
}

namespace {

const std::string& textOf(const TextData* data, const char* table, int no) {
  static const std::string none;
  if (!data) logLine("%s has no row %d", table, no);
  return data ? data->getText() : none;
}

}  // namespace

const std::string& DataManager::text(int no) { return textOf(Instance().getTextData(no), "textT", no); }
std::string DataManager::chargeName(const ChargeData& item) {
  constexpr int kGold = 260, kCoupons = 261;
  return fillText(uiText(item.getType() == 0 ? kGold : kCoupons), {MyUtil::commify(item.getReward())});
}
const std::string& DataManager::uiText(int no) { return textOf(Instance().getUiData(no), "uitextT", no); }
const std::string& DataManager::gameCenterText(int no) {
  return textOf(Instance().getGameCenterData(no), "gamecentertextT", no);
}

namespace {

int numberAt(const std::vector<int>& numbers, int index) {
  return index >= 0 && index < static_cast<int>(numbers.size()) ? numbers[index] : -1;
}

int pick(const std::vector<int>& numbers) {
  return numbers.empty() ? 0 : numbers[MyUtil::random_int(0, static_cast<int>(numbers.size()) - 1)];
}

}  // namespace

const ChaObjData* DataManager::getGuestData(int index) const {
  return tables_.character.find(numberAt(guests_, index));
}
const ChaObjData* DataManager::getDeliveryData(int index) const {
  return tables_.character.find(numberAt(deliveries_, index));
}
const GrowObjData* DataManager::getMaterialData(int index) const {
  return tables_.growObj.find(numberAt(materials_, index));
}
int DataManager::getGuestNoRand() const { return pick(guests_); }

int DataManager::getPopularDataKeepTableLimitNum(int popularity) const {
  int limit = 0;
  for (const PopularData& row : tables_.popular.all()) {
    if (row.getNo() > popularity) break;
    limit = row.getKeepTableLimitNum();
  }
  return limit;
}

int DataManager::getPopularDataNextKeepTableLimitPopular(int popularity) const {
  int limit = getPopularDataKeepTableLimitNum(popularity);
  for (const PopularData& row : tables_.popular.all()) {
    if (row.getKeepTableLimitNum() > limit) return row.getNo();
  }
  return popularity;
}

int DataManager::getPopularDataMaxPopular() const {
  return tables_.popular.all().empty() ? 0 : tables_.popular.all().back().getNo();
}

void DataManager::findFixedObjectNoByLevelWithoutDeleted(std::vector<int>& numbers, int level) const {
  runQuery("SELECT no FROM fixedObjectT WHERE enabledLevel=? AND isDelete=0 ORDER BY no", numbers, {level});
}

void DataManager::runQuery(const std::string& sql, std::vector<int>& numbers,
                           std::initializer_list<int> values) const {
  numbers.clear();
  SqlQuery query(database_, sql);
  if (!query) return assertLine("runQuery cannot run " + sql);
  int place = 0;
  for (int value : values) query.bind(++place, value);
  while (query.next()) numbers.push_back(query.integer(0));
}

template <class Row, class Read>
void DataManager::query(const std::string& sql, std::vector<Row>& rows, const char* caller, Read read) const {
  rows.clear();
  SqlQuery query(database_, sql);
  if (!query) return assertLine(std::string(caller) + " cannot run " + sql);
  while (query.next()) rows.push_back(read(query));
}

void DataManager::runQueryShipData(const std::string& sql, std::vector<TreaSureShipData>& rows) const {
  query(sql, rows, __func__, [](SqlQuery& q) { return TreaSureShipData{q.integer(0), q.text(1)}; });
}
void DataManager::runQueryShipSmallSpotData(const std::string& sql,
                                            std::vector<TreaSureShipSmallSpotData>& rows) const {
  query(sql, rows, __func__, [](SqlQuery& q) {
    return TreaSureShipSmallSpotData{q.integer(0), q.integer(1), q.integer(2), q.integer(3), q.integer(4)};
  });
}
void DataManager::runQueryShipBigSpotData(const std::string& sql,
                                          std::vector<TreaSureShipBigSpotData>& rows) const {
  query(sql, rows, __func__, [](SqlQuery& q) {
    return TreaSureShipBigSpotData{q.integer(0), q.integer(1), q.integer(2)};
  });
}
void DataManager::runQueryiLandData(const std::string& sql, std::vector<TreaSureIlandData>& rows) const {
  query(sql, rows, __func__, [](SqlQuery& q) {
    return TreaSureIlandData{q.integer(0), q.integer(1), q.integer(2), q.integer(3), q.text(4)};
  });
}
void DataManager::runQueryRoulette(const std::string& sql, std::vector<RouletteData>& rows) const {
  query(sql, rows, __func__, [](SqlQuery& q) {
    return RouletteData{q.integer(0), q.integer(1), q.integer(2)};
  });
}
