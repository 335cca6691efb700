using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Shapes;

namespace Draskel.Client.Gallery.Samples;

/// <summary>More than any raid shows at once: 150 characters on the run among 400 props.</summary>
static class Crowd
{
    const int Characters = 150, Props = 400, Columns = 15;

    static readonly string[] kinds = ["gunner", "runner", "sniper", "grenadier", "bot", "dog", "juggernaut"];
    static readonly string[] things = ["wooden_crate", "barrel", "pot", "cone", "rock", "sandbags", "box_small", "bush"];

    [Scene("look/crowd")]
    static Node Build()
    {
        var root = new Node { Town.RaidCamera(default), new Node { new Landscape() } };
        for (var i = 0; i < Props; i++)
            root.Add(new Node
            {
                LocalPosition = new((i % 25 - 12) * .95f + .4f * Chance.At(i, 1), 0, (9 - i / 25) * .95f), LocalEuler = new(0, i * 50, 0),
                LocalScale = new(.45f), Components = { new Renderer { Mesh = Mesh.Of(things[i % things.Length]) } },
            });
        for (var i = 0; i < Characters; i++)
            root.Add(new Node
            {
                LocalPosition = new((i % Columns - Columns / 2) * 1.5f, 0, (6 - i / Columns) * 1.5f),
                Components = { new Runner(kinds[i % kinds.Length], i) },
            });
        return root;
    }

    /// <summary>Runs in a small circle.</summary>
    sealed class Runner(string kind, int number) : Component
    {
        const float Radius = .4f;

        readonly Animator animator = new()
        {
            Controller = MotionController.Of(kind switch
            {
                "dog" => "dogMotion", "juggernaut" => "juggernautMotion", "runner" => "runnerMotion", _ => "enemyMotion",
            }),
        };

        Vector3 middle;

        protected override void OnCreated()
        {
            var mesh = Mesh.OfFigure(kind);
            animator.Skeleton = new(Node, mesh) { Held = mesh };
            animator.Set(kind == "dog" ? "Movement_f" : "speed", 1f);
            Node.Add(new Renderer { Mesh = mesh, Bones = animator.Skeleton.Bones });
            Node.Add(animator);
            middle = Node.LocalPosition;
        }

        protected override void OnFrame()
        {
            var way = Clock.Time * 5 + number;
            var (sin, cos) = MathF.SinCos(way);
            Node.LocalPosition = middle + new Vector3(sin, 0, cos) * Radius;
            Node.LocalEuler = new(0, float.RadiansToDegrees(way) + 90, 0);
        }
    }
}
