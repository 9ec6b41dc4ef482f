/*
 * Collects labels in one shared list, which the first call in a new frame empties, whether it adds
 * a label or reads them.
 */
#include "engine/ui/frame_label.h"

#include "engine/time/time.h"

namespace {

std::vector<ShownLabel> labels;
int labelsFrame = -1;

void DropOldLabels() {
  if (std::exchange(labelsFrame, Time::FrameCount()) != Time::FrameCount()) labels.clear();
}

}

void FrameLabel(const Rect& rect, std::string text, Color color, bool boxed) {
  DropOldLabels();
  labels.push_back({rect, std::move(text), color, boxed});
}

const std::vector<ShownLabel>& FrameLabels() {
  DropOldLabels();
  return labels;
}
