using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Art;

/// <summary>Effects of weapons and their shots, except for muzzle flashes. Teal: the local player's team. Red: everybody else.</summary>
public static class ShotLooks
{
    public static readonly Color Ours = Colors.Hex(Gunfire.Ours, .8f), Theirs = Colors.Hex(Gunfire.Theirs, .85f);

    public static readonly Emitter Casing = new()
    {
        Burst = 1, Lifetime = .5f, Uneven = .25f, Spread = 55, Speed = 3, Gravity = 15,
        Shape = ParticleShape.Clod, Size = .085f, EndSize = .07f, Color = 0xF2B93B,
    };

    /// <summary>All casings at once, from weapons that drop them when they are reloaded.</summary>
    public static readonly EffectLook Casings = Casing with { Burst = 6, Speed = 1.8f };

    public static readonly Emitter Cooling = new()
    {
        Rate = 22, Lifetime = .6f, Radius = .08f, Spread = 25, Speed = 1.2f, Gravity = -1,
        Size = .16f, EndSize = .5f, Color = 0xF2FAFF, Alpha = .7f,
    };

    public static readonly EffectLook Overheating = Cooling with { Rate = 34, Color = 0xFF7414, EndColor = 0x4A3A3A, Alpha = .9f };

    /// <summary>Sparks where a beam hits.</summary>
    public static readonly Emitter OurScorch = new()
    {
        Duration = .05f, Burst = 5, Lifetime = .22f, Speed = 5, Drag = 5, Shape = ParticleShape.Spark, Size = .11f, EndSize = .03f,
        Color = 0xFFFFF0, EndColor = Gunfire.Ours,
    };

    public static readonly EffectLook TheirScorch = OurScorch with { EndColor = Gunfire.Theirs };
    public static readonly EffectLook Zap = OurScorch with { EndColor = 0x4FB8FF };

    /// <summary>The trail of fire and smoke behind a rocket or a shell.</summary>
    public static readonly EffectLook Exhaust = new Emitter
    {
        Rate = 50, Lifetime = .45f, Speed = .4f, Shape = ParticleShape.Ball, Size = .15f, EndSize = .03f,
        Color = 0xFF7414, EndColor = 0xD8D2C8, Adds = .3f,
    };

    /// <summary>A pulsing ball of light, for projectiles that glow.</summary>
    public static EffectLook Glow(Color color) =>
        new CustomEffect((in spot, age) => Ball(spot, color, 1 + .12f * MathF.Sin(age * MathF.Tau * 6)));

    /// <summary>Light that gathers at the muzzle until the shot.</summary>
    public static EffectLook Charge(float seconds) => new CustomEffect((in spot, age) =>
    {
        var progress = age / seconds;
        Ball(spot, Theirs, .3f + .6f * progress);
        spot.Stage.Effects.Face(EffectShape.Ring, spot.At, (.75f - .55f * progress) * spot.Size, new(Gunfire.Theirs, progress));
    }) { Duration = seconds };

    /// <summary>The trail of a blade: a crescent that sweeps from right to left in front of the effect's node. <c>angle</c>: half of its arc, in
    /// degrees.</summary>
    public static EffectLook Slash(Color color, float reach, float angle)
    {
        const float seconds = .22f;
        return new CustomEffect((in spot, age) =>
        {
            var progress = age / seconds;
            Crescent(spot, reach * .8f, angle, progress, color, reach * .24f);
            Crescent(spot, reach * .87f, angle, progress, new(255, 255, 240), reach * .07f);
        }) { Duration = seconds };
    }

    private static void Ball(in EffectPlacement spot, Color color, float size)
    {
        var rgb = color.R << 16 | color.G << 8 | color.B;
        spot.Stage.Effects.Face(EffectShape.Glow, spot.At, .6f * size * spot.Size, new(rgb, .8f, .1f));
        spot.Stage.Effects.Face(EffectShape.Disc, spot.At, .26f * size * spot.Size, new(rgb));
        spot.Stage.Effects.Face(EffectShape.Disc, spot.At, .14f * size * spot.Size, new(0xFFFFF0));
    }

    private static void Crescent(in EffectPlacement spot, float radius, float angle, float progress, Color color, float width)
    {
        Span<RibbonPoint> points = stackalloc RibbonPoint[13];
        var right = Vector3.Cross(spot.Ahead, Vector3.UnitY);
        float head = .55f + .45f * Easing.OutCubic(Math.Min(1, progress * 2.5f)), tail = progress * progress * .9f;
        var faded = color with { A = (byte)(color.A * (1 - Easing.Between(.5f, 1, progress))) };
        for (var i = 0; i < points.Length; i++)
        {
            var along = i / (points.Length - 1f);
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(angle) * (1 - 2 * float.Lerp(tail, head, along)));
            points[i] = new(spot.At + (spot.Ahead * cos + right * sin) * radius, width * MathF.Sin(along * along * MathF.PI), faded);
        }
        spot.Stage.Effects.Ribbon(points);
    }
}
