using System.Numerics;
using Kind = Draskel.Client.AnnouncementFeedUI.TypeFeedInfo;

namespace Draskel.Client.Tests;

public sealed class RaidDisplayTests : HudTest
{
    private static AnnouncementFeedUI News => Hud.AnnouncementDisplayer.AnnouncementUI;
    private static string[] Headlines => [.. News.Entries.OfType<AnnouncementFeedInfo>().Select(entry => entry.TextInfo.Value)];

    [Theory]
    [InlineData("rifle", 6, 23, "6 / 24", .25f, .625f)]
    [InlineData("laser", 10, 0, "", .75f, .5f)]   // heat: full when nothing is left, and it drains
    public void The_magazine_shows_its_rounds_and_its_reloading(string id, int rounds, int lines, string count, float fill, float halfWay)
    {
        StartAtHome();
        var ammo = Part<AmmoDisplayer>();
        ref var held = ref Q.FP.Ref<WeaponSlot>(Q.Me).WeaponInventoryItem;
        held = Item(id);
        held.Data.Weapon = new() { Config = AssetGuid.Of(id), CurrentAmmo = rounds, Owner = Q.Me };

        // The character has aimed just now. Otherwise, it would reload at once.
        Q.FP.Ref<PlayerCharacter>(Q.Me).PostAimingTimer = 0;
        Frame();
        Assert.Equal((lines, count), (ammo.Separators, ammo.Count));
        Assert.Equal(fill, ammo.Fill, .02f);

        held.Data.Weapon.ReloadTimer = held.Data.Weapon.GetReloadDuration(Q.FP) / 2;
        Frame();
        Assert.Equal(halfWay, ammo.Fill, .02f);

        held = default;
        Frame();
        Assert.False(ammo.IsShown);
    }

    [Fact]
    public void A_dash_takes_a_charge_which_comes_back()
    {
        StartSafeRaid();
        Until(() => Scenes.Find<DashCooldownDisplayer>() != null, "The button");
        var dash = Scenes.Find<DashCooldownDisplayer>()!;
        var charges = dash.Charges;
        Input.Keys.Add(Key.W);
        Until(() =>
        {
            Strike(Key.Space);
            return dash.Charges < charges;
        }, "The dash");
        Until(() => dash.Fill is > 0 and < .5f, "Half of the cooldown");
        Until(() => dash.Charges == charges, "The charge");
        Assert.Equal((0, false), (dash.Fill, dash.IsUnavailable));
    }

