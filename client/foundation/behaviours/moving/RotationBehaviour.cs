namespace Draskel.Client;

/// <summary>Turns its node without end, or there and back.</summary>
public sealed class RotationBehaviour : Component
{
    /// <summary>Degrees a second, about its own axes.</summary>
    public Vector3 RotationSpeed { get; set; }
    public bool PingPong { get; init; }
    public Vector3 PingPongRotation { get; init; }
    public float PingPongTime { get; init; }
    public Ease PingPongEase { get; init; }

    protected override void OnStarted()
    {
        if (!PingPong) return;

        // Moves the angles, not the rotation: a tween of the rotation would take the shortest way, and wouldn't move at all for a full turn.
        var start = Node.LocalEuler;
        Tweens.To(Node, () => start, angles => Node.LocalEuler = angles, start + PingPongRotation, PingPongTime)
            .Ease(PingPongEase).Loops(-1, LoopKind.BackAndForth);
    }

    protected override void OnFrame()
    {
        if (!PingPong) Node.LocalRotation *= Angles.Rotation(RotationSpeed * Clock.Delta);
    }
}
