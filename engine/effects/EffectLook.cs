using System.Numerics;
using Draskel.Engine.Rendering;

namespace Draskel.Engine;

/// <summary>What a particle effect shows.</summary>
public abstract record EffectLook
{
    /// <summary>How many seconds the effect plays. Particles that are born in this time may fly on afterwards.</summary>
    public float Duration { get; init; } = 1;
}

/// <summary>Particles that are born, fly and vanish.</summary>
public sealed record Emitter : EffectLook
{
    /// <summary>How many particles are born at once when it starts.</summary>
    public int Burst { get; init; }
    /// <summary>How many particles are born in each second, besides the burst at the start.</summary>
    public float Rate { get; init; }

    /// <summary>At most how many seconds a particle lives.</summary>
    public float Lifetime { get; init; } = 1;
    /// <summary>How much particles differ: each loses up to this share of its lifetime, size and speed, at random.</summary>
    public float Uneven { get; init; } = .4f;

    /// <summary>Particles are born in a flat disc of this radius around the node.</summary>
    public float Radius { get; init; }
    /// <summary>Particles are born up to this much above the disc.</summary>
    public float Height { get; init; }

    /// <summary>The largest angle, in degrees, between a particle's flight and the node's upward direction. If <c>Ahead</c> is true, it is measured from the
    /// node's forward direction instead.</summary>
    public float Spread { get; init; } = 180;
    public bool Ahead { get; init; }
    public float Speed { get; init; }
    public float Drag { get; init; }

    /// <summary>How much falling speed a particle gains in each second. Below 0: the particle rises.</summary>
    public float Gravity { get; init; }

    public ParticleShape Shape { get; init; }

    /// <summary>A particle's size at its birth. <c>EndSize</c>: at its death.</summary>
    public float Size { get; init; } = .2f;
    public float EndSize { get; init; }
    public int Color { get; init; } = 0xFFFFFF;
    public int EndColor { get; init; } = -1;
    public float Alpha { get; init; } = 1;

    /// <summary>How the particles colour what is behind them. 0: they cover it. 1: they only add their light to it.</summary>
    public float Adds { get; init; }
}

public enum ParticleShape
{
    Glow, Star, Ring,

    /// <summary>A streak in the direction in which the particle flies.</summary>
    Spark,

    /// <summary>A ring or patch on the ground.</summary>
    FlatRing, FlatGlow,

    /// <summary>Solid bodies: a ball and a clod of earth.</summary>
    Ball, Clod,
}

/// <summary>An effect that a method draws from its age alone, so that it looks the same every time.</summary>
public sealed record CustomEffect(DrawStaged Draw) : EffectLook;

public delegate void DrawStaged(in EffectPlacement spot, float age);

/// <summary>Where an effect plays, in the graphics library's axes.</summary>
public readonly record struct EffectPlacement(Stage Stage, Vector3 At, Vector3 Ahead, float Size);
