using static Draskel.Client.CameraManager.CameraType;

namespace Draskel.Client.Tests;

/// <summary>Teams against each other, without loot and without a way out.</summary>
public sealed class MatchTests : SquadTest
{
    private static HUDManager Hud => HUDManager.Instance!;

    public MatchTests() => LandWithSquad("arena");

    [Fact]
    public void Its_hud_says_what_wins_it_and_shows_neither_clock_nor_way_out()
    {
        var goal = Hud.GoalDisplay;
        Assert.Equal(("0 / 15", "15 team kills win"), (goal.GoalProgressAmountText.Value, goal.ExitHint));
        Assert.False(Hud.Node.InChildren<RaidTimer>(inactive: true)!.Node.Active);
        Assert.False(Hud.Node.InChildren<ExitCompass>(inactive: true)!.Compass.Active);
        foreach (var exit in Q.FV.Each<Extraction>()) Assert.Equal(ExtractionState.Hidden, Q.FV.Ref<Extraction>(exit).State);

        Kill(Foe, by: Mate);
        Assert.Equal("1 / 15", goal.GoalProgressAmountText.Value);
    }

    [Fact]
    public void Who_died_in_a_close_up_sees_as_much_as_before_with_his_next_character()
    {
        var old = Q.Me;
        CameraManager.Instance!.SetCameraPriorityTo(Contextual, null, 0);
        Kill(old, by: Foe);
        Until(() => !Q.Me.IsNone && Q.Me != old, "His next character");
        Assert.Equal(Main, Camera);
    }

    [Fact]
    public void Its_end_lists_the_teams_and_nobody_reads_that_he_fell()
    {
        for (var kills = 0; kills < 2; kills++) Kill(Foe, by: Q.Me);
        for (var kills = 0; kills < 15; kills++) Kill(Mate, by: Foe);
        var page = UIManager.Instance!.GetScreen<HUDGameOver>()!;
        Until(() => page.IsOpen, "The end");
        Frame(2);
        var teams = page.Node.InChildren<MatchScoreboard>()!.Teams;
        Assert.Equal((4, 15, false), (teams.Count, teams[0].Score, teams[0].Own));
        Assert.Single(teams, static team => team.Own);
        Assert.Equal(("Match lost", "2", true), (page.Headline, page.KillText.Value, page.KillText.Node.ActiveInTree));
        Assert.NotEqual("00:00", page.DurationText.Value);
    }

    [Fact]
    public void Who_has_won_it_reads_whom_he_has_killed_himself()
    {
        Kill(Foe, by: Mate);
        for (var kills = 1; kills < 15; kills++) Kill(Foe, by: Q.Me);
        var page = UIManager.Instance!.GetScreen<ExploreSuccessPopup>()!;
        Until(() => page.IsOpen, "The end");
        Frame(2);
        Assert.Equal(("Match won", "14"), (page.Headline, page.KillText.Value));
    }

    private void Kill(EntityHandle victim, EntityHandle by)
    {
        Simulation.GameFrame.get_Signals(Q.FP).OnKilled(victim, by);
        Frame(3);
    }
}
