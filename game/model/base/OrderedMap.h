#pragma once

#include "framework/core/OrderedMap.h"

namespace KT::Model::Base {
using Quarrow::Utils::OrderedMap;
}
