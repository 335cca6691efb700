using System.Numerics;
using Draskel.Engine.Figures;

namespace Draskel.Engine.Tests.Motion;

/// <summary>Frames with an actor that moves as the game's characters do, in front of a camera.</summary>
public abstract class MotionTest : FrameTest
{
    protected const float Tick = 1f / 64;

    private protected Stuntman Actor { get; } = new();

    protected MotionTest()
    {
        InScene(new Node("Camera") { LocalPosition = new(0, 14.1f, -7.5f), LocalEuler = new(62, 0, 0), Components = { new Camera() } });
        InScene(Actor.Node = Stuntman.Dressed(Actor));
    }

    protected void Wait(float seconds) => Frame((int)MathF.Ceiling(seconds / Tick));
}

/// <summary>Walks steadily, and counts what the clips call.</summary>
internal sealed class Stuntman : Component
{
    public Vector3 Velocity;
    public int Steps, Kicks;

    public new Node Node { get; set; } = null!;
    public Animator Animator => Node.Get<Animator>()!;
    public Skeleton Bones => Animator.Skeleton!;

    public static Node Dressed(Stuntman actor, params Component[] others)
    {
        var node = new Node("Stuntman");
        node.Add(new Animator { Controller = MotionController.Of("characterMotion"), Skeleton = new(node, Dummy.Body()) { Held = Dummy.Gun } });
        node.Add(actor);
        foreach (var other in others) node.Add(other);
        return node;
    }

    public void OnFootStep() => Steps++;
    public void OnKick() => Kicks++;

    protected override void OnFrame() => Node.Position += Velocity * Clock.Delta;
}
