#pragma once

#include "framework/core/collections/OrderedMap.h"

namespace KT::Model::Base {
using Quarrow::Utils::OrderedMap;
}
