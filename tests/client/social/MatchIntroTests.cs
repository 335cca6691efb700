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
        Assert.Equal(PlayerView.RenderingLayer, twin.SkinnedMeshRenderer.Node.Layer);
        Assert.Same(me.EntityView, GameManager.Instance.LocalView);

        stage.Enabled = false;
        stage.Enabled = true;
        Assert.Empty(stage.Node.AllInChildren<CharacterView>());
    }
}