    [Fact]
    public void The_gauge_counts_down_to_the_own_teams_way_out_and_begins_anew_in_each_raid()
    {
        StartRaid("desert");
        var goal = Hud.GoalDisplay;
        var steps = GameManager.Instance!.PlayData.ScoreStreakActions.Select(step => step.Score).ToArray();
        var (exit, last) = (steps[1], steps[^1]);

        // A marker stands further left if the next one needs the room.
        Assert.All(goal.Markers, marker => Assert.InRange(marker.Node.LocalPosition.X, 0, (560f * marker.Amount / last) + 1));
        Assert.Equal(560, goal.Markers[^1].Node.LocalPosition.X);

        Score(MyTeam + 1, 20);
        Assert.Equal((0, $"Extraction in {exit} kills"), (goal.Fill, goal.ExitHint));
        Assert.DoesNotContain(goal.Markers, marker => marker.DotValidate.Active);

        Score(MyTeam, exit - 1);
        Assert.Equal((exit - 1f) / last, goal.Fill, .001f);
        Assert.Equal(($"{exit - 1} / {last}", "Extraction in 1 kill"), (goal.GoalProgressAmountText.Value, goal.ExitHint));
        Score(MyTeam, exit);
        Assert.Equal([true, true, false], goal.Markers.Select(marker => marker.DotValidate.Active));
        Assert.Equal("Extraction open", goal.ExitHint);
        Score(MyTeam, last + 1);
        Assert.Equal($"{last + 1}", goal.GoalProgressAmountText.Value);

        // The zone has closed because the whole team has fallen, and then because nobody boarded in time.
        foreach (var zone in Q.FP.Each<Extraction>()) Q.FP.Ref<Extraction>(zone).State = ExtractionState.Closed;
        Frame();
        Assert.Equal("Extraction open", goal.ExitHint);
        foreach (var zone in Q.FP.Each<Extraction>()) Q.FP.Ref<Extraction>(zone).ElapsedTimeSinceReady = 45;
        Frame();
        Assert.Equal("The helicopter has left", goal.ExitHint);

        // The helicopter has left with the player.
        Q.FP.Ref<PlayerCharacter>(Q.Me).Extracted = true;
        Frame();
        Assert.Equal("Extraction open", goal.ExitHint);

        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        StartRaid("desert");
        Assert.Equal((0, 3), (goal.Fill, goal.Markers.Count(marker => !marker.DotValidate.Active)));

        // A player who joins a running raid sees what is reached, but not as a new gain.
        Score(MyTeam, exit);
        GameManager.OnRunningRaidEntered.Raise();
        Frame(2);
        Assert.Equal([true, true, false], goal.Markers.Select(marker => marker.DotValidate.Active));
        Assert.DoesNotContain(goal.Node.AllInChildren<Text>(), text => text.Value.StartsWith('+'));

        // Where three goals lie close to each other, none covers another one's name.
        var crowded = GameAssets.Find<PlayData>("mode_resi");
        goal.Begin(crowded.ScoreMode, crowded.GetLimitScore(),
            crowded.ScoreStreakActions.Select(step => (step.Score, GameAssets.All.Find<ScoreStreakConfig>(step.Action.Id)!)));
        Frame(2);
        foreach (var (one, next) in goal.Markers.Zip(goal.Markers.Skip(1)))
            Assert.True(next.Node.LocalPosition.X - one.Node.LocalPosition.X > (one.Title.Rectangle.Size.X + next.Title.Rectangle.Size.X) / 2);
    }

    [Fact]
    public void Who_comes_to_his_landing_site_too_early_reads_what_opens_it()
    {
        StartRaid("desert");
        var site = EntityHandle.None;
        foreach (var one in Q.FV.Each<Extraction>())
            if (Q.FV.Ref<Extraction>(one).TeamId == MyTeam) site = one;

        // He comes from near by: the camera has to follow him, since texts appear only in its picture.
        var landing = Q.FV.Ref<Transform3D>(site).Position;
        Q.FV.Ref<Transform3D>(Q.Me).Position = landing + new FixedVector3(5, 0, 0);
        Frame(90);
        Q.FV.Ref<Transform3D>(Q.Me).Position = landing;
        Until(() => Scenes.FindAll<FloatingText>().Any(text => text.Top == Hud.GoalDisplay.ExitHint), "The reason");
    }

    [Fact]
    public void What_a_kill_adds_never_covers_the_count()
    {
        StartRaid("desert");
        Score(MyTeam, 15);
        var count = Hud.GoalDisplay.GoalProgressAmountText;
        var gain = (UiRect)Hud.GoalDisplay.Node.AllInChildren<Text>().Single(static text => text.Value == "+15").Node;
        for (; gain.Alive(); Frame())
        {
            var pill = (UiRect)count.Node;
            var firstDigit = pill.LocalToScreen(new((pill.Size.X * (.5f - pill.Pivot.X)) - (count.NaturalSize.X / 2), 0)).X;
            Assert.True(gain.LocalToScreen(new(gain.Size.X * (1 - gain.Pivot.X), 0)).X <= firstDigit);
        }
    }

    [Fact]
    public void The_gauge_visits_the_middle_of_the_screen_and_returns()
    {
        StartSafeRaid();
        var gauge = Hud.GoalDisplay.Node.Children[0];
        Hud.GoalDisplay.MoveScoreStreakUIOnMiddle(2);
        Pass(1);
        Assert.Equal(0, gauge.Position.Length(), .001f);
        Assert.Equal(2, gauge.LocalScale.X);
        Pass(1.1f);
        Assert.Equal((Vector3.Zero, Vector3.One), (gauge.LocalPosition, gauge.LocalScale));
    }

