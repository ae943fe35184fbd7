#include "platform/gdi/Region.h"
