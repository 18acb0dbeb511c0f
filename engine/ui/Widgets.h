#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/LoadingBar.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
