#include "client/ui/framework/loading_mask.h"
