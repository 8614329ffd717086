#include "engine/scene/Application.h"

namespace {
Application* running = nullptr;
int language = 0;
}  // namespace

Application::Application() { running = this; }

Application::~Application() {
  if (running == this) running = nullptr;
}

Application* Application::current() { return running; }

int getDeviceLanguage() { return language; }

void setDeviceLanguage(int number) { language = number; }
