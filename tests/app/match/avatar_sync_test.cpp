// What players see and hear of each other's avatars.
#include "content/match/screen/screen.h"
#include "content/models/guns.h"
#include "content/pieces.h"
#include "engine/animation/animator.h"
#include "engine/physics/casts.h"
#include "engine/physics/character_mover.h"
#include "engine/picture/renderers.h"
#include "engine/pools/pool.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/character/customization.h"
#include "game/account/character/worn_gear.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/player/player_animator.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_movement.h"
#include "game/match/player/player_settings.h"
#include "game/match/player/player_sync.h"
#include "game/match/rules/game_manager.h"
#include "game/match/weapons/gun_hands.h"
#include "game/match/weapons/network_gun.h"
#include "game/menu/upgrades/item_progress.h"
#include "game/widgets/scene_tools.h"
#include "services/rooms/messages.h"
#include "services/rooms/network_view.h"
#include "tests/app/match/avatar_games.h"
#include "tests/support/blocks.h"

namespace {

// Runs the same test in Ann's and in Bob's game: one of them acts, and the other looks at the
// avatar that represents the first. Most calls of Play() stand outside the branches, so that both
// games go through the same time. The first tests use the real kv_PlayerSync on both sides, to
// check movement, looks, lost connections, collisions and the size of messages. The later ones let
// a Script write Ann's messages, so that Bob's game can be shown chosen weapons and also values it
// has to ignore.
struct Listener : kv_PlayerSync {
  using kv_PlayerSync::WriteStream;
};

// Steps heard in this game, no matter whose they are.
int steps = 0;
// Counts when it is enabled and not when it is made, so a sound object that is used again counts
// again.
class StepCounter : public Component {
 protected:
  void WhenEnabled() override { ++steps; }
};

class AvatarSyncTest : public AvatarGames {
 protected:
  AvatarSyncTest() {
    CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
    AddTouchControls(Pieces::NewScreen("UI"));  // they let the mouse turn the view
    // The floor's top is at y = 0, from which the heights below are measured.
    AddBlock({0, -0.5f, 0}, {200, 1, 200}).Owner().tag = "Wood";
    auto& match = Create("GameManager").Add<kv_GameManager>();
    // The match takes its step sounds from this template, so a step that is heard adds to steps.
    match.FootStepSounds = std::make_shared<Template>([](SceneObject& sound) { sound.Add<StepCounter>(); });
  }
  // Looks the avatar up anew on each call, so it also finds the one that replaces a dead one. It
  // must exist already, which is so after Enter().
  static kv_PlayerSync& Other() { return *FindByTag("Enemy")->Get<kv_PlayerSync>(); }
  // Layer 0 of the animator moves the legs and layer 1 the arms, so the two can be checked
  // separately.
  static AnimatorState Legs() { return Other().m_PlayerAnimation->Anim()->State(0); }
  static AnimatorState Arms() { return Other().m_PlayerAnimation->Anim()->State(1); }
};

}

TEST_F(AvatarSyncTest, OthersSeeAndHearRunningLookingAndJumping) {
  Enter();
  EXPECT_EQ(Other().Owner().name, isAnn ? "Bob" : "Ann");
  EXPECT_EQ(Other().customization->CurrentSetName(), Other().customization->CurrentLoadoutSet());
  if (isAnn) {
    Input::FeedKey(Key::W, true);
    Input::FeedMouseMovement({0, 300});
  }
  Play(1);
  // The same avatar in both games: Ann's own one, and the one Bob sees. At about 10 m/s it must
  // have passed 7 m after a second, on either side.
  const float z = (isAnn ? *own : Other().Owner()).Position().z;
  EXPECT_GT(z, 7);
  EXPECT_EQ(steps, 4);
  if (isBob) {
    EXPECT_EQ(Legs().name, "Forward");
    EXPECT_NEAR(Other().m_PlayerAnimation->velocity.z, 10, 0.2f);
    // Ann's mouse moved up, so the point she looks at must be well above her eyes in Bob's game,
    // too.
    const Vec3 eyes = Other().Owner().Position() + Vec3(0, 0.7f, 0);
    EXPECT_GT(Other().HeatTarget->Position().y, eyes.y + 2);
  }
  if (isAnn) Input::FeedKey(Key::Space, true);
  Play(0.3f);
  // In Ann's game these are the legs of Bob, who hasn't moved.
  EXPECT_EQ(Legs().name, isBob ? "Air" : "Stand");
  const int stepsBefore = steps;
  Play(0.3f);
  EXPECT_EQ(steps, stepsBefore) << "a step was heard while the player is in the air";
}

