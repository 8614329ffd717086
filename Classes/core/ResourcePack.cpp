#include "core/ResourcePack.h"

#include "core/CtrBuffer.h"
#include "engine/base/Log.h"
#include "engine/graphics/SuperAnimNode.h"
#include "engine/services/Files.h"

namespace {
std::unique_ptr<RpkCache>& holder() {
  static std::unique_ptr<RpkCache> cache;
  return cache;
}
}  // namespace

std::unique_ptr<ResourcePack> ResourcePack::create(const std::string& path) {
  auto pack = std::make_unique<ResourcePack>();
  pack->init(path);
  return pack;
}

bool ResourcePack::init(const std::string& path) {
  std::string bytes;
  if (!Files::instance().read(path, bytes) || bytes.empty()) {
    assertLine("no resource pack at " + path);
    return true;
  }
  parse(bytes);
  return true;
}

// A pack has, in this order: 2 unused bytes, the number of files, where each file begins, where the last one
// ends, a marker, the names (each after a byte with its length), and the files. Numbers are little-endian.
void ResourcePack::parse(const std::string& bytes) {
  CtrBuffer buffer(bytes.data(), static_cast<int>(bytes.size()));
  buffer.set_offset(2);
  int count = buffer.read_short();
  if (count < 1) return;
  buffer.set_offset(4 * count + 8);
  if (buffer.read_byte() < 1) assertLine("odd marker in a resource pack");

  int namePlace = buffer.get_offset();
  for (int i = 0; i < count; ++i) {
    buffer.set_offset(namePlace);
    int length = buffer.read_byte();
    std::string name = buffer.read_array(length);
    if (length < 1 || static_cast<int>(name.size()) < length) {
      assertLine("a resource pack's list of names ends early");
      return;
    }
    namePlace += length + 1;

    buffer.set_offset(4 + 4 * i);
    int64_t start = buffer.read_int();
    int64_t end = buffer.read_int();
    if (start < 0 || end < start || end > buffer.get_size()) {
      assertLine("skipped " + name + ": it leaves its resource pack");
      continue;
    }
    nodes_.insert_or_assign(name, ResourceNode(bytes.substr(start, end - start)));
  }
}

const ResourceNode* ResourcePack::find(const std::string& name) const {
  auto found = nodes_.find(name);
  return found == nodes_.end() ? nullptr : &found->second;
}

RpkCache& RpkCache::sharedRpkCache() {
  if (!holder()) holder() = std::make_unique<RpkCache>();
  return *holder();
}

void RpkCache::purgeSharedRpkCache() {
  logLine("RPKCACHE - destroy");
  holder().reset();
  clearSuperAnimDefinitions();
}

void RpkCache::addMemFilesWithFile(const std::string& path) {
  auto& pack = packs_[path];
  if (!pack) pack = ResourcePack::create(path);
}

const ResourceNode* RpkCache::resourceNodeByName(const std::string& name) const {
  for (const auto& [path, pack] : packs_) {
    if (const ResourceNode* node = pack->find(name)) return node;
  }
  return nullptr;
}
