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
    /// Born at once when it starts, and in each second after that.
    public int Burst { get; init; }
    public float Rate { get; init; }

    /// Seconds that a particle lives; up to this part of it less.
    public float Lifetime { get; init; } = 1;
    public float Uneven { get; init; } = .4f;

    /// Where particles are born: in a flat disc around the node, and up to this much higher.
    public float Radius { get; init; }
    public float Height { get; init; }

    /// They fly off within this many degrees of the node's up, or ahead.
    public float Spread { get; init; } = 180;
    public bool Ahead { get; init; }
    public float Speed { get; init; }
    public float Drag { get; init; }

    /// Falling speed gained in each second; below 0 they rise.
    public float Gravity { get; init; }

    public ParticleShape Shape { get; init; }

    /// At birth and at death.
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

    /// Along its flight.
    Spark,

    /// A ring or patch on the ground.
    FlatRing, FlatGlow,

    /// Solid ones.
    Ball, Clod,
}

/// A picture for each moment, for what must look the same every time.
public sealed record Staged(DrawStaged Draw) : EffectLook;

public delegate void DrawStaged(in Spot spot, float age);

/// Where an effect plays, in the axes of the drawing.
public readonly record struct Spot(Stage Stage, Vector3 At, Vector3 Ahead, float Size);
