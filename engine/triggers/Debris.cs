using System.Numerics;

namespace Draskel.Engine;

/// <summary>Stands still until it explodes; then it flies, bounces once on the ground and comes to rest. It touches nothing else.</summary>
public class Debris : Component
{
    private enum DebrisPhase { Still, Flying, Bounced, Settling }

    private const float Gravity = 14, Bounce = .35f, SettleSpeed = 12, StepSeconds = 1f / 60;
    private const int MostSteps = 600;

    private DebrisPhase _way;
    private Vector3 _velocity, _spin;
    private Quaternion _flat;

    /// <summary><c>force</c>: the speed that debris gets in the middle of the explosion. <c>upward</c>: how far below its real place the explosion seems to be,
    /// which throws debris up.</summary>
    public void Explode(float force, Vector3 from, float radius, float upward)
    {
        var away = Node.Position - from;
        var share = 1 - away.Length() / radius;
        if (share <= 0) return;

        away += Vector3.UnitY * upward;
        _velocity = (away == default ? Vector3.UnitY : Vector3.Normalize(away)) * (force * share);
        _spin = Vector3.Cross(Vector3.UnitY, _velocity) * 1.5f + new Vector3(0, ClientRandom.Next(-2f, 2f), 0);
        _way = DebrisPhase.Flying;
    }

    /// <summary>Flies and lands at once, for players who come when it lies there already.</summary>
    public void Land()
    {
        for (var step = 0; _way != DebrisPhase.Still && step < MostSteps; step++) Move(StepSeconds);
    }

    protected internal override void OnFrame() => Move(RaidPause.Delta);

    private void Move(float seconds)
    {
        if (_way == DebrisPhase.Still) return;
        if (_way == DebrisPhase.Settling) Settle(seconds);
        else Fly(seconds);
    }

    private void Fly(float seconds)
    {
        _velocity.Y -= Gravity * seconds;
        Node.Position += _velocity * seconds;
        var turn = _spin.Length() * seconds;
        if (turn > 0) Node.Rotation = Quaternion.CreateFromAxisAngle(Vector3.Normalize(_spin), turn) * Node.Rotation;
        if (_velocity.Y >= 0 || Lowest > 0) return;

        LieOnGround();
        if (_way == DebrisPhase.Bounced)
        {
            _way = DebrisPhase.Settling;
            _flat = Flat(Node.Rotation);
            return;
        }
        _way = DebrisPhase.Bounced;
        _velocity = new(_velocity.X / 2, -_velocity.Y * Bounce, _velocity.Z / 2);
        _spin /= 2;
    }

    /// <summary>Tips over until it lies flat: nothing stays on its edge.</summary>
    private void Settle(float seconds)
    {
        Node.Rotation = Quaternion.Slerp(Node.Rotation, _flat, 1 - MathF.Exp(-SettleSpeed * seconds));
        if (MathF.Abs(Quaternion.Dot(Node.Rotation, _flat)) > .99999f)
        {
            Node.Rotation = _flat;
            _way = DebrisPhase.Still;
        }
        LieOnGround();
    }

    private float Lowest => Node.Get<Renderer>() is { Mesh: not null } drawn ? drawn.Bounds.Min.Y : Node.Position.Y;

    private void LieOnGround() => Node.Position -= Vector3.UnitY * Lowest;

    /// <summary>The rotation nearest to this one in which it lies flat on a side.</summary>
    private static Quaternion Flat(Quaternion rotation)
    {
        var best = Vector3.Zero;
        foreach (var axis in (ReadOnlySpan<Vector3>)[Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ])
        {
            var turned = Vector3.Transform(axis, rotation);
            if (MathF.Abs(turned.Y) > MathF.Abs(best.Y)) best = turned;
        }
        var up = new Vector3(0, MathF.Sign(best.Y), 0);
        var across = Vector3.Cross(best, up);
        if (across.LengthSquared() < 1e-8f) return rotation;
        var angle = MathF.Atan2(across.Length(), Vector3.Dot(best, up));
        return Quaternion.Normalize(Quaternion.CreateFromAxisAngle(Vector3.Normalize(across), angle) * rotation);
    }
}
