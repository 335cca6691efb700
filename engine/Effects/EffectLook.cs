using System.Numerics;
using Draskel.Engine.Rendering;

namespace Draskel.Engine;

/// What a particle effect shows.
public abstract record EffectLook
{
    /// Seconds during which something new appears.
    public float Duration { get; init; } = 1;
}

/// Particles that are born, fly and vanish.
public sealed record Emitter : EffectLook
{
    /// How many particles are born at once when it starts.
    public int Burst { get; init; }
    /// How many particles are born in each second after that.
    public float Rate { get; init; }

    /// At most how many seconds a particle lives.
    public float Lifetime { get; init; } = 1;
    /// Up to this part is taken from each particle's lifetime, size and speed, at random.
    public float Uneven { get; init; } = .4f;

    /// Particles are born in a flat disc of this radius around the node.
    public float Radius { get; init; }
    /// Particles are born up to this much above the disc.
    public float Height { get; init; }

    /// Particles fly off within this many degrees of the node's up, or of its forward if they fly `Ahead`.
    public float Spread { get; init; } = 180;
    public bool Ahead { get; init; }
    public float Speed { get; init; }
    public float Drag { get; init; }

    /// Falling speed gained in each second; below 0 they rise.
    public float Gravity { get; init; }

    public ParticleShape Shape { get; init; }

    /// A particle's size at its birth. `EndSize`: at its death.
    public float Size { get; init; } = .2f;
    public float EndSize { get; init; }
    public int Color { get; init; } = 0xFFFFFF;
    public int EndColor { get; init; } = -1;
    public float Alpha { get; init; } = 1;

    /// 0 covers what is behind, 1 only adds light.
    public float Adds { get; init; }
}

public enum ParticleShape
{
    Glow, Star, Ring,

    /// A streak along its flight.
    Spark,

    /// A ring or patch on the ground.
    FlatRing, FlatGlow,

    /// Solid ones.
    Ball, Clod,
}

/// Draws each moment by itself, for what must look the same every time.
public sealed record Staged(DrawStaged Draw) : EffectLook;

public delegate void DrawStaged(in Spot spot, float age);

/// Where an effect plays, in the axes of the drawing.
public readonly record struct Spot(Stage Stage, Vector3 At, Vector3 Ahead, float Size);
