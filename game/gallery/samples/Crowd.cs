/*
 * Fills a landscape with props and running characters as a load test for drawing and animation.
 * Build lays out two grids that share the same ground, and gives each character a Runner. The
 * Runner builds its own mesh, skeleton and animator when created, then moves its node along a
 * circle every frame.
 */
using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Shapes;

namespace Draskel.Client.Gallery.Samples;

/// <summary>More than any raid shows at once: 150 characters on the run among 400 props.</summary>
internal static class Crowd
{
    private const int Characters = 150, Props = 400, Columns = 15;

    private static readonly string[] Kinds = ["gunner", "runner", "sniper", "grenadier", "bot", "dog", "juggernaut"];
    private static readonly string[] Things = ["wooden_crate", "barrel", "pot", "cone", "rock", "sandbags", "box_small", "bush"];

    [Scene("look/crowd")]
    private static Node Build()
    {
        var root = new Node { Town.RaidCamera(default), new Node { new Landscape() } };
        // Rows of 25 run from x = -11.4 to 11.4 before the noise shifts them, and 16 rows run from
        // z = 8.55 down to -5.7. As 25 % 8 is 1, each row starts one prop further, so columns
        // don't repeat a single prop.
        for (var i = 0; i < Props; i++)
            root.Add(new Node
            {
                LocalPosition = new((i % 25 - 12) * .95f + .4f * ValueNoise.At(i, 1), 0, (9 - i / 25) * .95f), LocalEuler = new(0, i * 50, 0),
                LocalScale = new(.45f), Components = { new Renderer { Mesh = Mesh.Of(Things[i % Things.Length]) } },
            });
        // Fifteen columns span x = -10.5 to 10.5. Columns / 2 is a whole-number division giving 7,
        // which centres the grid only for an odd count. Position is assigned before Components
        // because Runner reads it in OnCreated.
        for (var i = 0; i < Characters; i++)
            root.Add(new Node
            {
                LocalPosition = new((i % Columns - Columns / 2) * 1.5f, 0, (6 - i / Columns) * 1.5f),
                Components = { new Runner(Kinds[i % Kinds.Length], i) },
            });
        return root;
    }

    /// <summary>Runs in a small circle.</summary>
    private sealed class Runner(string kind, int number) : Component
    {
        /// <summary>
        /// Neighbours stand 1.5 apart and each circle is .8 wide, so their paths stay .7 clear of
        /// each other.
        /// </summary>
        private const float Radius = .4f;

        private readonly Animator _animator = new()
        {
            Controller = MotionController.Of(kind switch
            {
                "dog" => "dogMotion", "juggernaut" => "juggernautMotion", "runner" => "runnerMotion", _ => "enemyMotion",
            }),
        };

        /// <summary>
        /// OnFrame sets the position from this fixed point instead of adding to the last one, so
        /// the circle can't drift.
        /// </summary>
        private Vector3 _middle;

        protected override void OnCreated()
        {
            var mesh = Mesh.OfFigure(kind);
            _animator.Skeleton = new(Node, mesh) { Held = mesh };
            // The dog's controller takes its pace under another parameter name than the rest.
            _animator.Set(kind == "dog" ? "Movement_f" : "speed", 1f);
            Node.Add(new Renderer { Mesh = mesh, Bones = _animator.Skeleton.Bones });
            Node.Add(_animator);
            _middle = Node.LocalPosition;
        }

        protected override void OnFrame()
        {
            // The angle is in radians: a lap takes 2π / 5, about 1.26 seconds, and number puts
            // neighbours one radian apart, out of step. At angle 0 the runner is at z + .4 and
            // heading towards +x, hence the extra 90 degrees of yaw.
            var way = Clock.Time * 5 + number;
            var (sin, cos) = MathF.SinCos(way);
            Node.LocalPosition = _middle + new Vector3(sin, 0, cos) * Radius;
            Node.LocalEuler = new(0, float.RadiansToDegrees(way) + 90, 0);
        }
    }
}