    [Fact]
    public void Each_warning_of_the_clock_comes_once_and_goes_by_itself()
    {
        StartSafeRaid("desert");
        Q.FP.Global.RaidTimer = 50;
        Frame(2);
        Assert.Equal(["Fallout in 3 minutes", "Fallout in 1 minute"], Headlines);
        Assert.Equal(("00:49", true), (Part<RaidTimer>().TimerText.Value, Hud.AnnouncementDisplayer.IsCallingOut));

        Pass(3.5f);
        Q.FP.Global.RaidTimer = 30;
        Frame(2);
        Assert.Equal(["Fallout in 30 seconds"], Headlines.Where(line => line.StartsWith("Fallout", StringComparison.Ordinal)));
    }

    /// <summary>The player comes back to a raid that lasts for another 90 seconds. He must not read the announcement that was due at three minutes.</summary>
    [Fact]
    public void Who_comes_back_to_a_raid_is_not_told_what_its_clock_said_before()
    {
        StartSafeRaid("desert");
        RaidEndManager.Instance!.HasReturned = true;
        Q.FP.Global.RaidTimer = 90;
        Frame(2);
        Assert.Empty(Headlines);
        Q.FP.Global.RaidTimer = 60;
        Frame(2);
        Assert.Equal(["Fallout in 1 minute"], Headlines);
    }

    [Fact]
    public void Every_kind_of_news_has_an_entry_and_the_tutorial_shows_none()
    {
        StartAtHome();
        var kinds = Enum.GetValues<Kind>();
        foreach (var kind in kinds) News.PlayAnnouncement(kind);
        Assert.Equal(kinds.Length, News.Entries.Count);

        Hud.AnnouncementDisplayer.CleanAnnouncement();
        GameManager.Instance!.PlayDataInfo.SetCurrentPlayData("Intro");
        News.PlayAnnouncement(Kind.AllyDown);
        Assert.Empty(News.Entries);
    }

    [Fact]
    public void Counters_and_board_show_what_the_player_has_however_he_got_it()
    {
        StartSafeRaid("desert");
        foreach (var other in Q.Players) Q.FP.Ref<PlayerLink>(other).Gold = 1000;
        Q.FP.Ref<PlayerLink>(Q.Me).Gold = 70;
        Carry("rifle", "keycard");
        Tell(new EventGoldPickup { Source = Q.Me });
        Tell(new EventInventoryItemMoved { TargetInventory = Q.FP.Ref<Inventory>(Q.Me) });
        var own = Part<InGameLeaderboard>().Shown[^1];
        Assert.Equal(("You", Q.Players.Length, 70), (own.Name, own.Place, own.Score));

        // The number of players changes at once when one of them leaves.
        Q.FP.Destroy(Q.Players.First(static player => player != Q.Me));
        Frame();
        Assert.Equal(Q.Players.Length, Part<InGameLeaderboard>().Shown[^1].Place);

        Frame();
        Assert.Equal((70, 2), (Part<InRaidGoldCounter>().Count, Part<InRaidLootCounter>().Count));
        Assert.Equal("<color=#B7B7B7>4/12", Part<BackpackButton>().BackpackWeight.Value);
        Assert.True(Part<FoundInRaidWidgetController>().KeyCardLootedIcon.Active);

        // While the player hangs on the helicopter's rope, his items are in the stash already. The weight stays as it was.
        Q.FP.Ref<PlayerCharacter>(Q.Me).Extracted = true;
        Q.FP.Heap.List(Q.FP.Ref<Inventory>(Q.Me).InventoryItems).Clear();
        SimulationEvents.Raise(new EventPlayerCommittedExtraction { PlayerEntity = Q.Me });
        Frame();
        Assert.False(Part<InRaidGoldCounter>().Node.Active);
        Assert.Equal("<color=#B7B7B7>4/12", Part<BackpackButton>().BackpackWeight.Value);
    }

