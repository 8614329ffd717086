// A function for the engine to call later: a function object, or a counted object with one of its methods.
#pragma once

#include <functional>
#include <tuple>

#include "engine/base/Ref.h"

template <class Signature>
class Callback;

// Callback<void(Node*)> takes
//   a function object:          [this](Node* item) { ... }
//   a target and its method:    {this, &Shop::onBuy}
//   a target and a function:    {this, [=](Node* item) { ... }}
//   nothing:                    nullptr
// A method may take fewer arguments than the callback, and a pointer to a derived class instead of a Node*.
//
// A callback does not keep its target alive: once the target has been destroyed, a call does nothing. A
// function object that uses `this` needs a target if `this` may be destroyed before the call.
template <class R, class... Args>
class Callback<R(Args...)> {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}

  template <class F, class = std::enable_if_t<!std::is_same_v<std::decay_t<F>, Callback> &&
                                              std::is_invocable_v<F&, Args...>>>
  Callback(F function) : call_(std::move(function)) {}

  template <class T, class C, class Result, class... Params>
  Callback(T* target, Result (C::*method)(Params...)) {
    if (!target || !method) return;
    Ref* object = target;
    target_ = object;
    bound_ = true;
    call_ = [receiver = static_cast<C*>(target), method](Args... args) -> R {
      return apply(receiver, method, std::forward_as_tuple(args...), std::index_sequence_for<Params...>());
    };
  }
  template <class T>
  Callback(T*, std::nullptr_t) {}

  template <class T, class F,
            class = std::enable_if_t<!std::is_member_pointer_v<F> && std::is_invocable_v<F&, Args...>>>
  Callback(T* target, F function) {
    if (!target) return;
    target_ = static_cast<Ref*>(target);
    bound_ = true;
    call_ = std::move(function);
  }

  // A copy of the callback that keeps the target alive.
  Callback hold() const {
    Callback held = *this;
    held.held_ = target_.get();
    return held;
  }

  // Null without a target, or once the target has been destroyed.
  Ref* target() const { return target_.get(); }

  // False for an empty callback, or once the target has been destroyed.
  explicit operator bool() const { return call_ && (!bound_ || target_); }

  R operator()(Args... args) const {
    if (!*this) return R();
    Ptr<Ref> alive = target_.get();
    auto call = call_;  // the callee may replace or destroy this very callback
    return call(args...);
  }

 private:
  template <class P, class A>
  static P convert(A& argument) {
    if constexpr (std::is_convertible_v<A&, P>) {
      return argument;
    } else {
      return static_cast<P>(argument);
    }
  }
  template <class C, class Result, class... Params, class Tuple, size_t... I>
  static R apply(C* receiver, Result (C::*method)(Params...), Tuple&& args, std::index_sequence<I...>) {
    static_assert(sizeof...(Params) <= sizeof...(Args), "the method takes more than it gets");
    return static_cast<R>((receiver->*method)(convert<Params>(std::get<I>(args))...));
  }

  std::function<R(Args...)> call_;
  WeakPtr<Ref> target_;
  Ptr<Ref> held_;
  bool bound_ = false;
};
