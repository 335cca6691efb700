using System.Numerics;
using Draskel.Engine;
using Draskel.Simulation;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Shows eight kinds of projectiles in slow motion. Each kind flies once as a player's, towards the upper edge of the picture, and once as an enemy's,
/// towards the lower edge. On the left is the arc of a throw.</summary>
internal static class Projectiles
{
    private const float Speed = 5, Seconds = 1.6f;

    private static readonly string[] Prototypes =
        ["bullet", "pellet", "enemy_bullet", "pattern_shot", "launcher_shell", "air_missile", "grenade_shell", "knife_blade"];

    [Scene("look/projectiles")]
    private static Node Build() => new() { new Node("Ground") { new Landscape() }, Town.RaidCamera(default), new Node { new Range() } };

    private sealed class Range : Component
    {
        protected override void OnStarted()
        {
            Invoke(FireAll, 0, every: Seconds);
            var thrower = new Node("Thrower") { new Renderer { Mesh = Mesh.OfCharacter(new()) }, ThrowTrajectoryPreview.Build() };
            thrower.LocalPosition = new(-4.5f, 0, -3.5f);
            Node.Add(thrower);
            var grenade = GameAssets.Find<QuickActionItemConfig>("grenade");
            thrower.InChildren<ThrowTrajectoryPreview>()!.Show(grenade, new(-7, 0, 3), Vector3.UnitY);
        }

        private static void FireAll()
        {
            for (var i = 0; i < Prototypes.Length; i++)
            {
                Fire(Prototypes[i], new(1.4f * i - 3, 1, -6), isAlly: true);
                Fire(Prototypes[i], new(1.4f * i - 2.3f, 1, 7), isAlly: false);
            }
        }

        private static void Fire(string prototype, Vector3 from, bool isAlly)
        {
            var view = Content.New(prototype, position: from, rotation: Angles.Rotation(0, isAlly ? 0 : 180, 0)).Get<ProjectileView>()!;
            view.SetVersion(isAlly);
            view.Node.Move(from + view.Node.Forward * (Speed * Seconds), Seconds).Ease(Ease.Linear)
                .OnComplete(view.OnProjectileDestroyed).OnKill(view.Node.Destroy);
        }
    }
}
