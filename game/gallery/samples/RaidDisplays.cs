using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Figures;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Generation;
using Draskel.Simulation;
using Kind = Draskel.Client.AnnouncementFeedUI.TypeFeedInfo;

namespace Draskel.Client.Gallery.Samples;

/// <summary>The raid's HUD and its last screens, filled by hand instead of by a session.</summary>
internal static class RaidDisplays
{
    private static readonly Vector3 Player = new(4, 0, 4), Enemy = new(8, 0, 1.5f);

    private static HUDManager Hud => HUDManager.Instance!;
    private static UIManager Screens => UIManager.Instance!;

    [Scene("look/raid")]
    private static Node Fight() => Open(static () =>
    {
        Fill(seconds: 276, score: 11, health: 112, weapon: "rifle", rounds: 17);
        Feed(Kind.SupplyDrop, "Supply Drop", "Somebody else saw it too");
        Feed(Kind.CallExtractEnemy, "The_Longest_Name_Yet is calling for Draskel");
        Feed(Kind.AllyDown, "Lin is down!");
        Hud.AnnouncementDisplayer.KillFeedUI.DisplayFeedInfo(Kind.Killed, ["Mara", "Okoro"]);
        Hud.Invoke(Hit, .7f, every: 1);
    });

    [Scene("look/lastminute")]
    private static Node LastMinute() => Open(static () =>
    {
        Fill(seconds: 24.9f, score: 15, health: 18, weapon: "laser", rounds: 20);
        Feed(Kind.FalloutINFOUrgent, "Fallout in 30 seconds");
        Hud.AnnouncementDisplayer.ShowBigAnnouncement("Last minute!", "Nobody who stays survives the fallout.", Icon.Clock, ButtonStyle.Danger);
        Hud.AnnouncementDisplayer.ShowNotification("Your squad has earned a perk", "Take one of the two beside you");
        Part<DamageVignetteController>().OnHit(isLow: true);
        Part<FoundInRaidWidgetController>().KeyCardLootedIcon.Active = Hud.HighPing.Active = true;
        foreach (var ring in Scenes.FindAll<LastStandTimerView>())
        {
            ring.Show();
            ring.SetFillAmount(ring is LastStandDeathCountdownView ? .7f : .3f);
        }
        Scenes.Find<LastStandDeathCountdownView>()!.SetCountdownText("14");
    });

    [Scene("look/hud-door")]
    private static Node Door() => Open(static () => Hud.Invoke(Hud.DisplayTransition, .9f, every: 2));

    [Scene("look/match-intro")]
    private static Node MatchIntro() => ClientScreens.Open(static () =>
    {
        var facing = new Vector3(0, 180, 0);
        Node first = new() { LocalPosition = new(3.2f, 0, 2), LocalEuler = facing };
        Node second = new() { LocalPosition = new(4.8f, 0, 2), LocalEuler = facing };
        var stage = new MatchIntroRenderSetupController { PlayerOnePivot = first, PlayerTwoPivot = second };
        Scenes.Add(new Node("Stage") { stage, first, second });
        stage.SetPlayer(1, null);
        stage.SetPlayer(2, null);
    }, new Node
    {
        new Node("Ground") { new Landscape { Map = "desert" } },
        new Node("Camera") { LocalPosition = new(4, 1.8f, -3), LocalEuler = new(8, 0, 0), Components = { new Camera() } },
    });

    [Scene("look/success")]
    private static Node Extracted() => Open(static () => Succeed());

    /// <summary>The page after "look/success": what the player has carried out.</summary>
    [Scene("look/loot")]
    private static Node Kept() => Open(static () =>
    {
        var success = Succeed();
        success.Invoke(() => success.ScreenLoot.IsHurried = success.ScreenLevelUp.IsHurried = true, .2f);
        success.Invoke(success.Continue, .8f);
    });

    private static ExploreSuccessPopup Succeed()
    {
        Earn();
        LevelManager.Instance!.AddXpBonus("Extract", XPType.Extract);
        var success = Screens.GetScreen<ExploreSuccessPopup>()!;
        success.Show();
        success.Invoke(() => success.Present(Loot(), 2840, new(Kills: 31, DamageDealt: 2412, 0, 0, Duration: 312)), .1f);
        return success;
    }

    [Scene("look/game-over")]
    private static Node GameOver() => Open(static () =>
    {
        Earn();
        PlayerDataManager.Instance!.PlayedFTUE = true;
        PlayerDataManager.Instance!.Belongings.LostLoadouts.Add(new((EquipmentSlotType.Weapon, Item("rifle"))), "desert", DateTime.Now);
        var over = Screens.GetScreen<HUDGameOver>()!;
        over.SetInventoryItems([.. Loot(), Item("rifle"), Item("vest")]);
        over.SetGold(412);
        over.Show();
    });

