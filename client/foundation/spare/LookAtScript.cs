namespace Draskel.Client;

public sealed class LookAtScript : Component
{
    public Vector3 _direction { get; init; }

    protected override void OnFrame()
    {
        if (_direction == Vector3.Zero) return;
        var way = Vector3.Normalize(_direction);
        Node.Euler = new(-float.RadiansToDegrees(MathF.Asin(way.Y)), way.ToAngle(), 0);
    }
}
