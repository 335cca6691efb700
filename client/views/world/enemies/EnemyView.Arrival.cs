using Draskel.Engine.Drawing;

namespace Draskel.Client;

// How an enemy arrives while a raid goes on: it drops out of the sky.
public partial class EnemyView
{
    const float FallsFrom = 15, FallSeconds = .9f;

    static readonly Color shade = new(60, 14, 24, 120);

    /// <summary>Lets the enemy fall from the sky. A shadow grows where it will land, long before the enemy itself is in the picture.</summary>
    void OnPatternSpawned()
    {
        var shadow = Node.Hang(new GroundMark { Color = Color.Blank }, size: .1f);
        ShowStanding(false);
        Tweens.Sequence()
            .Insert(0, _animator.Node.LocalMove(Vector3.Zero, FallSeconds).From(new Vector3(0, FallsFrom, 0)).Ease(Ease.InExpo)
                .OnComplete(Puff))
            .Insert(0, shadow.Node.Scale(.75f, FallSeconds))
            .Insert(0, Darken(0, 1, .7f))
            .Insert(FallSeconds, Darken(1, 0, .2f))
            .Callback(.3f, () => { if (this.Alive() && !IsDead) _animator.Play("Land"); })
            .OnKill(() =>
            {
                shadow.Node.Destroy();
                ShowStanding(true);
            });

        Tween Darken(float from, float to, float seconds) =>
            Tweens.To(shadow, () => from, alpha => shadow.Color = shade.Fade(alpha), to, seconds);
    }

    /// <summary>Shows or hides health bar and shadow. The bar of a dead enemy hides by itself.</summary>
    void ShowStanding(bool stands)
    {
        body.HealthDisplayer.Node.Active = stands;
        foreach (var renderer in _materialController.GetRenderers()) renderer.CastShadows = stands;
    }
}
