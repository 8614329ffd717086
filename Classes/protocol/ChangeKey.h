// The key under which the server knows a change. When the answer got lost nobody knows whether the change has
// happened; so it keeps its key, and the same change asked again goes out under that. The server then does it
// once, and repeats its first answer.
#pragma once

#include <json/json.h>

#include <cstdint>
#include <string>

class ChangeKey {
 public:
  // What the same words mean when they are said again after a lost answer.
  enum Again {
    kSameChange,      // the one that got lost, until new totals have shown how things stand
    kSameUntilEntry,  // until the game is entered anew: no totals show what stands on the areas
    kSameForGood,     // even then: a code counts once
    kAnew,            // sets something to a value: the last one counts
  };
  // `asked` has neither key nor session. With an object's key the change is about that object.
  ChangeKey(const char* endpoint, const Json::Value& asked, Again again = kSameChange, int objectKey = 0);
  uint32_t value() const { return key_; }

  // An object that has gone on since has nothing to make up for. True when nobody knows yet whether the
  // player's numbers hold this change, or another one whose answer got lost: new totals tell.
  bool answered() const;
  void lost() const;

  // The player has been shown how things stand on the server, by new totals (kSameChange) or by all there is
  // (kSameUntilEntry). Whatever is asked from now on is a new wish.
  static void forgetLost(Again shown);

 private:
  std::string change_;
  Again again_;
  int objectKey_;
  bool isRepeated_;
  uint32_t key_;
};
