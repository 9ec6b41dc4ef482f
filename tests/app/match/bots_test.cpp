// A bot in the games of two players: the master, whose game controls it, and another one.
#include "app/services.h"
#include "content/content.h"
#include "content/models/guns.h"
#include "engine/animation/animator.h"
#include "engine/level/build_level.h"
#include "engine/navigation/nav_agent.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/storage/files.h"
#include "engine/time/time.h"
#include "engine/trees/tree.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/bots/ai_looks.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/blackboard.h"
#include "game/match/bots/bot_damage.h"
#include "game/match/bots/bot_events.h"
#include "game/match/bots/unit_behavior_initializer.h"
#include "game/match/player/player_animator.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "game/match/weapons/gun_hands.h"
#include "game/match/weapons/gun_manager.h"
#include "game/match/weapons/weapon_factory.h"
#include "services/rooms/messages.h"
#include "services/rooms/network_view.h"
#include "tests/support/two_games.h"

namespace {

// Both games run the same test body. Ann's is the master, so what changes the bot is done under
// isAnn, and Play then gives the messages time to arrive. Checks without a condition must hold in
// both games, which shows that Bob's game received what Ann's did.
class BotsTest : public TwoGames {
 protected:
  BotsTest() {
    StartServices({{}, Files::PlayerFolder() / "services", false});
    RegisterContent();
  }

  // Prepares one game up to the moment when both are in the same room. The login object must exist
  // before the backend login uses it, and the level and the manager are there before the players
  // meet, so that a bot that arrives finds them.
  void Enter() {
    Own::Login();  // creates the login object
    PlayFabManager::Instance()->LogIn();
    Play(0.5f);
    BuildLevel(Create("Level"), "yard");
    match = &Create("GameManager").Add<kv_GameManager>();
    MeetInRoom();
  }
  // Returns null if there is no bot. If there are several, it returns just one of them, so tests
  // with more bots go through the manager's list or FindAll.
  static kv_AISync* Bot() { return Find<kv_AISync>(); }
  // The data travels with the request that creates the bot, so the other game builds its copy from
  // the same values. Only the master may call this.
  static void AddBot(const BotData& data) {
    StreamWriter out;
    out.Write(data);
    Rooms::InstantiateForRoom("Prefabs/AI/Bot_Easy_Team_1", {0, 0.9f, -5}, kNoTurn, out.Written());
  }
  // A bot is controlled by this game if it has a behaviour tree and may also walk. The bot must
  // exist already.
  static bool HasBrain() {
    const UnitBehaviorInitializer& brain = *Bot()->BehaviorInitializer();
    return brain.BehaviorTree() && Bot()->Get<NavAgent>()->Enabled();
  }
  // Returns the names of the weaker bots, which overlook most players.
  std::set<std::string> WeakOnes() const {
    std::set<std::string> names;
    for (const auto& bot : match->Bots()) {
      const auto& me = bot->Get<kv_AISync>()->BehaviorInitializer()->DataHolder()->Me;
      // A bot counts as weak if it sees less far than the default settings allow.
      if (me.AttackSettings.LookRange < BehaviorData::AttackSettings().LookRange) names.insert(bot->name);
    }
    return names;
  }

