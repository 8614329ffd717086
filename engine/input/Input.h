// Hands touches, keys and typed text to their listeners. Touches and keys go to the frontmost node first.
//
// A layer has handlers of its own (Layer::setTouchEnabled). Any other node listens like this:
//   listener_ = TouchListener::create(this);
//   listener_->began = [this](Touch* touch) { return containsWorldPoint(touch->getLocation()); };
//   listener_->ended = [this](Touch* touch) { open(); };
//   Input::instance().add(listener_);      // and `remove` it to stop listening
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

class Node;

enum class Key { None = 0, Back = 6, Enter, Backspace, Other };

// A finger on the screen. Until it is lifted, all its events come with the same object.
class Touch : public Ref {
 public:
  Touch(int id, const Point& start) : id_(id), start_(start), previous_(start), location_(start) {}
  int getId() const { return id_; }
  const Point& getLocation() const { return location_; }  // in points from the scene's lower left corner
  const Point& getPreviousLocation() const { return previous_; }
  const Point& getStartLocation() const { return start_; }
  Point getLocationInView() const;  // getLocation, but from the scene's upper left corner
  void moveTo(const Point& location) {
    previous_ = location_;
    location_ = location;
  }

 private:
  int id_;
  Point start_, previous_, location_;
};

// Gets touches while its node is shown. `began` also gets touches outside the node, so it must check whether
// they hit the node.
class TouchListener : public Ref {
 public:
  static TouchListener* create(Node* node);
  // Returns whether the listener takes the touch. `moved`, `ended` and `cancelled` get only taken touches.
  std::function<bool(Touch*)> began;
  std::function<void(Touch*)> moved, ended, cancelled;
  // Called instead when `began` is not set, with the touches of several fingers at once.
  std::function<void(const std::vector<Touch*>&)> allBegan, allMoved, allEnded, allCancelled;
  bool swallows = true;  // a touch that `began` has taken reaches no listener behind this one
  Node* getNode() const { return node_.get(); }

 private:
  friend class Input;
  WeakPtr<Node> node_;
  unsigned added_ = 0;  // the serial number that Input::add gave the listener; 0: not listening
};

class KeyListener : public Ref {
 public:
  static KeyListener* create(Node* node);
  // Returns true to keep the key from the listeners behind this one.
  std::function<bool(Key)> released;
  Node* getNode() const { return node_.get(); }

 private:
  friend class Input;
  WeakPtr<Node> node_;
  unsigned added_ = 0;  // the serial number that Input::add gave the listener; 0: not listening
};

// Gets typed text between Input::openTextInput and onTextClosed.
class TextInputTarget {
 public:
  virtual ~TextInputTarget() = default;
  virtual void onTextInserted(const std::string& text) = 0;
  virtual void onTextComposed(const std::string& text) {}  // text that an input method may still change
  virtual void onTextDeleted() = 0;                        // deletes the last character
  virtual void onTextKey(Key key) = 0;                     // a key such as Enter
  virtual void onTextClosed() {}
};

class Input {
 public:
  static Input& instance();

  void add(TouchListener* listener);
  void add(KeyListener* listener);
  // The listener gets `cancelled` for the touches that it has taken.
  void remove(TouchListener* listener);
  void remove(KeyListener* listener);

  // Passes a taken touch on to another node, as from a button to the list around it when the finger moves.
  // False when that node does not take the touch.
  bool handOver(Touch* touch, Node* to);

  // While input is off, events are lost, but the back key calls `onBack`.
  void setEnabled(bool enabled, const std::function<void()>& onBack = nullptr);
  bool isEnabled() const { return enabled_; }

  // A second quick press does nothing when the first has changed what is there. Input notes by itself when a
  // window comes or goes (each listens to the back key) and when a wait begins; tell it of other changes.
  void noteChange();

  // Events from the window, scripts and tests, in world points. The next frame hands them to the listeners.
  void touchBegan(int id, const Point& location);
  void touchMoved(int id, const Point& location);
  void touchEnded(int id, const Point& location);
  void touchCancelled(int id);
  void keyReleased(Key key);
  // Imitates two fingers; with a `scale` above 1 they move apart.
  void pinch(const Point& center, float scale);

  void openTextInput(TextInputTarget* target, const Rect& place);
  void closeTextInput(TextInputTarget* target);
  TextInputTarget* getTextInputTarget() const { return text_; }
  void insertText(const std::string& text);
  void composeText(const std::string& text);

  void dispatch();  // gives the events since the last frame to the listeners
  void reset();     // drops waiting events, and cancels the touches under way

 private:
  enum class Kind { Began, Moved, Ended, Cancelled, Key, Text, Draft };
  struct Event {
    Kind kind;
    int id = 0;
    Point location;
    Key key = Key::None;
    std::string text;
  };
  struct Finger {
    Ptr<Touch> touch;
    std::vector<Ptr<TouchListener>> takers;
  };

  Input() = default;
  void queue(Event event);
  bool isHasty(const Event& press);
  void begin(const std::vector<Event>& events);
  void follow(const std::vector<Event>& events);
  void cancel(Finger finger);
  void release(Key key);
  void typeKey(Key key);
  bool isTaker(int id, const TouchListener* listener) const;
  static void tell(TouchListener* listener, Kind kind, const std::vector<Touch*>& touches);
  static bool isAwake(const Node* node);
  template <class Listener>
  std::vector<Ptr<Listener>> frontToBack(std::vector<Ptr<Listener>>& listeners);

  bool enabled_ = true;
  Event lastPress_{};
  double changedAt_ = 0;
  std::function<void()> onBack_;
  TextInputTarget* text_ = nullptr;
  unsigned added_ = 0;
  std::vector<Event> events_;
  std::map<int, Finger> fingers_;
  std::vector<Ptr<TouchListener>> touchListeners_;
  std::vector<Ptr<KeyListener>> keyListeners_;
};
