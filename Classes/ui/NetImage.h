// A picture from a web address, stretched to the node's size.
#pragma once

#include <string>

#include "engine/scene/Node.h"
#include "engine/services/Http.h"

class Sprite;
class Texture;

class NetImage : public Node {
 public:
  using ShownCallback = Callback<void(NetImage*)>;  // called when the picture shows or is lost
  // The texture cache keeps the picture under `fileName`, by default the last part of the address.
  static NetImage* create(const std::string& url, const Size& size, const ShownCallback& shown = nullptr);
  static NetImage* create(const std::string& url, const std::string& fileName, const Size& size,
                          const ShownCallback& shown = nullptr);
  using Node::init;
  bool init(const std::string& url, const std::string& fileName, const Size& size,
            const ShownCallback& shown);

  void onEnter() override;
  void onExit() override;

 private:
  void receive(const HttpResponse& response);
  void setImage(Texture* texture);
  std::string url_;
  ShownCallback shown_;
  Ptr<Sprite> picture_;
};
