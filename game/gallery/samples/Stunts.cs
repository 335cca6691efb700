/*
 * Plays one looping script of animator changes on six actors that start 1.5 seconds apart, so
 * several stages of it can be seen at once. Build sets out the places, each holding an actor and
 * its caption as siblings. An Actor dresses its node and catches up with the script in OnCreated;
 * OnFrame then advances its clock, runs the steps that came due, and moves it by the speed of the
 * state its animator is in.
 */
using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Figures;
using Draskel.Engine.Themes;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Six characters play the same series of animations, each a little further on: run, aim, reload, throw, be hit, go down, get up, kick.</summary>
internal static class Stunts
{
    private const int Actors = 6;
    /// <summary>
    /// The script's length in seconds. Steps have to start well before it, because the frame that
    /// wraps around runs only steps from the beginning.
    /// </summary>
    private const float Length = 9;

    private static readonly (float At, Action<Animator> Do)[] Story =
    [
        (0, animator => animator.Set("horizontalVelocityMagnitude", 1f)),
        (1.5f, animator => animator.Set("isAiming", true)),
        (3, animator => animator.Trigger("reload")),
        (4.2f, animator => animator.Set("isAiming", false)),
        (4.5f, animator => animator.Trigger("throw")),
        (5.6f, animator => animator.Trigger("hit")),
        (6, animator => animator.Set("isDown", true)),
        (6, animator => animator.Trigger("lastStand")),
        (7.6f, animator => animator.Set("isDown", false)),
        (8.3f, animator => animator.Trigger("kick")),
    ];

    [Scene("look/stunts")]
    private static Node Build()
    {
        var root = new Node
        {
            new Node("Camera") { LocalPosition = new(0, 9.4f, -5.6f), LocalEuler = new(60, 0, 0), Components = { new Camera() } },
            new Node { new Landscape() },
        };
        // Three columns at x -3.6, 0 and 3.6 in two rows: actor 4 gets 4 % 3 - 1 = 0 and the row
        // nearer the camera, at z -1.7.
        for (var i = 0; i < Actors; i++)
            root.Add(new Node("Place")
            {
                LocalPosition = new((i % 3 - 1) * 3.6f, 0, i < 3 ? 1.5f : -1.7f),
                Children =
                {
                    new Node("Actor") { new Animator { Controller = MotionController.Of("characterMotion") }, new Actor(i) }, Caption(),
                },
            });
        return root;
    }

    private static Node Caption() => new UiRect("Caption", At.Size(160, 32))
    {
        LocalPosition = new(0, 0, -1.25f), Components = { new Canvas { World = true, Upright = true }, new Text { Style = Theme.Caption } },
    };

    /// <summary>Walks in a circle, looks at the middle of the stage while it aims, and shows what it does in its caption.</summary>
    private sealed class Actor(int number) : IKPass
    {
        private const float Radius = .75f;

        private float _time = number * Length / Actors, _way = number;

        private Animator Animator => Node.Get<Animator>()!;

        protected override void OnCreated()
        {
            Mesh body = Mesh.OfCharacter(new() { Gender = (Gender)(number % 2), Outfit = number % 2 == 0 ? "scout" : "ranger" }),
                rifle = Mesh.Of("rifle");
            var skeleton = new Skeleton(Node, body) { Held = rifle };
            Node.Add(new Renderer { Mesh = body, Bones = skeleton.Bones });
            skeleton[Part.Weapon].Add(new Node("Weapon") { new Renderer { Mesh = rifle } });
            Animator.Skeleton = skeleton;
            // An actor that starts midway needs what earlier steps left behind: number 2 begins at
            // 3 seconds, so it gets its speed, aims and reloads.
            foreach (var step in Story)
                if (step.At <= _time) step.Do(Animator);
        }

        protected override void OnFrame()
        {
            var before = _time;
            _time = (_time + Clock.Delta) % Length;
            // Runs the steps from before up to _time. After a wrap, say from 8.99 to .01, the
            // second half picks the step at 0.
            foreach (var (at, act) in Story)
                if (at >= before && at < _time || _time < before && at < _time) act(Animator);

            // Distance over radius gives the angle in radians: at speed 3 it grows by 4 per
            // second.
            _way += Speed * Clock.Delta / Radius;
            var (sin, cos) = MathF.SinCos(_way);
            Node.LocalPosition = new Vector3(sin, 0, cos) * Radius;
            Node.LocalEuler = new(0, float.RadiansToDegrees(_way) + 90, 0);
            // Searches from the parent, since the caption is a sibling that doesn't turn with the
            // actor.
            Node.Parent!.InChildren<Text>()!.Value = Animator.StateOf(1) is "Reload" or "Throw" ? Animator.StateOf(1) : Animator.StateOf();
        }

        /// <summary>
        /// A state without a speed yields 0, so the actor stays where it is on its circle until the
        /// state ends.
        /// </summary>
        private float Speed => Animator.StateOf() switch { "Locomotion" => 3, "Aim" => 1.3f, "Crawl" => .5f, _ => 0 };

        public override void OnPose(LimbGoals goals)
        {
            if (Animator.GetBool("isAiming")) goals.LookAt(new(0, 1.3f, 0), .8f, 0);
        }
    }
}