// The figure stays low no matter what else Ann does while crouching. Her own eyes are 0.05 m above the top of
// her neck.
TEST_F(AvatarSyncTest, OthersSeeCrouching) {
  Enter();
  constexpr float kHead = 1.55f, kLowHead = 1.15f, kAnkle = 0.06f;  // metres
  const auto height = [](const char* bone) {
    const SceneObject* figure = Other().m_PlayerAnimation->RootNode();
    return TransformDeepChildExtension::FindDeepChild(figure, bone)->Position().y;
  };
  // Keeps the avatar's x and z but sets the height to 1.55 + 0.1 = 1.65 m, then shoots along z
  // from 3 m before that point to 3 m behind it. A crouching head is at about 1.15 m, so the shot
  // passes over it. Hitting nothing, or another part, counts as no hit.
  const auto isHitInHead = [] {  // tests a shot at the height of a standing player's head
    const Vec3 head = Other().Owner().Position() * Vec3(1, 0, 1) + kUp * (kHead + 0.1f);
    const auto hit = Physics::Ray(head - kForward * 3.0f, kForward, 6);
    return hit && hit->collider->Owner().name == "Head";
  };
  struct Case {
    const char* what;
    std::vector<Key> pressed, held;
    float up;  // how far the mouse moves up
    bool isLow;
  };
  // The cases follow on from each other. C switches between standing and crouching, so Ann stays
  // low from the third case until C is pressed again in the last. The mouse movements -400, 700
  // and -300 add up to 0.
  for (const Case& one : {Case{"stands", {}, {}, 0, false}, Case{"looks down", {}, {}, -400, false},
                          Case{"crouches", {Key::C}, {}, 0, true}, Case{"looks up", {}, {}, 700, true},
                          Case{"steps back", {}, {Key::S}, -300, true},
                          Case{"steps aside and aims", {}, {Key::A, Key::MouseRight}, 0, true},
                          Case{"stands up", {Key::C}, {}, 0, false}}) {
    SCOPED_TRACE(one.what);
    const auto feed = [&](const std::vector<Key>& keys, bool down) {
      // In Bob's game the keys are fed as released, so both games run the same lines but only Ann
      // moves.
      for (const Key key : keys) Input::FeedKey(key, isAnn && down);
    };
    feed(one.pressed, true);
    feed(one.held, true);
    if (isAnn) Input::FeedMouseMovement({0, one.up});
    Play(0.1f);
    feed(one.pressed, false);
    Play(0.5f);
    for (int frame = 0; frame < 30; ++frame) {
      Play(0.02f);
      // Ann's game has nothing to check, but still has to play the same frames.
      if (isAnn) continue;
      EXPECT_NEAR(height("Head"), one.isLow ? kLowHead : kHead, 0.08f);
      // Takes the lower foot, because the other one may be lifted in a stride.
      EXPECT_NEAR(std::min(height("LeftFoot"), height("RightFoot")), kAnkle, 0.06f);
      EXPECT_EQ(isHitInHead(), !one.isLow);
    }
    feed(one.held, false);
  }
}

