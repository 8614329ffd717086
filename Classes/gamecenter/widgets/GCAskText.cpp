#include "gamecenter/widgets/GCAskText.h"

#include "gamecenter/widgets/GCPopup.h"
#include "gamecenter/widgets/TextFieldTTFEx.h"
#include "ui/LabelSprite.h"

void AskText(Node* page, int mostCharacters, const Callback<void(const std::string&)>& done,
             const Callback<void()>& cancelled, const std::string& text) {
  EndQuestion();
  TextFieldTTFEx* field = TextFieldTTFEx::textFieldWithPlaceHolderEx("", kTextFont, 16);
  field->SetMaxLen(mostCharacters);
  field->SetShortLen(mostCharacters + 1);
  field->SetOnCompleteDelegate({field,
                                [field, done](Node*) {
                                  field->removeFromParent();
                                  done(field->OriString());
                                }},
                               {field, [field, cancelled](Node*) {
                                  field->removeFromParent();
                                  cancelled();
                                }});
  field->SetOriString(text);
  page->addChild(field);
  field->attachWithIME();
}