  Ref<kv_GameManager> match;
};

// The values differ from those of a new BotData where a test checks them, so a field that got lost
// on the way is noticed.
BotData Ashen() {
  BotData data;
  data.name = "Ashen";
  data.team = static_cast<int>(Team::Recon);
  data.kills = 3;
  data.assists = 2;
  data.killSignKey = "image_killsign_07";
  return data;
}

// A bot that returns is a new object with the same name.
TEST_F(BotsTest, ABotsLevelIsTheSameForAllAndAfterEachRespawn) {
  Enter();
  if (isAnn) {
    // The master's level has to be known before the bots are created, because their levels are
    // chosen then.
    Rooms::SetRoomProperties({{PropiertiesKeys::MasterLevel, 30}});
    // Each name comes twice, as if the bot had returned once.
    for (const char* name : {"Ashen", "Cinder", "Ashen", "Cinder"}) {
      BotData data = Ashen();
      data.name = name;
      AddBot(data);
    }
  }
  Play(0.5f);
  std::map<std::string, std::set<int>> levels;
  for (auto* bot : FindAll<kv_AISync>())
    levels[bot->aiName].insert(Property<int>(bot->UpdatePhotonPlayer()->Table(), PropiertiesKeys::LevelKey));
  ASSERT_EQ(levels.size(), 2u);
  // Each set holds the different levels of one name. If one Ashen had level 28 and the other 30,
  // the set would have two entries and the test would fail.
  for (const auto& [name, all] : levels) EXPECT_EQ(all.size(), 1u) << name;
  const std::string own = Json(levels).dump();
  // Ann publishes her levels as text, and Bob compares his own with them. Maps and sets are
  // sorted, so equal levels give equal text.
  if (isAnn) Rooms::SetRoomProperties({{"Levels", own}});
  Play(0.1f);
  EXPECT_EQ(Property<std::string>(Rooms::Room()->properties, "Levels"), own);
}

TEST_F(BotsTest, ABotHasTheSameNameTeamLookAndScoreForAll) {
  Enter();
  if (isAnn) AddBot(Ashen());
  Play(0.5f);
  ASSERT_TRUE(Bot());
  EXPECT_EQ(Bot()->Owner().name, "Ashen");
  EXPECT_EQ(Bot()->Team(), Team::Recon);
  ASSERT_EQ(match->Bots().size(), 1u);

  // This is the entry that represents the bot among the players, and its table holds the same
  // values as the bot's data.
  const PlayerPtr listed = Bot()->UpdatePhotonPlayer();
  EXPECT_EQ(listed->nickname, "Ashen");
  EXPECT_EQ(Property<int>(listed->Table(), "Kills"), 3);
  EXPECT_EQ(Property<int>(listed->Table(), PropiertiesKeys::AssistScoreKey), 2);
  EXPECT_EQ(Property<std::string>(listed->Table(), "KillSign"), "image_killsign_07");

  // Both games choose its look, and build its figure from it.
  ASSERT_TRUE(Bot()->HeatAnimator());
  const auto look = Customization::DeserializeSet(Bot()->CustomizationSet());
  ASSERT_TRUE(look);
  // The figure is named after the character that it was built from, so this compares what is shown
  // with the look that was chosen.
  EXPECT_EQ(Customization::CharacterOf(*look)->Name, Bot()->HeatAnimator()->Owner().name);

  if (isAnn) {
    // The bot starts with 3 kills from its data, so Bob can see 4 only if the message has arrived.
    Bot()->kills = 4;
    Bot()->SendStats();
  }
  Play(0.1f);
  EXPECT_EQ(Bot()->kills, 4);
}

TEST_F(BotsTest, InvalidNumbersFromTheFirstMasterAreHarmless) {
  constexpr int kMost = std::numeric_limits<int>::max();
  Enter();
  if (isAnn) {
    Rooms::SetRoomProperties({{PropiertiesKeys::MasterLevel, kMost}});
    BotData bot = Ashen();
    // One more death would overflow this count.
    bot.kills = bot.deaths = bot.score = kMost;
    AddBot(bot);
  }
  Play(0.5f);
  // Player 2 is Bob. His game takes over a bot whose numbers it didn't choose, and has to make it
  // return.
  if (isAnn) Rooms::SetMaster(Rooms::FindPlayer(2));
  Play(0.1f);
  if (isBob) Bot()->Respawn(1);
  Play(1.5f);
  ASSERT_TRUE(Bot());
  // A count that had wrapped round would be negative. The low limit leaves the game free to cap
  // the number.
  EXPECT_GT(Bot()->deaths, 1000);
}

TEST_F(BotsTest, BothPlayersHearABotsSteps) {
  // The count is static because a local class can't use the other variables of the function.
  static int steps = 0;
  class Step : public Component {
    void WhenEnabled() override { ++steps; }
  };
  Enter();
  // The usual sound is replaced before the bot exists, so that its first step is counted too.
  match->FootStepSounds = std::make_shared<Template>([](SceneObject& sound) { sound.Add<Step>(); });
  if (isAnn) AddBot(Ashen());
  Play(5);
  EXPECT_GT(steps, 5);
}

TEST_F(BotsTest, OnlyTheMastersGameControlsABot) {
  Enter();
  if (isAnn) AddBot(Ashen());
  Play(0.5f);
  EXPECT_EQ(HasBrain(), isAnn);
  SceneObject& enemy = Create("Enemy");
  if (isAnn) {
    // The target is set only in Ann's game. One frame later the animation must follow it, or the
    // check after the change of master would prove nothing.
    Bot()->target = &enemy;
    PlayFrame();
    ASSERT_EQ(Bot()->m_PlayerAnimation->mTarget, &enemy);
    Rooms::SetMaster(Rooms::FindPlayer(2));
  }
  Play(0.5f);
  EXPECT_EQ(HasBrain(), isBob);
  EXPECT_EQ(enemy.Position(), Vec3(0)) << "the enemy whom the bot looked at in Ann's game must not be moved";
  EXPECT_TRUE(isBob || !Bot()->m_PlayerAnimation->mTarget)
      << "only Bob's game controls the bot now, so it must have no target in Ann's";
  // Control goes back to Ann, so a game that has given up a bot must also be able to take it over
  // again.
  if (isBob) Rooms::SetMaster(Rooms::FindPlayer(1));
  Play(0.2f);
  EXPECT_EQ(HasBrain(), isAnn);
}

TEST_F(BotsTest, TwoBotsAreWeakUntilTheThirdWinInTheCareer) {
  Enter();
  if (isBob) return;  // only the master creates bots
  // Creates all bots again for a player with this number of wins, and returns the names of the
  // weak ones.
  const auto weakAfter = [this](int wins) {
    PlayFabManager::Instance()->SetStatistics("NumOfWins", wins);
    match->SpawnBots();
    EXPECT_EQ(match->botCount(), 6);
    return WeakOnes();
  };
  EXPECT_TRUE(weakAfter(3).empty());
  // The order matters: with 3 wins no bot was weak, so the two weak ones here must come from the
  // new number.
  const auto weak = weakAfter(2);
  EXPECT_EQ(weak.size(), 2u);
  // The loop runs over a copy, because each return replaces a bot in the manager's list.
  for (const auto& bot : kv_GameManager::BotList(match->Bots())) match->RespawnBot(bot);
  EXPECT_EQ(WeakOnes(), weak) << "a bot that returns must be as weak or strong as before";

  // In a tournament no bot is weak, even for a player without a win.
  Own::Profile()->Tournament.currentTournament = "cup";
  EXPECT_TRUE(weakAfter(0).empty());
}

TEST_F(BotsTest, ABotThatAimsUpStaysUpright) {
  Enter();
  if (isAnn) AddBot(Ashen());
  Play(0.5f);
  if (isAnn) {
    // Without its tree, the bot keeps the rotation that is set here instead of turning to where it
    // wants to go.
    Bot()->BehaviorInitializer()->ReleaseTree();
    Bot()->Owner().SetRotation(Euler({-40, 30, 0}));
  }
  Play(0.5f);
  // An angle of -40 degrees may be reported as 320. DeltaAngle brings both to -40.
  EXPECT_NEAR(DeltaAngle(0, Bot()->Owner().EulerAngles().x), -40, 3);
  const SceneObject& body = Bot()->m_PlayerAnimation->Owner();
  EXPECT_NEAR(DeltaAngle(0, body.EulerAngles().x), 0, 0.1f);
  // The body follows the bot's turn to the side but not its tilt, so only y must agree.
  EXPECT_NEAR(body.EulerAngles().y, Bot()->Owner().EulerAngles().y, 1);
}

// Bots reload whenever they have lost their enemy, and shoot as soon as they see the next one.
TEST_F(BotsTest, ABotThatShootsHasItsMagazineInTheGun) {
  Enter();
  if (isAnn) AddBot(Ashen());
  Play(0.5f);
  ASSERT_TRUE(Bot()->Gun());
  if (isAnn) {
    Bot()->BehaviorInitializer()->ReleaseTree();
    // The tree is gone, so the state stays as the test sets it.
    Bot()->WeaponState = "Idle";
  }
  Play(2.5f);  // it may have been reloading already
  const SceneObject& magazine = *GunHands::Find(Bot()->HeatAnimator()->Owner()).right.magazine;
  // The magazine's place at rest, relative to its parent, so the movements of the hands and the
  // gun don't count.
  const Vec3 inTheGun = magazine.LocalPosition();
  if (isAnn) Bot()->WeaponState = "Reloading";
  Play(0.7f);
  EXPECT_GT(Distance(magazine.LocalPosition(), inTheGun), 0.1f);
  if (isAnn) {
    Bot()->WeaponState = "Firing";
    // The bot is shown as firing until this time, which lies beyond the 0.3 seconds that follow.
    // The reload is interrupted, and the magazine must still be back by then.
    Bot()->Gun()->nextFireTime = Time::Now() + 1;
  }
  Play(0.3f);
  EXPECT_LT(Distance(magazine.LocalPosition(), inTheGun), 0.01f);
}

// Gives access to the messages that a bot sends.
struct Listener : kv_AISync {
  using kv_AISync::WriteStream;
};

TEST_F(BotsTest, BothPlayersSeeABotsGunInItsHand) {
  Enter();
  int shots = 0;
  // Registers a gun under its plain name and under the one for bots. The builder runs later, when
  // a gun is created, so it holds copies of the name, number and type. The bullet only counts
  // shots.
  const auto addGun = [&](const std::string& name, int id, kv_Gun::weaponType type) {
    for (const char* variant : {"", "AI/"}) {
      Template::Register("Prefabs/Weapons/" + (variant + name), [&shots, name, id, type](SceneObject& root) {
        BuildGun(root, name);
        auto& gun = root.Add<kv_Gun>();
        gun.GunID = id;
        gun.typeOfGun = type;
        gun.bullet = std::make_shared<Template>([&shots](SceneObject&) { ++shots; });
      });
    }
  };
  addGun("KS_Rifle_001", 1, kv_Gun::weaponType::Machinegun);
  addGun("Grenade", 3, kv_Gun::weaponType::Launcher);
  if (isAnn) AddBot(Ashen());
  Play(0.5f);
  const kv_Gun* gun = Bot()->Gun();
  ASSERT_TRUE(gun);
  // Bots' guns must not be taken for the local player's, although they are the same class.
  EXPECT_TRUE(gun->isAIGun && !gun->localPlayer);
  EXPECT_GT(gun->bulletsLeft, 1) << "the bot's gun doesn't have the values of the catalogue";
  EXPECT_EQ(gun->Owner().Parent()->name, "additional_facilities_test_R");
  EXPECT_EQ(Bot()->HeatAnimator()->Owner().GetAllBelow<kv_Gun>().size(), 1u);
  if (isAnn) {
    EXPECT_EQ(Bot()->BehaviorInitializer()->DataHolder()->Me.Gun.Get(), gun);
  }

  // Both see what the bot does with its gun, and when its last shot is over.
  if (isAnn) {
    Bot()->BehaviorInitializer()->ReleaseTree();
    Bot()->WeaponState = "Firing";
    // The shot lasts 0.4 seconds: the check after 0.3 seconds must still see the bot fire, and the
    // one after 0.8 must see that it only aims.
    Bot()->Gun()->nextFireTime = Time::Now() + 0.4f;
    Bot()->velocity = {1, 0, 0};
    // Measures what the bot sends about its state. WriteStream isn't public in kv_AISync, so a
    // member pointer that is taken through Listener reaches it. Packed, the message must stay
    // below 600 bytes.
    StreamWriter out;
    (Bot()->*&Listener::WriteStream)(out);
    EXPECT_LT(wire::Pack(out.Written()).size(), 600u);
  } else {
    Bot()->SetWeaponType(kv_Gun::weaponType::Launcher);  // the type is never sent: it follows from the gun
  }
  Play(0.3f);
  EXPECT_TRUE(Bot()->m_PlayerAnimation->fire && Bot()->m_PlayerAnimation->readyAttack);
  EXPECT_GT(Length(Bot()->m_PlayerAnimation->velocity), 0.1f);
  EXPECT_EQ(Bot()->HeatAnimator()->Owner().GetAllBelow<kv_Gun>().size(), 1u)
      << "the bot must have exactly one gun";
  Play(0.5f);
  EXPECT_TRUE(!Bot()->m_PlayerAnimation->fire && Bot()->m_PlayerAnimation->readyAttack);

  // Bob, whose game doesn't control the bot, sees its shots. It can throw grenades although it holds a rifle.
  int seen = 0;
  // Only the first two weapons were registered above. In Bob's game the count goes 1, 2, 2, 2: a
  // weapon that the bot doesn't have must not fire anything. In Ann's game it stays 0, as IsFire
  // only shows the shot to others.
  for (const char* weapon : {"Machinegun", "Launcher", "Sniper", "Spoon"}) {
    SCOPED_TRACE(weapon);
    const bool has = std::string_view(weapon) == "Machinegun" || std::string_view(weapon) == "Launcher";
    if (isAnn) Bot()->IsFire(weapon, 0, {0, 1, 0}, kNoTurn);
    Play(0.1f);
    if (isBob && has) ++seen;
    EXPECT_EQ(shots, seen);
  }
  // Neither the wrong type that Bob's game was given nor the grenade may replace the rifle.
  EXPECT_TRUE(Bot()->Gun()->Is(kv_Gun::weaponType::Machinegun));
}

TEST_F(BotsTest, OtherPlayersSeeAMonstersBlowsOnlyWhileItStrikes) {
  Enter();
  if (isAnn) {
    StreamWriter out;
    BotData data;
    data.team = static_cast<int>(Team::Morkins);
    data.morkinType = static_cast<int>(MorkinType::Male);
    out.Write(data);
    Rooms::InstantiateForRoom("Prefabs/AI/Bot_Morkin", {0, 0.9f, -5}, kNoTurn, out.Written());
  }
  // The sequence covers both changes, since a blow that started but didn't end would only be
  // noticed at the last Hold.
  for (const char* arms : {"Hold", "Rage", "Hold"}) {
    if (isAnn && Bot()) Bot()->gunManager->attackMelee = std::string_view(arms) == "Rage";
    Play(0.5f);
    // Ann sets the value herself, so only Bob's game shows whether it was sent.
    if (isBob) {
      EXPECT_EQ(Bot()->HeatAnimator()->State(1).name, arms);
    }
  }
}

TEST_F(BotsTest, ABotHoldsItsRifleAgainAfterThrowingAGrenade) {
  Enter();
  if (isAnn) AddBot(Ashen());
  Play(0.5f);
  ASSERT_TRUE(Bot()->Gun());
  // The controller decides how the figure holds its weapon. The test compares it with this one
  // after the throw.
  const auto stance = Bot()->HeatAnimator()->Controller();
  ASSERT_TRUE(stance);
  if (isAnn) Bot()->IsFire("Launcher", 0, {0, 1, 0}, kNoTurn);
  Play(0.5f);
  // Bob's game needs the grenade launcher to show the throw, and adds it to the rifle. Ann's game
  // only sends the message, so the bot has just its rifle there.
  EXPECT_EQ(Bot()->HeatAnimator()->Owner().GetAllBelow<kv_Gun>().size(), isBob ? 2u : 1u);
  EXPECT_EQ(Bot()->HeatAnimator()->Controller(), stance);
}

TEST_F(BotsTest, ABotsAttackCausesTheDamageNotItsGun) {
  // The harm is so small that damage taken from a gun's own values would stand out.
  constexpr float kHarm = 0.25f, kSeconds = 2;
  Enter();
  Ref<kv_PlayerDamageManager> victim;
  if (isAnn) {
    AddBot(Ashen());
    victim = Rooms::Instantiate("Player_Team_1", {4, 0.9f, -2}, kNoTurn)->Get<kv_PlayerDamageManager>();
  }
  Play(0.5f);
  if (isAnn) {
    Bot()->BehaviorInitializer()->ReleaseTree();
    Bot()->target = &victim->Owner();
    // Armour would take a part of the damage, and the sum below would be too low.
    victim->armor = nullptr;
  }
  const auto catalogue = WeaponFactory::GetGunSettings();
  for (const auto& info : *catalogue) {
    // One gun of each type, except launchers.
    if (!std::set{0, 1, 2, 4, 19, 30}.contains(info->GunID)) continue;
    SCOPED_TRACE(info->GunName);
    Ref<kv_Gun> gun;
    if (isAnn) {
      gun = Instantiate(*WeaponFactory::GetAIGun(info->GunID), &Bot()->Owner()).Get<kv_Gun>();
      gun->SetUp(*info, {}, Bot()->HeatAnimator(), false);
      // Each gun starts with a victim in full health, so the damage of the last one isn't counted
      // again.
      victim->health = victim->maxHealth;
    }
    int hits = 0;
    // One hit follows another at the gun's own rate. With a rate of 0.5 seconds there are hits at
    // 0, 0.5, 1 and 1.5, so the victim loses 4 times 0.25, which is 1.
    for (float time = 0; time < kSeconds; time += info->FireRate, ++hits) {
      if (isAnn) {
        // A full magazine before each hit keeps the gun from reloading in between.
        gun->bulletsLeft = gun->bulletsPerClip;
        kv_OnDamageInfo hit;
        hit.mDamage = kHarm;
        HitDirectly(*victim, *Bot(), gun, hit);
      }
      // Both games wait here, though only Ann's shoots, so that their times stay together.
      Play(info->FireRate);
    }
    if (isBob) continue;
    // The gun sets this time when it fires, so it shows that the attack went through the gun.
    EXPECT_GT(gun->nextFireTime, 0);
    // A product of 0.99 allows about 8 degrees between the gun's aim and the way to the victim.
    const Vec3 way = Normalize(victim->Owner().Position() - gun->crosshairPosition);
    EXPECT_GT(glm::dot(gun->CrosshairRotation() * kForward, way), 0.99f)
        << "the bot's gun must aim at the victim, wherever the master looks";
    EXPECT_FLOAT_EQ(victim->maxHealth - victim->health, static_cast<float>(hits) * kHarm);
    Destroy(&gun->Owner());
  }
}

TEST_F(BotsTest, EveryRandomLookCanBeShown) {
  Own::Login();
  PlayFabManager::Instance()->LogIn();
  Play(0.5f);
  std::set<std::string> missing;
  std::set<std::string> characters;
  // Looks are random, so this collects the bad ones as text and the test names them at the end.
  // The assertions leave only this function, and the other looks are still checked.
  const auto check = [&](const std::string& text) {
    const auto look = Customization::DeserializeSet(text);
    ASSERT_TRUE(look) << text;
    const auto character = Customization::CharacterOf(*look);
    ASSERT_TRUE(character) << text;
    characters.insert(character->Name);
    for (const auto* part : {&character->Hair, &character->Beard, &character->Accessories,
                             &character->BodyArmor, &character->LegsArmor}) {
      // A part is shown if one of its items is worn exactly once. An item that is listed twice
      // doesn't count.
      const bool wearsOne = std::any_of(part->Items.begin(), part->Items.end(), [&](const auto& item) {
        return std::count(look->ActiveItems.begin(), look->ActiveItems.end(), item->Uid) == 1;
      });
      if (!wearsOne) missing.insert(text);
    }
  };
  for (int i = 0; i < 200; ++i) {
    check(AILooks::Kestrun());
    for (const MorkinType kind :
         {MorkinType::Male, MorkinType::Female, MorkinType::Monster1, MorkinType::BossCorran})
      check(AILooks::Monster(kind));
  }
  EXPECT_THAT(missing, testing::IsEmpty());
  // The draws must also reach each of the seven characters, or some looks would have gone
  // unchecked.
  EXPECT_EQ(characters.size(), 7u);
}

}
