// The characters of the game, the texts that they say, and the tips of the loading page.
#pragma once

#include <array>
#include <vector>

#include "data/DBData.h"

#define CHAR_WORD_COLUMNS(COLUMN, GROUP) \
  COLUMN(Int, "charNo", getCharNo)       \
  COLUMN(Text, "type", getStrType)       \
  COLUMN(Text, "word_%s", getWord)

// A text that a character says. `getType` returns the occasion, a ChaObject::Word.
class CharWordData : public DBData {
  DATA_RECORD(CHAR_WORD_COLUMNS)
  static constexpr int kTypes = 11;
  int getType() const;
};

#define CHARACTER_COLUMNS(COLUMN, GROUP)              \
  COLUMN(Int, "type", getType)                        \
  COLUMN(Text, "textureFilePath", getTextureFilePath) \
  COLUMN(Text, "imageName", getImageName)             \
  COLUMN(Text, "soundFilePath", getSoundFilePath)

// getType: 1 staff, 2 guest, 3 delivery vehicle.
class ChaObjData : public DBData {
  DATA_RECORD(CHARACTER_COLUMNS)
  void addWordData(int type, const CharWordData& word);
  const std::string& getWordRand(int type) const;  // empty if the character has no text of this type

 private:
  std::array<std::vector<CharWordData>, CharWordData::kTypes> words_;
};

#define TIP_COLUMNS(COLUMN, GROUP) \
  COLUMN(Int, "iconNo", getIconNo) \
  COLUMN(Text, "text_%s", getText)
class TipData : public DBData {
  DATA_RECORD(TIP_COLUMNS)
};
