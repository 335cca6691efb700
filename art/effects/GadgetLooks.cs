using System.Numerics;
using Draskel.Engine.Themes;

namespace Draskel.Art;

/// <summary>Effects on a character that uses a quick-action item. The effect's node is at the character's feet, unless a comment says otherwise.</summary>
public static class GadgetLooks
{
    private const int Violet = 0x9A7CFF;

    public static readonly EffectLook Vanishing = new Emitter
    {
        Duration = .1f, Burst = 18, Lifetime = .55f, Radius = .4f, Height = 1.5f, Spread = 90, Speed = 1.6f, Drag = 3,
        Shape = ParticleShape.Ball, Size = .3f, EndSize = .03f, Color = Violet, EndColor = 0x3A2A80,
    };

    /// <summary>Stars around a player who is invisible to his enemies, so that his own team sees where he is.</summary>
    public static readonly EffectLook Cloaked = new Emitter
    {
        Rate = 12, Lifetime = .7f, Radius = .4f, Height = 1.4f, Spread = 10, Speed = .6f,
        Shape = ParticleShape.Star, Size = .18f, Color = Violet,
    };

    /// <summary>Green stars around a character that is healed. The effect's node is half a unit above the character's feet.</summary>
    public static readonly EffectLook Healed = new Emitter
    {
        Duration = .1f, Burst = 16, Lifetime = .9f, Radius = .6f, Height = .5f, Spread = 30, Speed = 2.6f, Drag = 2,
        Shape = ParticleShape.Star, Size = .36f, EndSize = .1f, Color = 0x12B86A,
    };

    /// <summary>A signal flare that rises into the sky. The effect's node is above the character's head.</summary>
    public static readonly EffectLook Flare = new Emitter
    {
        Duration = .3f, Rate = 70, Lifetime = .6f, Spread = 7, Speed = 11, Shape = ParticleShape.Spark, Size = .22f, EndSize = .05f,
        Color = 0xFF5A30, EndColor = 0xFFB838,
    };

    /// <summary>Two rings that spread over the ground. The node's scale is the radius at which the outer one ends.</summary>
    public static readonly EffectLook Signal = new CustomEffect(static (in spot, age) =>
    {
        var spread = Easing.OutCubic(age / .6f);
        var ground = spot.At + Vector3.UnitY * .1f;
        spot.Stage.Effects.Flat(EffectShape.Ring, ground, spot.Size * spread, new(0xFFB838, .8f * (1 - spread)));
        spot.Stage.Effects.Flat(EffectShape.Ring, ground, spot.Size * spread * .6f, new(0xFF5A30, .8f * (1 - spread)));
    }) { Duration = .6f };
}
