// Texts in the player's language, by number, and the records of the numbered popups.
#pragma once

#include "data/DBData.h"

#define TEXT_COLUMNS(COLUMN, GROUP) COLUMN(Text, "text_%s", getText)
class TextData : public DBData {
  DATA_RECORD(TEXT_COLUMNS)
};
class UiData : public TextData {};
class GameCenterData : public TextData {};
class PromotionData : public TextData {};
class IntroData : public TextData {};
class MiniGameData : public TextData {};

#define LANGUAGE_COLUMNS(COLUMN, GROUP) COLUMN(Text, "language", getText)
class LanguageData : public DBData {
  DATA_RECORD(LANGUAGE_COLUMNS)
};

#define MENU_TEXT_COLUMNS(COLUMN, GROUP) \
  COLUMN(Int, "img_no", getImageNumber)  \
  COLUMN(Text, "text_%s", getText)
class MainMenuData : public DBData {
  DATA_RECORD(MENU_TEXT_COLUMNS)
};
class SideMenuData : public MainMenuData {};
class DrinkMenuData : public MainMenuData {};

#define POPUP_COLUMNS(COLUMN, GROUP) \
  COLUMN(Int, "type", getType)       \
  COLUMN(Text, "title_%s", getTitle) \
  COLUMN(Text, "text_%s", getText)   \
  COLUMN(Flag, "bExitBtn", getIsExitBtn)
class PopupData : public DBData {
  DATA_RECORD(POPUP_COLUMNS)
};
