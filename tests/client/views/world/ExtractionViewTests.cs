using System.Numerics;

namespace Draskel.Client.Tests;

public sealed class ExtractionViewTests : StagedTest
{
    private static ExitCompass Compass => Scenes.Find<ExitCompass>(inactive: true)!;

    /// <summary>Puts an open landing site into the middle.</summary>
    private ExtractView Zone(string prototype, bool isOwn = true)
    {
        var zone = Stage.Put(prototype, 0, 0);

        // Turns the landing site as in raids.
        Q.FV.Place(zone, Q.FV.Ref<Transform3D>(zone).Position, FixedQuaternion.Identity);
        Q.FV.Ref<Extraction>(zone).TeamId = (short)(Q.FV.Ref<PlayerLink>(Q.Me).TeamId + (isOwn ? 0 : 1));
        Frame(3);
        Stage.Open(zone);
        Frame(3);
        return NodeOf(zone).Get<ExtractView>()!;
    }

    [Fact]
    public void The_countdown_follows_the_raid_and_the_helicopter_lands_as_it_ends_and_leaves_without_who_is_late()
    {
        var view = Zone("extraction");
        var (text, helicopter) = (view.TimerText, view.ExtractionHelicopter!);
        Assert.Equal(("DRASKEL", true, true), (text.Value, text.Node.ActiveInTree, view.TimerOnGoingCircle.IsPlaying));

        Stage.UseExit(view.Entity);
        Seconds(10);
        MultiplayerManager.Send(new SetPauseStatusCommand { IsPaused = true });
        Seconds(8);
        Assert.Equal(("DRASKEL READY IN :", false), (text.Value, helicopter.Node.Active));
        Assert.Equal(10, text.Seconds!.Value, .1f);

        MultiplayerManager.Send(new SetPauseStatusCommand { IsPaused = false });
        Seconds(9);
        Assert.Equal(ExtractionHelicopterView.FlightState.Landing, helicopter.State);
        Seconds(1.2f);
        Assert.Equal(("LEAVING IN :", ExtractionHelicopterView.FlightState.Landed), (text.Value, helicopter.State));

        Seconds(45 + 1);
        Assert.Equal((ExtractionHelicopterView.FlightState.TakingOff, false, false),
            (helicopter.State, text.Node.Active, view.TimerOnGoingCircle.IsPlaying));
        Seconds(8);
        Assert.False(helicopter.Node.Active);
    }

    [Fact]
    public void A_zone_that_closes_while_it_is_called_gets_no_helicopter()
    {
        var view = Zone("extraction");
        Stage.UseExit(view.Entity);
        Seconds(2);
        SimulationEvents.Raise(new EventExtractionClosed { ExtractionEntity = view.Entity });
        Seconds(16);
        Assert.False(view.ExtractionHelicopter!.Node.Active);
    }

    /// <summary>The game only predicts that the landing site closes. This may be wrong: with a bad connection, a player who lives may seem to have
    /// died.</summary>
    [Fact]
    public void The_helicopter_waits_until_it_is_sure_that_nobody_comes()
    {
        var view = Zone("extraction");
        Stage.UseExit(view.Entity);
        Seconds(21);
        SimulationEvents.Show(new EventExtractionClosed { ExtractionEntity = view.Entity });
        Seconds(3);
        Assert.Equal(("LEAVING IN :", ExtractionHelicopterView.FlightState.Landed), (view.TimerText.Value, view.ExtractionHelicopter!.State));
        Assert.True(view.TimerText.Node.Active);
    }

    [Fact]
    public void Who_boards_under_the_shadow_hangs_on_his_rope_and_is_pulled_up()
    {
        var view = Zone("extraction_intro");
        Stage.UseExit(view.Entity);
        Seconds(10.5f);
        Assert.Equal(("DRASKEL", null), (view.TimerText.Value, view.TimerText.Seconds));

        var id = Q.Me.ToString();
        Stage.UseExit(view.Entity);
        Seconds(1.5f);
        var rope = view.ExtractionHelicopterShadow!.GetRope(id)!;
        Assert.NotNull(rope.HangingPoint.InChildren<CharacterView>());
        Assert.Equal(4, rope.RopePivot.Position.Y, .01f);
        Seconds(1.7f);
        Assert.Equal(14, rope.RopePivot.Position.Y, .01f);
    }