TEST_F(AvatarSyncTest, AfterATrialOthersSeeTheOwnJacketAndItsSkin) {
  const std::string jacket = "Kestrun::BodyArmor::Armor1", vest = "Kestrun::BodyArmor::Armor2";
  Enter();
  // The last of the jacket's skins is chosen, so that its name can be looked for in what Bob sees.
  const auto skin = FindItem<BodyPartItem>(jacket)->Skins.back();
  if (isAnn) {
    auto& loadout = *Own::Loadout();
    Own::Profile()->Items.Get(jacket)->SkinUid = skin;
    Own::Profile()->Items.Get(vest)->TrialTimestamp = 1;
    loadout.ArmorSet.Set("BodyArmor", vest);
    // What was worn before the trial. Ending the trial must bring back this jacket, along with its
    // skin.
    loadout.PreviosArmorSet.Set("BodyArmor", jacket);
    // The look is derived from the armour, so it has to be matched after the pieces are set.
    WornGear::MatchLook(loadout);
  }
  Play(2);
  const auto look = [] { return Other().customization->CurrentSetName(); };
  if (isBob) {
    EXPECT_THAT(look(), testing::HasSubstr(vest));
  }
  if (isAnn) ItemProgress::EndTrial(vest);
  Play(2);
  if (isBob) {
    EXPECT_THAT(look(), testing::AllOf(testing::HasSubstr(jacket), testing::HasSubstr(skin),
                                       testing::Not(testing::HasSubstr(vest))));
  }
}

TEST_F(AvatarSyncTest, MovementStaysSmoothOnABadConnection) {
  Enter();
  WorsenBobsLine(0.1f, 0.05f);
  if (isBob) Input::FeedKey(Key::W, true);
  Play(1);
  // Both games follow Bob's avatar: he his own, and Ann the one drawn from his messages.
  const auto place = [this] { return (isBob ? *own : Other().Owner()).Position(); };
  float fastest = 0;
  int uneven = 0;
  for (int frame = 0; frame < 400; ++frame) {
    const Vec3 before = place();
    Play(0.02f);
    // The distance covered in one step of 0.02 s. Bob runs at about 10 m/s, or 0.2 m a step; less
    // than 0.14 m or more than 0.26 m counts as uneven.
    const float speed = Distance(place(), before) / 0.02f;
    uneven += speed < 7 || speed > 13, fastest = std::max(fastest, speed);
    EXPECT_TRUE(isBob || Legs().name == "Forward") << frame;
  }
  // Fewer than 40 of the 400 steps may be uneven, which is less than a tenth of 8 seconds.
  EXPECT_LT(uneven, 40)
      << "lost messages must hardly disturb the movement: one not at all, two in a row only for a moment";
  EXPECT_LT(fastest, 25);
  if (isBob) Input::FeedKey(Key::W, false);
  Play(0.5f);
  const Vec3 rest = place();
  Play(0.5f);
  // Once the key is released the figure must come to rest, and not creep on or swing back.
  EXPECT_LT(Distance(place(), rest), 0.02f);
  EXPECT_TRUE(isBob || Legs().name == "Stand");
}

TEST_F(AvatarSyncTest, PlayersOnAMovingPlatformOnlyMakeTheirOwnSteps) {
  Enter();
  for (const bool isWalking : {false, true}) {
    const float x = own->Position().x;
    steps = 0;
    // Carries Ann along x at 2 m/s, so she covers more than 1.5 m in the second below. W moves her
    // along z, which keeps the two movements apart.
    if (isAnn) own->Get<kv_PlayerMovement>()->isMovePlatform(true, {2, 0, 0}, true);
    Input::FeedKey(Key::W, isAnn && isWalking);
    Play(1);
    EXPECT_EQ(own->Position().x > x + 1.5f, isAnn);
    // Holds in both games: being carried makes no steps, neither for Ann herself nor for Bob who
    // watches her.
    EXPECT_EQ(steps > 0, isWalking);
    if (isBob) {
      EXPECT_EQ(Legs().name, isWalking ? "Forward" : "Stand");
    }
  }
}

