// Translates a text that a player has written.
#pragma once

#include <string>

#include "engine/graphics/Label.h"
#include "engine/services/Http.h"
#include "engine/ui/Menu.h"
#include "engine/ui/ScrollView.h"
#include "gamecenter/widgets/GCPage.h"

class GCTransLanguage : public GCPage {
 public:
  static GCTransLanguage* create(const std::string& text);
  static void Show(const std::string& text);  // in front of everything else
  bool Init(const std::string& text);

  void requestTransLanguage();
  void responseTransLanguage(const HttpResponse& response);
  void clickSourceLanguage(Node* sender);
  void clickTargetLanguage(Node* sender);
  void selectSourceLanguage(Node* row);
  void selectTargetLanguage(Node* row);
  void clickTrans(Node* sender) { requestTransLanguage(); }
  // Turns the game's number of a language into the number that the translation page uses for it.
  static int getLanguageCode(int languageType);
  void onExit() override;

 private:
  struct Board {
    Ptr<ScrollView> view;
    Ptr<Label> text;
    void show(const std::string& words);
  };
  Board addBoard(int caption, float y);
  MenuItem* addLanguageButton(float y, int code, void (GCTransLanguage::*click)(Node*));
  void openList(const ItemCallback& select);
  void closeList();
  void endBusy();

  std::string text_;
  Board source_, translation_;
  Ptr<MenuItem> sourceButton_, targetButton_;
  WeakPtr<Node> list_;
  bool busy_ = false;
};

constexpr int kTranslateText = 121;  // of the game center
MenuItem* TranslateButton(const ItemCallback& callback);
void AddTranslateButton(Node* page, const Point& place, const ItemCallback& callback);