    private static Node Open(Action open) => ClientScreens.Open(() =>
    {
        Hud.InRaidHUD.Alpha = 1;
        Hud.InLobbyHUD.Alpha = 0;
        Scenes.Find<DynamicCurrencyDisplayer>()!.DisplayCurrency(TypeCurrencyDisplay.None);
        open();
    }, new Node
    {
        new Node("Ground") { new Landscape { Map = "desert" } }, Town.RaidCamera(Player),
        Man(Player, LastStandTimerView.BuildBoth()), Man(Enemy, HealthDisplayer.BuildAbove(2.2f).Node),
        new Node("Numbers") { new DamageNumbersDisplayer() }, HUDManager.Build(),
    });

    private static Node Man(Vector3 at, Node sign) => new("Man")
    {
        LocalPosition = at, LocalEuler = new(0, 160, 0), Children = { sign },
        Components = { new Renderer { Mesh = Mesh.OfCharacter(new CharacterAppearance()) } },
    };

    private static T Part<T>() where T : Component => Hud.Node.InChildren<T>()!;
    private static void Feed(Kind kind, params string[] texts) => Hud.AnnouncementDisplayer.AnnouncementUI.DisplayFeedInfo(kind, texts);

    private static void Fill(float seconds, int score, int health, string weapon, int rounds)
    {
        var mode = GameAssets.Find<PlayData>("mode_resi");
        var config = GameAssets.Find<WeaponConfig>(weapon);
        var steps = mode.ScoreStreakActions.Select(step => (step.Score, GameAssets.All.Find<ScoreStreakConfig>(step.Action.Id)!));
        Hud.GoalDisplay.Begin(mode.ScoreMode, mode.GetLimitScore(), steps);
        Hud.GoalDisplay.SetScore(score);
        Part<RaidTimer>().Show(seconds);
        Part<InRaidGoldCounter>().Show(1240);
        Part<InRaidLootCounter>().Show(5);
        Part<BackpackButton>().Show(7, 12);
        Part<InGameLeaderboard>().Rank([new("Mara", 2100), new("The_Longest_Name_Yet", 1800),
            new("Okoro", 1500), new("You", 1240, Own: true)]);
        Part<HealthDisplayer>().OnHealthValueChanged(health, 150, 0);
        Part<ArmorDisplayer>().Cover(1f / 3);
        Part<ArmorDisplayer>().Show(animate: false);
        Part<AmmoDisplayer>().SetUp(config, rounds);
        Part<HUDWeaponPreviewDisplayer>().UpdateDisplay(config);
        Hud.InRaidHUD.Node.Add(new UiRect(At.BottomRight(-480, 130, 120, 120)) { DashCooldownDisplayer.Build() });
        Part<DashCooldownDisplayer>().Show(charges: 1, fill: .3f);
    }

    private static void Hit()
    {
        var numbers = DamageNumbersDisplayer.Instance!;
        numbers.DamagerNumberMediumPrefab.Spawn(Enemy + new Vector3(-1, 1.5f, 0), 24);
        numbers.DamagerNumberCriticalPrefab.Spawn(Enemy + new Vector3(1.5f, 1.5f, 0), 61);
        numbers.KillNumberPrefab.Spawn(Enemy + new Vector3(0, 1.5f, -3));
        numbers.DamagerNumberPlayerPrefab.Spawn(Player + new Vector3(0, 2.5f, 0), 8);
        numbers.HintPrefab.Spawn(Player + new Vector3(-4, 2.5f, -3), "Dash not ready");
        Array.Find(Scenes.FindAll<HealthDisplayer>(), bar => !bar.IsLocal)!.OnHealthValueChanged(40, 100, 60);
    }

    private static void Earn()
    {
        foreach (var (type, times) in new[] { (XPType.Kills, 31), (XPType.KillPlayer, 2), (XPType.Container, 8) })
            for (var i = 0; i < times; i++) LevelManager.Instance!.AddXpBonus($"{type}", type);
    }

    private static InventoryItem[] Loot() =>
    [
        Item("smg").Improved().Improved().Improved(), Item("painting"), Item("ring"), Item("grenade"), Item("crown"), Item("bandage", count: 3),
        Item("pills"),
    ];

    private static InventoryItem Item(string id, int count = 1) => ItemConfigs.Make(GameAssets.Find<ItemConfig>(id), count);
}
