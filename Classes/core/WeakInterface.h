#pragma once

#include "engine/base/WeakInterface.h"
