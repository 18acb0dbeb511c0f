#include "game/basic/ui/Window.h"

engine::Ptr<engine::Widget> Window::LAYER_UIMANAGER_LAYER;
