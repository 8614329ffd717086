// Creates the scenes of the game and switches between them.
#pragma once

#include <string>

class Layer;
class Scene;

enum class SceneState { Logo = 0, Login = 1, Relogin = 2, Intro = 3, Title = 4, Game = 5 };

class SceneManager {
 public:
  static Scene* createScene(SceneState state);
  static Layer* createLayer(SceneState state);
  static void changeScene(SceneState state);
  static void changeSceneUserGame();  // the player's own restaurant
  static void changeSceneBuddyGame(const std::string& buddyId);
};
