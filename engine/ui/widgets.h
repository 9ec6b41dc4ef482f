// Includes all widgets, for files that build pages.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/hit_filter.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/layout.h"
#include "engine/ui/mask.h"
#include "engine/ui/page_strip.h"
#include "engine/ui/scroll_bar.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "engine/ui/widget_animator.h"
