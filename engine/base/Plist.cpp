// The part of Value that reads property lists.
#include <pugixml.hpp>

#include "engine/base/Value.h"
#include "engine/services/Files.h"

namespace {
constexpr int kMaxNesting = 64;

Json::Value read(const pugi::xml_node& node, int depth) {
  const std::string kind = node.name();
  if (kind == "true") return true;
  if (kind == "false") return false;
  if (kind != "dict" && kind != "array") return node.text().get();
  Json::Value value(kind == "dict" ? Json::objectValue : Json::arrayValue);
  if (depth == 0) return value;
  if (kind == "array") {
    for (const auto& child : node.children()) value.append(read(child, depth - 1));
    return value;
  }
  for (const auto& key : node.children("key")) {
    const auto child = key.next_sibling();
    if (child && std::string(child.name()) != "key") value[key.text().get()] = read(child, depth - 1);
  }
  return value;
}
}  // namespace

Json::Value Value::plistFromText(const std::string& xml) {
  pugi::xml_document document;
  if (!document.load_buffer(xml.data(), xml.size())) return {};
  const auto root = document.child("plist").first_child();
  return root ? read(root, kMaxNesting) : Json::Value();
}

Json::Value Value::plist(const std::string& path) {
  std::string xml;
  return Files::instance().read(path, xml) ? plistFromText(xml) : Json::Value();
}
