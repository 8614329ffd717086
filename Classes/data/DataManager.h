// The design data: records and texts of the game. Pointers and references to them stay valid until reloadData
// or destroyInstance is called.
#pragma once

#include <unordered_map>
#include <utility>
#include <vector>

#include "data/CharacterData.h"
#include "data/GoodsData.h"
#include "data/MiniGameRows.h"
#include "data/MissionData.h"
#include "data/ObjectData.h"
#include "data/TextTables.h"

// Keeps records in a vector, in the order their numbers were first added, with a map from each
// number to its place in the vector. Lookups by number go through the map, while all() gives the
// plain sequence. The two members must change together, and no record is ever removed, so a stored
// place stays correct. Adding can make the vector reallocate, so pointers from find() are only
// good once filling is finished.
template <class Record>
class DataTable {
 public:
  // A record with a negative number is dropped silently. A number that is already present replaces
  // the earlier record, so the last one added wins.
  void add(Record record) {
    if (record.getNo() < 0) return;
    // The size is read before the push below, so it is exactly the index the new record will get.
    // With three records present, a new number is mapped to place 3.
    auto [place, isNew] = places_.try_emplace(record.getNo(), records_.size());
    if (isNew) {
      // The number has already been read above, so moving the record away here is harmless.
      records_.push_back(std::move(record));
    } else {
      // The new record takes over the old one's place, so the order of all() does not change and
      // the map needs no update.
      records_[place->second] = std::move(record);
    }
  }
  // Gives null for an unknown number and reports nothing, which makes it suitable for testing
  // whether a record exists.
  const Record* find(int no) const {
    auto place = places_.find(no);
    return place == places_.end() ? nullptr : &records_[place->second];
  }
  // Reuses the const lookup. Casting the const away is allowed because this overload only runs on
  // a table that is not const itself.
  Record* find(int no) { return const_cast<Record*>(std::as_const(*this).find(no)); }
  const std::vector<Record>& all() const { return records_; }

 private:
  std::vector<Record> records_;
  std::unordered_map<int, size_t> places_;
};

// Owns the tables and answers lookups from them by record number. Most getters go through get(),
// which also reports a missing number, while the runQuery functions take SQL and fill a vector
// that the caller owns.
class DataManager {
 public:
  static DataManager& Instance();
  static void destroyInstance();  // call this when the databases have changed
  static void reloadData();       // call this when the language has changed

  bool isLoaded() const { return loaded_; }  // false if a table could not be read

