namespace Draskel.Client;

public sealed class AutoTweenRotate : Component
{
    public bool local { get; init; }
    public Vector3 rotate { get; init; }
    public float timeRotate { get; init; }

    protected override void OnStarted()
    {
        if (local) Node.LocalRotate(Node.LocalEuler + rotate, timeRotate).Loops(-1, LoopKind.BackAndForth).Ease(Ease.InOutQuad);
    }
}
