/*
 * Swings its node without end between its local angles at the start and those angles plus Rotate,
 * if Local is set.
 */
namespace Draskel.Client;

public sealed class AutoTweenRotate : Component
{
    public bool Local { get; init; }
    public Vector3 Rotate { get; init; }
    public float TimeRotate { get; init; }

    protected override void OnStarted()
    {
        if (Local) Node.LocalRotate(Node.LocalEuler + Rotate, TimeRotate).Loops(-1, LoopKind.BackAndForth).Ease(Ease.InOutQuad);
    }
}
