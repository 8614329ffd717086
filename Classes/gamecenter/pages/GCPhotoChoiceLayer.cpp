#include "gamecenter/pages/GCPhotoChoiceLayer.h"

#include "core/GCTextDb.h"
#include "data/DataManager.h"
#include "gamecenter/core/DimHelper.h"
#include "gamecenter/core/GCMake.h"
#include "gamecenter/widgets/GCFrame.h"
#include "gamecenter/widgets/GCPage.h"
#include "gamecenter/widgets/TouchCloseLayer.h"
#include "ui/NodeHelpers.h"

namespace {
constexpr int kTitle = 104;
constexpr int kFromAlbum = 98, kTakePhoto = 96;
}  // namespace

GCPhotoChoiceLayer* GCPhotoChoiceLayer::Layer(const ItemCallback& camera, const ItemCallback& album) {
  return gcMake<GCPhotoChoiceLayer>(camera, album);
}

bool GCPhotoChoiceLayer::Init(const ItemCallback& camera, const ItemCallback& album) {
  LoadPVRCCZ("gc_profile");
  Sprite* panel =
      Layer::init() ? AddSprite(this, "gc_popup_table_editprofile.png", FromCentre(0, 0)) : nullptr;
  if (!panel) return false;
  addChild(TouchCloseLayer::Layer(DimHelper::Instance().ViewRect(), GetRectFromNode(panel),
                                  {this, &GCPhotoChoiceLayer::Close}));
  AddText(this, gcText(kTitle), 23, kInk, FromCentre(0, 60), 0.5f, 300);
  const auto button = [](const char* frame, int text, const ItemCallback& callback) {
    return SpriteMenuItem(frame, DataManager::gameCenterText(text), LabelTypeManager::Instance()->labelType15,
                          callback);
  };
  AddMenu(this,
          {button("gc_popup_btn_01_editprofile", kFromAlbum, album),
           button("gc_popup_btn_02_editprofile", kTakePhoto, camera)},
          FromCentre(0, -25), 2);
  return true;
}
