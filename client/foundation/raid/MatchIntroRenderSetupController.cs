using Draskel.Engine.Figures;

namespace Draskel.Client;

/// The stage on which the squad poses before a raid.
public sealed class MatchIntroRenderSetupController : Component
{
    /// Seen by the stage's own camera only.
    const int RenderingLayer = 6;

    public required Node PlayerOnePivot { get; init; }
    public required Node PlayerTwoPivot { get; init; }

    public void CleanHelico()
    {
        PlayerOnePivot.DestroyChildren();
        PlayerTwoPivot.DestroyChildren();
    }

    /// 1 is the first place. Without looks a stranger stands there.
    public void SetPlayer(int index, Look? look)
    {
        var figure = new Figure();
        figure.Animator.Set("isAiming", index == 1);
        var player = new Node($"Player {index}") { figure };
        (index == 1 ? PlayerOnePivot : PlayerTwoPivot).Add(player);
        figure.Wear(Mesh.OfCharacter(look ?? new()));
        player.SetLayer(RenderingLayer, withChildren: true);
    }

    protected override void OnEnabled() => CleanHelico();
}