    [Fact]
    public void The_compass_appears_with_the_own_way_out_and_points_only_to_that()
    {
        var other = Zone("extraction", isOwn: false);
        Assert.Equal((false, false, false),
            (Compass.Compass.Active, other.TimerText.Node.ActiveInTree, other.TimerOnGoingCircle.IsPlaying));
        Assert.Same(NodeOf(Stage.Exit), Compass.PosTarget);

        Zone("extraction");
        Assert.True(Compass.Compass.Active);
        foreach (var (x, z, angle) in ((float, float, float)[])[(-4, 0, 90), (0, -4, 0), (3, -3, -45)])
        {
            Stage.Walk(x, z);
            Seconds(.2f);
            Assert.Equal(angle, Compass.Angle, 1f);
            Assert.Equal(new Vector2(x, z).Length(), Compass.Distance, .1f);
        }
    }

    [Theory]
    [InlineData(false, "Landing site unlocked.")]
    [InlineData(true, null)]
    public void Who_comes_back_to_his_raid_is_not_told_again_how_things_stand(bool hasComeBack, string? told)
    {
        RaidEndManager.Instance!.HasReturned = hasComeBack;
        ref var zone = ref Q.FV.Ref<Extraction>(Stage.Put("extraction", 0, 0));
        zone.TeamId = Q.FV.Ref<PlayerLink>(Q.Me).TeamId;
        zone.State = ExtractionState.Waiting;
        Frame(5);
        Assert.Equal(told, DialogueManager.Instance!.Current?.Text);
    }

    [Theory]
    [InlineData(true, "")]
    [InlineData(false, "Another squad's landing site")]
    public void Who_stands_on_another_squads_landing_site_is_told_so_once(bool isOwn, string told)
    {
        Zone("extraction", isOwn);
        Stage.Walk(8, 0);
        Seconds(2);
        Assert.DoesNotContain(Scenes.FindAll<FloatingText>(), IsSaid);
        Stage.Walk(1, 0);
        Seconds(.5f);
        Assert.Equal(told.Length > 0 ? 1 : 0, Scenes.FindAll<FloatingText>().Count(IsSaid));

        static bool IsSaid(FloatingText text) => text.Top.Contains("landing site", StringComparison.Ordinal);
    }

    /// <summary>The camera moves towards the aim, by up to three units. The countdown must keep its place beside the player all the same, and not cover
    /// him.</summary>
    [Fact]
    public void The_seconds_of_the_hold_stay_in_one_place_and_off_whoever_holds_the_zone()
    {
        var view = Zone("extraction");
        Stage.UseExit(view.Entity);
        Seconds(1);
        var (pins, camera) = (HUDManager.Instance!.Pins, CameraManager.Instance!.GetCameraSetting(CameraManager.CameraType.Main).Camera!);
        var (calm, beside) = (camera.Offset, view.TimerTextParent.Node.LocalPosition.X);
        foreach (var (x, z) in ((int, int)[])[(0, 0), (0, -3), (0, 3), (3, 0), (-3, 0)])
        {
            camera.Offset = calm + new Vector3(x, 0, z);
            Seconds(1.5f);
            var own = pins.GetSquadPin(GameManager.Instance!.LocalView!)!.Covered;
            Assert.False(ScreenPinController.RectOverlaps(own, pins.Countdown, out var depth, 0, 0), $"Aims at {x}, {z}: {depth}");
            Assert.Equal(beside, view.TimerTextParent.Node.LocalPosition.X, .1f);
        }
    }

