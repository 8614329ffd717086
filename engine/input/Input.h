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
  const Point& getLocation() const { return location_; }  // world points
  const Point& getPreviousLocation() const { return previous_; }
  const Point& getStartLocation() const { return start_; }
  Point getLocationInView() const;  // getLocation, counted from the upper left corner
  void moveTo(const Point& location) {
    previous_ = location_;
    location_ = location;
  }

 private:
  int id_;
  Point start_, previous_, location_;
};

// A listener belongs to a node. While the node is hidden or outside the running scene, the listener gets no
// new touches, and the touches that it had taken are cancelled. `began` gets touches anywhere on the screen,
// so it must check whether they hit the node. Only touches outside a scroll or table view around the node
// are left out.
class TouchListener : public Ref {
 public:
  static TouchListener* create(Node* node);
  // Called for each touch. `began` returns whether the listener takes the touch; the other functions are
  // called only for taken touches.
  std::function<bool(Touch*)> began;
  std::function<void(Touch*)> moved, ended, cancelled;
  // When `began` is empty, the next four functions are called instead, with several touches at once.
  // `allMoved` gets all taken touches, also those that stay in place.
  std::function<void(const std::vector<Touch*>&)> allBegan, allMoved, allEnded, allCancelled;
  // If true, a touch that `began` has taken reaches no listener behind this one, and none without a `began`.
  bool swallows = true;
  Node* getNode() const { return node_.get(); }

 private:
  friend class Input;
  WeakPtr<Node> node_;
  unsigned added_ = 0;  // number of the last `add`; 0: not listening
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
  unsigned added_ = 0;  // number of the last `add`; 0: not listening
};

// Gets typed text between Input::openTextInput and onTextClosed.
class TextInputTarget {
 public:
  virtual ~TextInputTarget() = default;
  virtual void onTextInserted(const std::string& text) = 0;
  virtual void onTextComposed(const std::string& text) {}  // the draft of an input method
  virtual void onTextDeleted() = 0;                        // deletes the last character
  virtual void onTextKey(Key key) = 0;                     // a key such as Enter
  // Called when the text input is closed, also when it is opened for another target.
  virtual void onTextClosed() {}
};

class Input {
 public:
  static Input& instance();

  // A listener that is added during an event does not get that event.
  void add(TouchListener* listener);
  void add(KeyListener* listener);
  // A removed listener gets `cancelled` for the touches that it had taken, and nothing more.
  void remove(TouchListener* listener);
  void remove(KeyListener* listener);

  // Passes a taken touch on to another node, as from a button to the list around it when the finger moves.
  // The listener of `to` gets `began`. If it takes the touch, the listeners that had taken the touch before
  // get `cancelled`. Otherwise nothing changes, and the result is false.
  bool handOver(Touch* touch, Node* to);

  // While input is off, events are lost, but the back key calls `onBack`.
  void setEnabled(bool enabled, const std::function<void()>& onBack = nullptr);
  bool isEnabled() const { return enabled_; }

  // Events from the window, scripts and tests, in world points. The next frame hands them to the listeners.
  void touchBegan(int id, const Point& location);
  void touchMoved(int id, const Point& location);
  void touchEnded(int id, const Point& location);
  void touchCancelled(int id);
  void keyReleased(Key key);
  // Imitates two fingers around the point; with a `scale` above 1 they move apart.
  void pinch(const Point& center, float scale);

  void openTextInput(TextInputTarget* target, const Rect& place);
  void closeTextInput(TextInputTarget* target);
  TextInputTarget* getTextInputTarget() const { return text_; }
  void insertText(const std::string& text);
  void composeText(const std::string& text);

  // Gives the events since the last frame to the listeners.
  void dispatch();
  // Drops the events that no listener has got yet, and cancels the touches under way.
  void reset();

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
  std::function<void()> onBack_;
  TextInputTarget* text_ = nullptr;
  unsigned added_ = 0;  // counts added listeners
  std::vector<Event> events_;
  std::map<int, Finger> fingers_;
  std::vector<Ptr<TouchListener>> touchListeners_;
  std::vector<Ptr<KeyListener>> keyListeners_;
};
