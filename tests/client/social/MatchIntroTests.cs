namespace Draskel.Client.Tests;

public sealed class MatchIntroTests : PlayedTest
{
    [Fact]
    public void The_stage_poses_a_double_and_a_stranger_and_is_empty_when_it_opens_again()
    {
        StartAtHome();
        var me = GameManager.Instance!.GetPlayerView(Q.Me)!;
        me.CharacterView.SkinToneIndex = 3;
        Node first = new(), second = new();
        var stage = InScene(new MatchIntroRenderSetupController { PlayerOnePivot = first, PlayerTwoPivot = second }, first, second);
        stage.SetPlayer(1, me);
        stage.SetPlayer(2, null);
        Frame(10);

        var (twin, stranger) = (first.InChildren<CharacterView>()!, second.InChildren<CharacterView>()!);
        Assert.Equal((3, me.CharacterView.OutfitView!.Outfit), (twin.SkinToneIndex, twin.OutfitView!.Outfit));
        Assert.Null(stranger.OutfitView);
        Assert.NotEqual(twin.SkinnedMeshRenderer.SharedMaterials[0]["_BaseColor"], stranger.SkinnedMeshRenderer.SharedMaterials[0]["_BaseColor"]);
        Assert.Equal(PlayerView.RenderingLayer, twin.SkinnedMeshRenderer.Node.Layer);
        Assert.Same(me.EntityView, GameManager.Instance.LocalView);

        stage.Enabled = false;
        stage.Enabled = true;
        Assert.Empty(stage.Node.AllInChildren<CharacterView>());
    }

    /// <summary>The page before a raid shows the squad's figures. They must not vanish as soon as the match is found.</summary>
    [Theory]
    [InlineData(false, 2, "8 players · 10:00")]
    [InlineData(true, 1, "1 player · 10:00")]
    public void The_squad_poses_until_the_raid_begins(bool alone, int figures, string players)
    {
        StartAtHome();
        GameManager.Instance!.PlayDataInfo.SoloPlay = alone;
        SocialManager.Instance!.Choice.SelectRaid("desert");
        SocialManager.Instance.Matchmaking.SetReadyStatus(true);
        List<int> seen = [];
        var isTimed = false;
        Until(() =>
        {
            isTimed |= Words().Any(static words => words.StartsWith("Estimated Time", StringComparison.Ordinal));
            if (GameManager.IsInRaid && UIManager.Instance!.GetVisibleScreen() is MatchIntroScreen) seen.Add(Figures());
            return Q.IsPlaying && Q.FP.Exists(Q.Me);
        }, "The raid");
        Assert.Equal([figures], seen.Distinct());

        // A squad without opponents doesn't search.
        Assert.Equal(!alone, isTimed);
        Assert.Contains(UIManager.Instance!.GetScreen<MatchIntroScreen>()!.Node.AllInChildren<Engine.Text>(inactive: true), text => text.Value == players);
        Frame(60);
        Assert.Equal(0, Figures());

        static int Figures() => Scenes.Find<MatchIntroRenderSetupController>()?.Node.AllInChildren<CharacterView>().Count() ?? 0;
    }

    /// <summary>A new player's first raid begins without a search. The page before it must still open at home, since it shows the yard behind its
    /// text.</summary>
    [Fact]
    public void Behind_the_page_lies_the_yard_even_if_the_raid_begins_at_once()
    {
        StartAtHome();
        SocialManager.Instance!.Choice.SelectRaid("desert_FTUE");
        SocialManager.Instance.Matchmaking.SetReadyStatus(true);
        var framesInTheYard = 0;
        Until(() =>
        {
            if (GameManager.IsAtHome && UIManager.Instance!.GetVisibleScreen() is MatchIntroScreen) framesInTheYard++;
            return Q.IsPlaying && Q.FP.Exists(Q.Me);
        }, "The raid");
        Assert.NotEqual(0, framesInTheYard);
        Assert.Contains(UIManager.Instance!.GetScreen<MatchIntroScreen>()!.Node.AllInChildren<Engine.Text>(inactive: true), static text => text.Value == "Setting out…");
    }

    [Fact]
    public void The_squad_moves_together_in_a_narrower_window()
    {
        StartAtHome();
        Input.Window = new(2560, 1080);
        Frame();
        UIManager.Instance!.GetScreen<MatchIntroScreen>()!.Show();
        Frame(4);
        var apart = Apart();
        Input.Window = new(1280, 1024);
        Frame(4);
        Assert.InRange(Apart(), 1.2f, apart - .5f);

        static float Apart()
        {
            var setup = Scenes.Find<MatchIntroRenderSetupController>()!;
            return setup.PlayerTwoPivot.LocalPosition.X - setup.PlayerOnePivot.LocalPosition.X;
        }
    }

    /// <summary>A member leaves the squad before the raid begins. The page must not show him any more: otherwise, the player would read "2 players" and find
    /// himself alone.</summary>
    [Fact]
    public void Whoever_leaves_before_the_raid_isnt_shown_as_one_who_comes_along()
    {
        StartAtHome();
        var (me, lin) = (SocialManager.Instance!, Backend.Enter("Lin"));
        lin.JoinParty(me.Squad.Current!.Id);
        Until(() => me.Squad.Members.Count > 1, "The squad");
        GameManager.Instance!.PlayDataInfo.SoloPlay = true;
        var intro = UIManager.Instance!.GetScreen<MatchIntroScreen>()!;
        intro.Show();
        Frame(8);
        Assert.Equal((2, true), Shown("2 players · 10:00"));

        lin.LeaveParty(me.Squad.Current.Id);
        Frame(8);
        Assert.Equal((1, true), Shown("1 player · 10:00"));

        (int Figures, bool IsSaid) Shown(string players) => (Scenes.Find<MatchIntroRenderSetupController>()!.Node.AllInChildren<CharacterView>().Count(),
            intro.Node.AllInChildren<Engine.Text>().Any(text => text.Value == players));
    }

    /// <summary>The page opens for a new search. It must not show "Match Found!" from the last one.</summary>
    [Fact]
    public void Whoever_sets_out_again_isnt_told_that_a_match_is_found_before_there_is_one()
    {
        StartAtHome();
        var intro = UIManager.Instance!.GetScreen<MatchIntroScreen>()!;
        intro.Show();
        Frame();
        SocialManager.Notices.OnMatchmakerFound.Raise(null);
        Assert.Contains("Match Found!", Words());
        intro.Hide();
        Frame(20);
        intro.Show();
        Frame();
        Assert.DoesNotContain("Match Found!", Words());

        IEnumerable<string> Words() => intro.Node.AllInChildren<Engine.Text>().Select(static text => text.Value);
    }
}
