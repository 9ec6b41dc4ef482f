#include "tests/support/world_test.h"
