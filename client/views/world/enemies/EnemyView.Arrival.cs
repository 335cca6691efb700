using Draskel.Engine.Drawing;

namespace Draskel.Client;

// How an enemy arrives while a raid goes on: it drops out of the sky.
public partial class EnemyView
{
    private const float FallsFrom = 15, FallSeconds = .9f;

    private static readonly Color Shade = new(60, 14, 24, 120);

    /// <summary>Lets the enemy fall from the sky. A shadow grows where it will land, long before the enemy itself is in the picture.</summary>
    private void OnPatternSpawned()
    {
        var shadow = Node.Hang(new GroundMark { Color = Color.Blank }, size: .1f);
        ShowStanding(false);
        Tweens.Sequence()
            .Insert(0, Animator.Node.LocalMove(Vector3.Zero, FallSeconds).From(new Vector3(0, FallsFrom, 0)).Ease(Ease.InExpo)
                .OnComplete(Puff))
            .Insert(0, shadow.Node.Scale(.75f, FallSeconds))
            .Insert(0, Darken(0, 1, .7f))
            .Insert(FallSeconds, Darken(1, 0, .2f))
            .Callback(.3f, () => { if (this.Alive() && !IsDead) Animator.Play("Land"); })
            .OnKill(() =>
            {
                shadow.Node.Destroy();
                ShowStanding(true);
            });

        Tween Darken(float from, float to, float seconds) =>
            Tweens.To(shadow, () => from, alpha => shadow.Color = Shade.Fade(alpha), to, seconds);
    }

    /// <summary>Shows or hides health bar and shadow. The bar of a dead enemy hides by itself.</summary>
    private void ShowStanding(bool stands)
    {
        body.HealthDisplayer.Node.Active = stands;
        foreach (var renderer in MaterialController.GetRenderers()) renderer.CastShadows = stands;
    }
}
