namespace Draskel.Client;

/// <summary>Draws the player's attention to its node once a second: the node grows, rocks from side to side and settles.</summary>
public sealed class EffectShake : Component
{
    private const float Every = 1, Growth = 1.1f, Tilt = 5, Short = .1f, Long = .2f;

    private Vector3 _initScale, _initRotation;

    protected override void OnStarted()
    {
        _initScale = Node.LocalScale;
        _initRotation = Node.LocalEuler;
        Invoke(Shake, 0, every: Every);
    }

    private void Shake()
    {
        var (left, right) = (_initRotation + new Vector3(0, 0, Tilt), _initRotation - new Vector3(0, 0, Tilt));
        Tweens.Sequence()
            .Append(Node.Scale(_initScale * Growth, Short)).Join(Node.LocalRotate(left, Short))
            .Append(Node.LocalRotate(right, Long)).Append(Node.LocalRotate(left, Long)).Append(Node.LocalRotate(right, Long))
            .Append(Node.LocalRotate(_initRotation, Short)).Join(Node.Scale(_initScale, Short));
    }
}
