// A resource pack is one file that contains many small ones, mostly animations.
#pragma once

#include <map>
#include <memory>
#include <string>

class ResourceNode {
 public:
  explicit ResourceNode(std::string data) : data_(std::move(data)) {}
  const std::string& getBytes() const { return data_; }

 private:
  std::string data_;
};

class ResourcePack {
 public:
  static std::unique_ptr<ResourcePack> create(const std::string& path);
  bool init(const std::string& path);
  const ResourceNode* find(const std::string& name) const;

 private:
  void parse(const std::string& bytes);
  std::map<std::string, ResourceNode> nodes_;
};

// The loaded packs, which are searched together.
class RpkCache {
 public:
  static RpkCache& sharedRpkCache();
  static void purgeSharedRpkCache();

  void addMemFilesWithFile(const std::string& path);                      // loads each pack only once
  const ResourceNode* resourceNodeByName(const std::string& name) const;  // null for an unknown name

 private:
  std::map<std::string, std::unique_ptr<ResourcePack>> packs_;
};