TEST_F(AvatarSyncTest, PlayersStandStillWhileTheirConnectionIsLost) {
  Enter();
  // Only Ann's game checks, since it is Bob who acts and loses his line.
  const auto expectSeen = [this](const std::string& legs, bool fires, bool stabs) {
    if (isBob) return;
    EXPECT_EQ(Legs().name, legs);
    EXPECT_EQ(Other().m_PlayerAnimation->fire, fires);
    EXPECT_EQ(Arms().tag == "melee", stabs);
  };
  // The first round fires and the second one stabs, both while running.
  for (const bool stabs : {false, true}) {
    for (const Key key : {Key::W, stabs ? Key::V : Key::MouseLeft}) Input::FeedKey(key, isBob);
    Play(0.5f);
    WorsenBobsLine(1, 1);
    // Shortly after the loss the figure still goes on as before. After 1.5 s in all it must stand
    // still, though Bob's keys are still down.
    Play(0.3f);
    expectSeen("Forward", !stabs, stabs);
    Play(1.2f);
    expectSeen("Stand", false, false);
    WorsenBobsLine(0, 0);
    // Bob's keys were never released, so his actions must show again as soon as messages arrive.
    Play(0.5f);
    expectSeen("Forward", !stabs, stabs);
    // Releases the keys of both rounds, so that nothing is carried over into the next.
    for (const Key key : {Key::W, Key::V, Key::MouseLeft}) Input::FeedKey(key, false);
    Play(1.5f);
    expectSeen("Stand", false, false);
  }
}

// Teammates don't block each other, even after Bob's death.
TEST_F(AvatarSyncTest, TeammatesCanWalkThroughEachOther) {
  Enter({.maximum = 2, .properties = {{"GameMode", std::string("TDM")}}, .lobbyKeys = {}});
  for (const bool isFriend : {false, true}) {
    // Ann is in Delta in both rounds. Bob is in Recon first, as an opponent, and then joins Delta.
    own->Get<kv_PlayerSettings>()->m_Team = isFriend || isAnn ? Team::Delta : Team::Recon;
    Rooms::LocalPlayer()->SetProperties({{"Team", std::string(isFriend || isAnn ? "Delta" : "Recon")}});
    for (int life = 0; life < 2; ++life) {
      if (isBob) {
        // Each life begins with a new avatar at Bob's starting place, so what was arranged between
        // the old colliders has to be arranged again.
        Rooms::Destroy(own);
        ComeToLife();
      }
      // A new avatar has a new id, so this must come after ComeToLife().
      kv_GameManager::m_view = own->Get<NetworkView>()->Id();
      Play(0.5f);
      EXPECT_EQ(Other().Get<kv_PlayerDamageManager>()->DamageEnabled(), !isFriend);
      // Turns Bob from his place at x = -2 towards Ann at x = 2. In a second he runs about 10 m,
      // which is far enough to reach her.
      if (isBob) own->SetRotation(Euler(0, 90, 0));
      Input::FeedKey(Key::W, isBob);
      Play(1);
      Input::FeedKey(Key::W, false);
      if (isBob) {
        // The way leads straight along x. An opponent in the way pushes Bob aside and changes his
        // z, while through a team mate he stays within 1 cm of the line.
        EXPECT_EQ(std::abs(own->Position().z) < 0.01f, isFriend)
            << "team mates must not block each other, opponents must; life " << life;
      }
      Play(0.2f);
    }
  }
}

// In a match of eight, each player receives 140 of these messages per second.
TEST_F(AvatarSyncTest, MessagesAreSmall) {
  Enter();
  constexpr int kMessages = 100;
  std::size_t all = 0;
  for (int i = 0; i < kMessages; ++i) {
    // The using-declaration in Listener makes WriteStream accessible. The pointer taken through it
    // still belongs to kv_PlayerSync, so it can be called on an object that is no Listener.
    StreamWriter out;
    (own->Get<kv_PlayerSync>()->*&Listener::WriteStream)(out);
    const std::size_t size = wire::Pack(out.Written()).size();
    EXPECT_LT(size, 700u);
    all += size;
  }
  // The division drops the remainder, so the 100 messages may have 24,999 bytes together. Single
  // ones may be larger than the average, up to 699.
  EXPECT_LT(all / kMessages, 250u);
}