    [Fact]
    public void The_radio_speaks_above_the_fight_and_news_come_below_it()
    {
        StartSafeRaid("desert");
        Hud.AnnouncementDisplayer.CleanAnnouncement();
        DialogueManager.Instance!.DisplayDialogue(new() { Text = "Hold the zone!" }, skipPrevious: true);
        Pass(1);
        var box = (UiRect)Assert.Single(Scenes.FindAll<DialogueBox>()).Node;
        var high = box.Anchored.Y;
        News.PlayAnnouncement(Kind.AllyDown);
        Frame(2);
        var news = (UiRect)News.Entries[^1].Node;
        Assert.Equal(high, box.Anchored.Y);
        Assert.False(ScreenPinController.RectOverlaps(news, box, out _, 0, 0));
    }

    /// <summary>The raid moves the player through a door at once. His figure is still shown in front of the door until the curtain has closed: otherwise, he
    /// would see himself in the next room first.</summary>
    [Fact]
    public void Whoever_takes_a_door_is_seen_in_front_of_it_until_the_curtain_hides_him()
    {
        StartSafeRaid("desert");
        var (view, door) = (GameManager.Instance!.LocalView!.Node, TestRaidSetup.All<Door>()[0]);
        var before = view.Position;
        DoorSystem.Pass(Q.FV, door, Q.Me);
        do
        {
            Frame();
            Assert.Equal(before, view.Position);
        }
        while (Hud.TransitionScreen.Anchored.X + Hud.TransitionScreen.Size.X / 2 < 960);
        Pass(.3f);
        Assert.NotEqual(before, view.Position);
    }

    [Fact]
    public void Leaving_in_the_middle_of_everything_leaves_nothing_behind()
    {
        StartSafeRaid("desert");
        var (gauge, sun) = (Hud.GoalDisplay.Node.Children[0], Part<Light>());
        Q.FP.Global.RaidTimer = -1;
        Frame();
        Hud.DisplayTransition();
        Hud.GoalDisplay.FirstSpawnScoreStreak(4);
        News.PlayAnnouncement(Kind.AllyDown);
        Hud.AnnouncementDisplayer.ShowBigAnnouncement("Big", "news");
        Pass(.3f);
        Assert.Equal((true, 0), (Hud.TransitionScreen.Active, Hud.TransitionScreen.Anchored.X));
        Assert.True(sun.Intensity > 1);

        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        Assert.Equal((0, 1, true), (Hud.InRaidHUD.Alpha, Hud.InLobbyHUD.Alpha, Hud.InRaidHUD.Node.Active));
        Assert.Equal((false, 1), (Hud.TransitionScreen.Active, sun.Intensity));
        Assert.Equal((Vector3.Zero, Vector3.One), (gauge.LocalPosition, gauge.LocalScale));
        Assert.Equal(1, Hud.GoalDisplay.Node.Get<FadeGroup>()!.Alpha);
        Assert.Empty(News.Entries);
    }

    [Fact]
    public void The_last_reward_is_a_keycard_as_soon_as_a_mate_needs_one()
    {
        StartRaid("desert");
        Seek(false);
        Assert.Equal("Golden pod", Hud.GoalDisplay.Markers[^1].Title.Value);
        Seek(true);
        Assert.Equal("Keycard", Hud.GoalDisplay.Markers[^1].Title.Value);

        void Seek(bool isSought)
        {
            foreach (ref var team in Q.FP.Heap.List(Q.FP.Global.Teams))
                if (team.Id == MyTeam) team.SeeksKeyCard = isSought;
            Frame();
        }
    }

    private void Score(int id, int score)
    {
        foreach (ref var team in Q.FP.Heap.List(Q.FP.Global.Teams))
            if (team.Id == id) team.Score = score;
        Frame();
    }
}
