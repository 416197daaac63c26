#include "common/system/DateTime.h"
