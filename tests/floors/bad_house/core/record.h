#include <sqlite3.h>

#include "ui/menu.h"