    /// <summary>Nothing covers the countdown, wherever the landing site lies in the picture.</summary>
    [Fact]
    public void The_seconds_that_count_lie_under_nothing()
    {
        var view = Zone("extraction");
        Stage.UseExit(view.Entity);
        Seconds(21);
        var (hud, moved) = (HUDManager.Instance!, 0);
        for (var x = -7; x <= 5; x += 3)
        {
            for (var z = -4f; z <= 1; z += 2.5f)
            {
                Stage.Walk(x, z);
                DialogueManager.Instance!.DisplayDialogue(new() { Text = "We're down. Board now!" }, skipPrevious: true);
                Seconds(1.2f);
                var box = (UiRect)Assert.Single(Scenes.FindAll<DialogueBox>()).Node;
                Assert.True(hud.Pins.Countdown.Active);
                Assert.False(ScreenPinController.RectOverlaps(box, hud.Pins.Countdown, out var depth, 0, 0), $"From {x}, {z}: {depth}");
                if (Vector3.Distance(view.TimerTextParent.Node.LocalPosition, new(-3.4f, 1.2f, 2.55f)) > .1f) moved++;
            }
        }
        Assert.InRange(moved, 1, 14);

        Stage.Walk(0, 0);
        hud.Map.DisplayTacticalMap(true);
        Seconds(1.2f);
        Assert.False(ScreenPinController.RectOverlaps(hud.Map.Cross, hud.Pins.Countdown, out _, 0, 0));
    }

    /// <summary>The pilot's message has to make room for the countdown at once: the picture moves with the player, and faster than the message would
    /// glide.</summary>
    [Fact]
    public void The_pilots_message_never_covers_the_countdown_while_the_player_runs()
    {
        var view = Zone("extraction");
        Stage.Walk(2, 0);
        Stage.UseExit(view.Entity);
        Frame(2);
        for (var step = 0; step < 120; step++)
        {
            Q.FP.Ref<Transform3D>(Q.Me).Position.Z = (3 * MathF.Sin(step / 20f)).ToFixed();
            Frame();
            var box = (UiRect)Assert.Single(Scenes.FindAll<DialogueBox>()).Node;
            Assert.False(ScreenPinController.RectOverlaps(box, HUDManager.Instance!.Pins.Countdown, out var depth, 0, 0) && depth.Y > .03f, $"Step {step}: {depth}");
        }
    }

    /// <summary>The name of the landing site must not lie under the compass.</summary>
    [Fact]
    public void The_name_over_an_open_zone_stands_below_the_gauge_and_goes_with_the_zone()
    {
        const float gauge = 195f / 1080;
        var text = Zone("extraction").TimerText;
        Stage.Walk(0, -2);
        Seconds(1.5f);
        Assert.Equal((true, true), (text.Enabled, CameraRig.Game.ToViewport(text.Node.Position).Y < 1 - gauge));
        Stage.Walk(0, -7);
        Seconds(1.5f);
        Assert.False(text.Enabled);
    }

    /// <summary>The helicopter stands there for 45 seconds. A player behind it must see himself and his attackers.</summary>
    [Fact]
    public void The_helicopter_lets_through_who_stands_behind_it()
    {
        var view = Zone("extraction");
        Stage.UseExit(view.Entity);
        Seconds(21);
        var hull = view.ExtractionHelicopter!.Node.Get<SeeThroughHull>()!;
        var behind = hull.Node.Position - view.Node.Position + .4f * Vector3.UnitZ;
        var isLetThrough = new List<bool>();
        foreach (var (x, z) in ((float, float)[])[(behind.X, behind.Z), (-3, -3)])
        {
            Stage.Walk(x, z);
            Seconds(.5f);
            isLetThrough.Add(hull.Node.AllInChildren<Renderer>().All(static part => part.SharedMaterials[0].Alpha < .5f));
        }
        Assert.Equal([true, false], isLetThrough);

        var enemy = Put("enemy_zombie", behind.X, behind.Z);
        Seconds(.4f);
        Assert.True(hull.Opacity < .5f);
        Stage.Kill(enemy);
        Seconds(.4f);
        Assert.Equal(1, hull.Opacity);
    }
}