TEST_F(AvatarSyncTest, LateJoinersSeeTheCurrentLook) {
  const std::string vest = "Kestrun::BodyArmor::Armor2";
  Enter();
  // Bob is away while Ann changes, so he can't have seen the changes happen.
  if (isBob) Rooms::Leave();
  if (isAnn) {
    auto& loadout = *Own::Loadout();
    loadout.ArmorSet.Set("BodyArmor", vest);
    WornGear::MatchLook(loadout);
    auto& harm = *own->Get<kv_PlayerDamageManager>();
    while (harm.health > 50) harm.GetFallDamage(30);
    // Tells Bob's game through the room which health to expect, as the two tests share no
    // variables.
    Rooms::SetRoomProperties({{"Health", harm.health}});
  }
  Play(3);
  if (isBob) Rooms::Join("room");
  Play(1);
  // The rest is about what Bob finds after his return.
  if (isAnn) return;
  EXPECT_THAT(Other().customization->CurrentSetName(), testing::HasSubstr(vest));
  EXPECT_EQ(Other().Get<kv_PlayerDamageManager>()->health,
            Property<float>(Rooms::Room()->properties, "Health"));
}

// --- what avatars hold ---

namespace {

using Type = kv_Gun::weaponType;

// Writes Ann's messages itself, in the format that other games receive.
class Script : public NetworkComponent {
 public:
  // Tests change these between messages. The defaults describe a player who stands still with gun
  // 1 in hand.
  std::string name = "Ann", team = "Delta", state = "Idle", look, skin, sawSkin;
  int gun = 1, primaryGun = 1, spent = 0, saw = -1;
  float knifeTime = 0.2f;
  Vec3 velocity{0};

 protected:
  // The receiver reads the values by their place, so their order and types must match what
  // kv_PlayerSync reads.
  void WriteStream(StreamWriter& out) override {
    out.Write(Owner().Position(), Owner().Rotation(), name, Vec3(2, 1.6f, 8), kNoTurn, true, gun, primaryGun,
              spent, saw, knifeTime, team, state, velocity, look, skin, sawSkin);
  }
};

// Registers two templates for a weapon: the one its owner holds, with a kv_Gun, and under
// "Network/" the one that others see, with a kv_NetworkGun and a NetworkGunPart for its meshes.
// The template's function runs later, so it captures copies.
void RegisterGun(const std::string& name, int id, Type type) {
  for (const bool replica : {false, true}) {
    Template::Register("Prefabs/Weapons/" + std::string(replica ? "Network/" : "") + name,
                       [name, id, type, replica](SceneObject& root) {
                         BuildGun(root, name);
                         if (replica) {
                           root.Add<kv_NetworkGun>();
                           for (MeshRenderer* part : root.GetAllBelow<MeshRenderer>(true))
                             part->Owner().Add<NetworkGunPart>();
                         } else {
                           auto& gun = root.Add<kv_Gun>();
                           gun.GunID = id;
                           gun.typeOfGun = type;
                         }
                       });
  }
}

class AvatarGunsTest : public AvatarSyncTest {
 protected:
  // The ids are the ones that the tests send. The weapons must be registered before Begin()
  // creates the avatars.
  AvatarGunsTest() {
    RegisterGun("KS_Rifle_001", 1, Type::Machinegun);
    RegisterGun("KS_Pistols_001", 0, Type::Pistol);
    RegisterGun("QUORL_Grimstave_001", 21, Type::Launcher);
    RegisterGun("Grenade", 3, Type::Launcher);
    RegisterGun("KS_Knife_001", 4, Type::Knife);
  }
  // Makes the Script the observed component of Ann's avatar, so her messages come from it and no
  // longer from kv_PlayerSync. In Bob's game script stays empty and must not be used.
  void Begin(const RoomOptions& room = {}) {
    Enter(room);
    if (isBob) return;
    script = &own->Add<Script>();
    own->Get<NetworkView>()->observed = script.Get();
  }
  void Draw(int gun, int primaryGun) {
    if (isAnn) script->gun = gun, script->primaryGun = primaryGun;
    // Both games wait, so that Bob's has received the change when this returns.
    Play(0.5f);
  }
  // Lists what Bob sees: the weapons, and the hand that holds each of them.
  static std::string Held() {
    // Gives the id and the last letter of the hand's name for each active weapon: "21R 4L " is gun
    // 21 on the right and the knife on the left.
    std::string held;
    for (const auto& gun : Other().NetworkGuns) {
      if (!gun->Owner().Active()) continue;
      const std::string& hand = gun->Owner().Parent()->name;
      held += std::to_string(gun->GunID()) + hand.back() + " ";
    }
    return held;
  }
  Ref<Script> script;
};

}

