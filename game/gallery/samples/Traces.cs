/*
 * Sets lines, circling trails, a lightning cone and ground marks in one landscape and looks at
 * them from two sides. Build lays out the whole tree; Mark and Flying make the repeated kinds of
 * node. Circling places its node anew from the clock on each frame, while Director works on
 * timers: it swaps the priorities of the virtual cameras and sets off the shake in the seconds
 * between.
 */
using System.Numerics;
using Draskel.Engine;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Lines, trails, lightning and marks on the ground, while two cameras take turns and the picture shakes.</summary>
internal static class Traces
{
    [Scene("look/traces")]
    private static Node Build() => new()
    {
        new Node { new Camera(), new Director() },
        new Node("High")
        {
            LocalPosition = new(0, 14.1f, -7.5f), LocalEuler = new(62, 0, 0), Components = { new VirtualCamera { Priority = 10 } },
        },
        new Node("Low") { LocalPosition = new(4, 6, -8), LocalEuler = new(34, -20, 0), Components = { new VirtualCamera() } },
        new Node { new Landscape() },

        new Node("Line")
        {
            new Line
            {
                Points = { new(-9, 1, 4), new(-5, 1, 2), new(-7, 1, 0), new(-3, 1, -1) }, Width = .12f,
                Start = new(255, 46, 46), End = new(255, 197, 61, 60),
            },
        },
        new Node("Shot")
        {
            new Line { Style = LineStyle.Shot, Points = { new(-9, 1, -3), new(-6.5f, 1, -3.4f) }, End = new(240, 50, 28), Width = .34f },
        },
        new Node("Cone") { LocalPosition = new(0, 1, 1), LocalEuler = new(0, 60, 0), Components = { new LightningCone() } },
        Flying(new(6, 1, -2), new(47, 214, 184), 0),
        Flying(new(6, 1, -2), new(255, 90, 82), MathF.PI),

        Mark(new(-3, 0, 4), 1.1f, MarkShape.Ring, new(47, 214, 184)),
        Mark(new(0, 0, 4), 1.1f, MarkShape.DashedRing, new(255, 75, 58)),
        Mark(new(0, 0, 4), .8f, MarkShape.Disc, new(255, 58, 46, 70)),
        Mark(new(3, 0, 4), 1.6f, MarkShape.Glow, new(26, 10, 26, 180)),
        Mark(new(6, 0, 4), .8f, MarkShape.Square, new(255, 197, 61, 160)),
    };

    private static Node Mark(Vector3 at, float size, MarkShape shape, Color color) =>
        new("Mark") { LocalPosition = at, LocalScale = new(size), Components = { new GroundMark { Shape = shape, Color = color } } };

    /// <summary>
    /// The two calls share a centre and differ by a phase of pi, so the trails stay on opposite
    /// sides of the circle.
    /// </summary>
    private static Node Flying(Vector3 around, Color color, float phase)
    {
        var trail = new Trail { Width = .3f, Seconds = .5f };
        trail.Material["_BaseColor"] = color;
        return new("Flying")
        {
            LocalPosition = around, LocalScale = new(.5f), Components =
            {
                new Renderer { Mesh = Mesh.Of("grenade") }, trail, new Circling(around, phase),
            },
        };
    }

    private sealed class Circling(Vector3 around, float phase) : Component
    {
        protected override void OnFrame()
        {
            // Four radians per second make a full turn in about 1.57 seconds. The angle comes from
            // the clock, not from added steps, so the two can't drift apart.
            var (sin, cos) = MathF.SinCos(Clock.Time * 4 + phase);
            Node.Position = around + new Vector3(sin, 0, cos) * 2;
        }
    }

    /// <summary>Changes to the other camera every two seconds. In between, it shakes the picture as if something heavy fell.</summary>
    private sealed class Director : Component
    {
        protected override void OnStarted()
        {
            var shake = Node.Add<CameraShake>();
            // Switches fall at 2, 4 and 6 seconds, shakes at 1, 3 and 5. A blend that starts at 2
            // is over at 2.8, before the next shake.
            Invoke(Switch, 2, every: 2);
            Invoke(() => shake.Generate(), 1, every: 2);
        }

        private static void Switch()
        {
            CameraRig.BlendSeconds = .8f;
            // Turns 10 into 0 and 0 into 10, so no record of the current camera is needed. A third
            // virtual camera in the scene would be flipped as well.
            foreach (var camera in Scenes.FindAll<VirtualCamera>()) camera.Priority = 10 - camera.Priority;
        }
    }
}
