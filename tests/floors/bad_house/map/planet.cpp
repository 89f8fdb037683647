#include "planet.h"
#include "platform/desktop/window.h"
#include "pvp/league.h"
