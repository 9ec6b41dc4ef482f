/*
 * Builds the list of recent kills in the top right corner and the words of praise below the
 * crosshair. The two work differently: the feed creates its lines once and hands them to
 * KillFeedController for reuse, while praise is created from a template each time and destroys
 * itself when its animation ends.
 */
#include "content/match/screen/kill_feed.h"

#include "content/match/screen/match_look.h"
#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/match/hud/combos.h"
#include "game/match/hud/kill_feed_lines.h"

using namespace MatchLook;

namespace {

constexpr int kLines = 5;
// A step of 62 with a height of 56 leaves 6 units between lines.
constexpr float kLineHeight = 56, kLineStep = 62, kGap = 12, kInset = 16;
constexpr Vec2 kWeaponSize{100, 52};
constexpr Vec2 kPraiseSize{900, 60};
constexpr float kBelowCrosshair = 140;

// Adds a row that is as wide as its contents.
SceneObject& AddRow(SceneObject& parent, const std::string& name) {
  SceneObject& row = parent.AddChild(name);
  PlaceOf(row) = {Anchor::TopLeft, {0, 0}, {0, kLineHeight}};
  row.Add<Row>().spacing = kGap;
  // Only the width follows the contents; the height stays at kLineHeight.
  row.Add<FitToContent>().height = false;
  return row;
}

Ref<Text> AddWords(SceneObject& row, const std::string& name) {
  return &PlayerName(row, name, {Anchor::TopLeft, {0, 0}, {0, kLineHeight}});
}

MessageItem& AddLine(SceneObject& panel, int index) {
  const float top = -kLineStep * static_cast<float>(index);
  SceneObject& object =
      Plate(panel, "Line" + ToText(index), {Anchor::TopRight, {0, top}, {0, kLineHeight}}, kNamePlate)
          .Owner();
  object.Add<CanvasGroup>();
  object.Add<Row>().insets = {.left = kInset, .right = kInset};
  object.Add<FitToContent>().height = false;
  auto& line = object.Add<MessageItem>();

  SceneObject& kill = AddRow(object, "Kill");
  // Weapon and victim are left empty here and added afterwards, because the row arranges its
  // children in the order of their creation: killer, weapon, victim.
  line._killMessage = {&kill, AddWords(kill, "Killer"), {}, {}};
  line._killMessage.weapon =
      &Picture(kill, "Weapon", {Anchor::TopLeft, {0, 0}, kWeaponSize}, "Images_Items/image_empty");
  line._killMessage.victim = AddWords(kill, "Victim");

  SceneObject& other = AddRow(object, "Other");
  line._otherMessage = {&other, AddWords(other, "Message")};
  line._otherMessage.message->rich = true;

  SceneObject& suicide = AddRow(object, "Suicide");
  // Entries in braces are evaluated from left to right, so the killer's name is created before the
  // message.
  line._suicideMessage = {&suicide, AddWords(suicide, "Killer"), AddWords(suicide, "Message")};

  Image& mark = Plate(object, "OwnMark", {Anchor::Left, {0, 0}, {8, kLineHeight}}, Look::kAccent);
  mark.With<LayoutElement>();
  line.ownMark = &mark.Owner();
  return line;
}

// Builds a word of praise. It appears with a jump, so that players notice it without looking, and removes
// itself.
void BuildPraise(SceneObject& item, Color color) {
  // Jump and fade are fractions of the whole time: the jump ends at 0.1 / 1.6 = 0.0625, the fade
  // starts at 0.75, which is after 1.2 seconds.
  constexpr float kSeconds = 1.6f, kJump = 0.1f / kSeconds, kFade = 0.75f;
  constexpr float kLargest = 1.5f;
  PlaceOf(item) = {Anchor::TopLeft, {0, 0}, kPraiseSize};
  Text& title = Caption(item, "Title", Place(), "", 52);
  title.color = color;
  item.Add<ComboItem>().TitleText = &title;
  auto& group = item.Add<CanvasGroup>();
  auto& animator = item.Add<WidgetAnimator>();
  const auto show = [group = Ref(&group), title = Ref(&title)](float progress) {
    // Shrinks from 1.5 to 1: after 0.05 seconds the size is 1.25. Later the quotient exceeds 1, so
    // this relies on Lerp to stop there.
    const float size = Lerp(kLargest, 1, progress / kJump);
    title->Owner().SetLocalScale({size, size, 1});
    group->opacity = 1 - InverseLerp(kFade, 1, progress);
  };
  animator.Add("Show", {.seconds = kSeconds, .show = show, .moments = {{1, "Over"}}, .leadsIn = true});
  // Removes the whole object, including this animator, once the progress reaches 1.
  animator.At("Over").Add([item = Ref(&item)] { Destroy(item.Get()); });
  animator.SetBool("Show", true);
}

std::shared_ptr<Template> PraiseTemplate(Color color) {
  // Copies the colour, since the template is used long after this call has returned.
  return std::make_shared<Template>([color](SceneObject& item) { BuildPraise(item, color); });
}

}

KillFeedController& AddKillFeed(SceneObject& hud) {
  SceneObject& panel = hud.AddChild("KillFeed");
  PlaceOf(panel) = {Anchor::TopRight, {-kMargin, -kMargin}, {700, kLineStep * kLines}};
  auto& feed = panel.Add<KillFeedController>();
  feed.itemHeight = kLineStep;
  for (int i = 0; i < kLines; ++i) feed._messageItems.push_back(&AddLine(panel, i));
  return feed;
}

CombosController& AddCombos(SceneObject& hud) {
  SceneObject& root = hud.AddChild("Combos");
  // The pivot is the middle of the top edge, so the column starts 140 below the centre of the view
  // and extends downwards, away from the crosshair.
  PlaceOf(root) = {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 1}, {0, -kBelowCrosshair}, {kPraiseSize.x, 300}};
  auto& view = root.Add<CombosView>();
  view.StackPanel = &root.Add<Column>();
  auto& combos = root.Add<CombosController>();
  combos.SetView(view);
  combos.ComboItemPrefab = PraiseTemplate(Look::kGold);
  combos.ComboNewWaveItemPrefab = PraiseTemplate(Look::kText);
  return combos;
}
