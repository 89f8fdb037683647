#include "map/planet.h"
