using System.Numerics;
using Draskel.Engine.Themes;

namespace Draskel.Art;

/// What quick-action items show on whoever uses them. Their nodes stand at his feet, unless said otherwise.
public static class GadgetLooks
{
    const int Violet = 0x9A7CFF;

    public static readonly EffectLook Vanishing = new Emitter
    {
        Duration = .1f, Burst = 18, Lifetime = .55f, Radius = .4f, Height = 1.5f, Spread = 90, Speed = 1.6f, Drag = 3,
        Shape = ParticleShape.Ball, Size = .3f, EndSize = .03f, Color = Violet, EndColor = 0x3A2A80,
    };

    /// Lets friends see where he is.
    public static readonly EffectLook Cloaked = new Emitter
    {
        Rate = 12, Lifetime = .7f, Radius = .4f, Height = 1.4f, Spread = 10, Speed = .6f,
        Shape = ParticleShape.Star, Size = .18f, Color = Violet,
    };

    /// At the hips.
    public static readonly EffectLook Healed = new Emitter
    {
        Duration = .1f, Burst = 16, Lifetime = .9f, Radius = .6f, Height = .5f, Spread = 30, Speed = 2.6f, Drag = 2,
        Shape = ParticleShape.Star, Size = .36f, EndSize = .1f, Color = 0x12B86A,
    };

    /// Over his head: a signal for the sky.
    public static readonly EffectLook Flare = new Emitter
    {
        Duration = .3f, Rate = 70, Lifetime = .6f, Spread = 7, Speed = 11, Shape = ParticleShape.Spark, Size = .22f, EndSize = .05f,
        Color = 0xFF5A30, EndColor = 0xFFB838,
    };

    /// Two rings that run out as far as the node's scale.
    public static readonly EffectLook Signal = new Staged(static (in spot, age) =>
    {
        var way = Easing.OutCubic(age / .6f);
        var ground = spot.At + Vector3.UnitY * .1f;
        spot.Stage.Effects.Flat(EffectShape.Ring, ground, spot.Size * way, new(0xFFB838, .8f * (1 - way)));
        spot.Stage.Effects.Flat(EffectShape.Ring, ground, spot.Size * way * .6f, new(0xFF5A30, .8f * (1 - way)));
    }) { Duration = .6f };
}