  // A getter returns null if there is no such record.
  const FixedObjData* getFixedObjData(int no) const;
  // Here and in the getters below, __func__ is the name of the getter itself, so miss() learns
  // which lookup failed as well as the number.
  const AreaExpandData* getAreaExpandData(int no) const { return get(tables_.areaExpand, no, __func__); }
  const AreaExpandData* getAreaExpandDataByLevel(int areaType, int level) const;
  const CookTableData* getCookTableData(int no) const { return get(tables_.cookTable, no, __func__); }
  const SellTableData* getSellTableData(int no) const { return get(tables_.sellTable, no, __func__); }
  const TouchRewardData* getTouchRewardData(int no) const { return get(tables_.touchReward, no, __func__); }
  const GrowObjData* getGrowObjData(int no) const { return get(tables_.growObj, no, __func__); }
  const ItemData* getItemData(int no) const { return get(tables_.item, no, __func__); }
  // Searches the table directly instead of using get(), so an unknown product number gives null
  // without a call to miss().
  const ChargeData* getChargeData(int no) const { return tables_.charge.find(no); }
  const LevelData* getLevelData(int level) const { return get(tables_.level, level, __func__); }
  // Looks for the next level with find(), because not finding it is a normal answer here and
  // should not be reported as a miss. If the table ends at level 50, the result is false for 49
  // and true for 50, and also true for any higher level. Levels must be numbered without gaps, or
  // the level before a gap counts as the last.
  bool isLastLevel(int level) const { return tables_.level.find(level + 1) == nullptr; }
  const ChaObjData* getChaObjData(int no) const { return get(tables_.character, no, __func__); }
  const TipData* getTipData(int no) const { return get(tables_.tip, no, __func__); }
  const TipData* getTipDataRand() const;
  const MissionData* getMissionData(int no) const { return get(tables_.mission, no, __func__); }
  const DailySubMissionData* getDailySubMissionData(int no) const {
    return get(tables_.dailySubMission, no, __func__);
  }
  const AwardData* getAwardData(int no) const { return get(tables_.award, no, __func__); }
  const CollectionData* getCollectionData(int no) const { return get(tables_.collection, no, __func__); }
  const CollectionData* getCollectionDataContainsItem(int itemNo) const;
  const PopupData* getPopupData(int no) const { return get(tables_.popup, no, __func__); }
  const TextData* getTextData(int no) const { return get(tables_.text, no, __func__); }
  const UiData* getUiData(int no) const { return get(tables_.ui, no, __func__); }
  const GameCenterData* getGameCenterData(int no) const { return get(tables_.gameCenter, no, __func__); }
  const PromotionData* getPromotionData(int no) const { return get(tables_.promotion, no, __func__); }
  const IntroData* getIntroData(int no) const { return get(tables_.intro, no, __func__); }
  const MiniGameData* getMiniGameData(int no) const { return get(tables_.miniGame, no, __func__); }
  const MainMenuData* getMainMenuData(int no) const { return get(tables_.mainMenu, no, __func__); }
  const SideMenuData* getSideMenuData(int no) const { return get(tables_.sideMenu, no, __func__); }
  const DrinkMenuData* getDrinkMenuData(int no) const { return get(tables_.drinkMenu, no, __func__); }
  const LanguageData* getLanguageData(int no) const { return get(tables_.language, no, __func__); }
  // Returns a vector in the order of loading, not a map. Use getLanguageData to look up by number,
  // as a position in this vector need not equal the record's number.
  const std::vector<LanguageData>& getLanguageDataMap() const { return tables_.language.all(); }
  // The key is built by the same function that numbers the records in MiniGameRows.h, so both
  // sides must keep using it. Board 2 with bingo 3 looks for record 20003.
  const MiniBingoBingoRewardData* getMiniBingoBingoRewardData(int board, int bingo) const {
    return get(tables_.bingoReward, bingoRecordNo(board, bingo), __func__);
  }
  // Uses the combined key too, so board 1 with index 24 looks for record 10024. The index has to
  // stay below 10000, or the key would belong to another board.
  const MiniBingoBoardData* getMiniBingoBoardData(int board, int index) const {
    return get(tables_.bingoBoard, bingoRecordNo(board, index), __func__);
  }
  // One record exists per board here, so the board number is the whole key.
  const MiniBingoBoardRewardData* getMiniBingoBoardRewardData(int board) const {
    return get(tables_.bingoBoardReward, board, __func__);
  }
  const MiniBingoCostData* getMiniBingoCostData(int no) const { return get(tables_.bingoCost, no, __func__); }
  const MiniGachaRewardData* getMiniGachaRewardData(int no) const {
    return get(tables_.gachaReward, no, __func__);
  }

  // Texts by number; an unknown number gives an empty text.
  static const std::string& text(int no);
  static const std::string& uiText(int no);
  static std::string chargeName(const ChargeData& item);  // such as "10 Coupons"
  static const std::string& gameCenterText(int no);

  // `index` is a place in the list of all guests, delivery scooters or materials, which is sorted by number.
  // Past the end of the list the result is null.
  const std::vector<int>& getGuestNoList() const { return guests_; }
  // Takes a position and not a guest number. For a number taken from getGuestNoList(), use
  // getChaObjData instead.
  const ChaObjData* getGuestData(int index) const;
  const ChaObjData* getDeliveryData(int index) const;
  const GrowObjData* getMaterialData(int index) const;
  int getGuestNoRand() const;

  int getPopularDataKeepTableLimitNum(int popularity) const;  // how many keep tables the popularity allows
  // The lowest popularity that allows more keep tables than `popularity`, or `popularity` if there is none.
  int getPopularDataNextKeepTableLimitPopular(int popularity) const;
  int getPopularDataMaxPopular() const;