TEST_F(AvatarGunsTest, EachWeaponIsInTheCorrectHand) {
  Begin();
  struct Case {
    int gun, primaryGun;
    const char* held;
    const char* arms;
  };
  // With the knife the primary gun stays visible in the right hand. Going back to 21 afterwards
  // shows that the knife disappears again. A grenade in hand isn't listed as a weapon, only the
  // arms tell of it.
  const std::vector<Case> cases{{1, 1, "1R ", "Hold"},    {0, 0, "0R ", "Hold"},
                                {21, 21, "21R ", "Hold"}, {4, 21, "21R 4L ", "Stab"},
                                {21, 21, "21R ", "Hold"}, {3, 21, "21R ", "Grenade"}};
  for (const Case& one : cases) {
    Draw(one.gun, one.primaryGun);
    if (isAnn) continue;
    EXPECT_EQ(Held(), one.held) << one.gun;
    EXPECT_EQ(Arms().name, one.arms) << one.gun;
  }
}

TEST_F(AvatarGunsTest, AGrenadeIsThrownOnce) {
  Begin();
  for (const bool isSeen : {true, false}) {  // the message about the shot may get lost
    Draw(3, 1);
    // Only the first round reports the shot. In the second one Bob merely sees the grenade being
    // replaced by the rifle.
    if (isAnn && isSeen) own->Get<kv_PlayerSync>()->IsFire("Launcher", 0, {0, 1, 0}, kNoTurn);
    Play(0.1f);
    if (isBob) {
      EXPECT_EQ(Arms().name, isSeen ? "Throw" : "Grenade");
    }
    Draw(1, 1);
    // Draw() has already played half a second, so 1.1 s after the change the arms must hold the
    // rifle in both rounds.
    Play(0.6f);
    if (isBob) {
      EXPECT_EQ(Arms().name, "Hold");
    }
  }
}

TEST_F(AvatarGunsTest, NamesOfOthersAndUnknownLooksAreIgnored) {
  Begin();
  const auto look = [] { return Other().customization->CurrentSetName(); };
  const std::string before = isBob ? look() : "";
  if (isAnn) {
    // Three values that Bob's game must not take over: the name of another player, an item that
    // doesn't exist, and a path in place of a skin.
    script->name = "Bob";
    script->look = R"({"ActiveItems":["Nobody"]})";
    script->skin = "/../../secret";
  }
  Play(0.5f);
  if (isBob) {
    EXPECT_EQ(Other().Owner().name, "Ann");
    EXPECT_EQ(look(), before);
    EXPECT_FALSE(Other().CurrenGun->skinChanged);
  }
  // The wrong name and look are still being sent, so this also shows that they don't keep a valid
  // skin from being applied.
  if (isAnn) script->skin = "_skin_arctic";
  Play(0.2f);
  if (isBob) {
    EXPECT_TRUE(Other().CurrenGun->skinChanged);
    const auto worn = Other().CurrenGun->Parts().front()->Get<MeshRenderer>()->SharedMaterial();
    EXPECT_TRUE(worn->Name().ends_with("_skin_arctic")) << worn->Name();
  }
}
