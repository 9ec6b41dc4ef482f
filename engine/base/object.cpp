#include "engine/base/object.h"