  // The objects that become available at exactly this level.
  void findFixedObjectNoByLevelWithoutDeleted(std::vector<int>& numbers, int level) const;

  // Fills `numbers` with the first column of the rows that `sql` selects. `values` replace the "?" signs in
  // `sql`, in the same order.
  void runQuery(const std::string& sql, std::vector<int>& numbers,
                std::initializer_list<int> values = {}) const;
  // This and the four functions below hand out plain structs through `rows`. They are const and
  // leave the tables as they are, so the results belong to the caller and do not depend on a
  // reload.
  void runQueryShipData(const std::string& sql, std::vector<TreaSureShipData>& rows) const;
  void runQueryShipSmallSpotData(const std::string& sql, std::vector<TreaSureShipSmallSpotData>& rows) const;
  void runQueryShipBigSpotData(const std::string& sql, std::vector<TreaSureShipBigSpotData>& rows) const;
  void runQueryiLandData(const std::string& sql, std::vector<TreaSureIlandData>& rows) const;
  void runQueryRoulette(const std::string& sql, std::vector<RouletteData>& rows) const;

  ~DataManager();

 private:
  // Each table has its own numbering, so the same number may occur in several of them without
  // conflict. As one aggregate, the tables can be replaced or emptied together by a single
  // assignment.
  struct Tables {
    DataTable<AreaExpandData> areaExpand;
    DataTable<AwardData> award;
    DataTable<ChaObjData> character;
    DataTable<ChargeData> charge;
    DataTable<CollectionData> collection;
    DataTable<FixedObjData> fixedObj;
    DataTable<CookTableData> cookTable;
    DataTable<SellTableData> sellTable;
    DataTable<GrowObjData> growObj;
    DataTable<ItemData> item;
    DataTable<LevelData> level;
    // The records of this table and the next are numbered by board and line or cell together, so a
    // board number alone finds nothing in them.
    DataTable<MiniBingoBingoRewardData> bingoReward;
    DataTable<MiniBingoBoardData> bingoBoard;
    DataTable<MiniBingoBoardRewardData> bingoBoardReward;
    DataTable<MiniBingoCostData> bingoCost;
    DataTable<MiniGachaRewardData> gachaReward;
    DataTable<MissionData> mission;
    DataTable<DailySubMissionData> dailySubMission;
    DataTable<PopularData> popular;
    DataTable<PopupData> popup;
    DataTable<TextData> text;
    DataTable<TipData> tip;
    DataTable<GameCenterData> gameCenter;
    DataTable<PromotionData> promotion;
    DataTable<UiData> ui;
    DataTable<IntroData> intro;
    DataTable<MiniGameData> miniGame;
    DataTable<MainMenuData> mainMenu;
    DataTable<SideMenuData> sideMenu;
    DataTable<DrinkMenuData> drinkMenu;
    DataTable<TouchRewardData> touchReward;
    DataTable<LanguageData> language;
  };

  // Private, so code outside the class reaches the data through Instance().
  DataManager();
  bool open(const std::string& design, const std::string& texts);
  bool loadData();
  template <class Record>
  void load(DataTable<Record>& table, const std::string& source, const std::string& texts = {});
  void loadWords();
  template <class Row, class Read>
  void query(const std::string& sql, std::vector<Row>& rows, const char* caller, Read read) const;
  // The common path of the getters: it searches the table, passes a failed lookup to miss(), and
  // still returns null. Callers therefore have to check the result even though the miss has been
  // reported.
  template <class Record>
  const Record* get(const DataTable<Record>& table, int no, const char* lookup) const {
    const Record* record = table.find(no);
    if (!record) miss(lookup, no);
    return record;
  }
  void miss(const char* lookup, int no) const;

  // A raw SQLite handle, which does not close itself when this object goes away. It must be closed
  // explicitly.
  sqlite3* database_ = nullptr;
  // Starts as false, so isLoaded() is false until loading sets it.
  bool loaded_ = false;
  std::string language_;
  Tables tables_;
  // These hold record numbers rather than pointers, so they do not dangle when a table's vector
  // moves its records. getGuestNoList() hands out guests_ by reference, so that reference follows
  // any later change to the list.
  std::vector<int> guests_, deliveries_, materials_;
};
