using System.Numerics;
using Draskel.Engine.Shapes;
using Draskel.Engine.Themes;

namespace Draskel.Art;

/// <summary>Ready-made effects, played with <c>new ParticleEffect { Look = EffectLooks.Puff }</c>.
/// <para>The node of the effect marks the place where it happens, for example on the ground or at a weapon's muzzle.</para></summary>
public static class EffectLooks
{
    private const int Dust = 0xE6C296, Smoke = 0xD8D2C8, Leaf = 0x7BD85A, Spark = 0x8FE3FF;

    // Shots and hits.

    public static readonly EffectLook MuzzleFlash = new CustomEffect(static (in spot, age) =>
        Gunfire.MuzzleFlash(spot.Stage, spot.At, spot.Ahead, (int)(spot.At.X * 97 + spot.At.Z * 31))) { Duration = .05f };

    public static readonly EffectLook MuzzleSmoke = new Emitter
    {
        Burst = 4, Lifetime = .5f, Ahead = true, Spread = 18, Speed = 1.4f, Drag = 3, Gravity = -.6f,
        Shape = ParticleShape.Glow, Size = .14f, EndSize = .42f, Color = Smoke, Alpha = .45f,
    };

    public static readonly EffectLook Hit = new CustomEffect(static (in spot, age) =>
        Gunfire.Hit(spot.Stage, spot.At, spot.Ahead, (int)(spot.At.X * 97 + spot.At.Z * 31))) { Duration = .1f };

    public static readonly EffectLook ArmorDamage = new Emitter
    {
        Burst = 9, Lifetime = .55f, Spread = 75, Speed = 3.6f, Gravity = 9, Shape = ParticleShape.Clod,
        Size = .16f, EndSize = .08f, Color = 0x8FA4C4,
    };

    // Effects on characters.

    public static readonly EffectLook Puff = new Emitter
    {
        Burst = 12, Lifetime = .7f, Radius = .35f, Height = .9f, Spread = 90, Speed = 1.5f, Drag = 3, Gravity = -.9f,
        Shape = ParticleShape.Ball, Size = .40f, EndSize = .05f, Color = 0xF3EADB, EndColor = 0xB8A48E,
    };

    /// <summary>Dust around a character or an object that lands. The effect's node stands on the ground.</summary>
    public static readonly EffectLook Landing = new Emitter
    {
        Burst = 14, Lifetime = .6f, Radius = .25f, Spread = 88, Speed = 2.6f, Drag = 5, Gravity = -.3f,
        Shape = ParticleShape.Ball, Size = .22f, EndSize = .04f, Color = Dust, EndColor = 0xC49C6E,
    };

    /// <summary>Dust where a foot or a fist strikes.</summary>
    public static readonly EffectLook Punch = new Emitter
    {
        Burst = 9, Lifetime = .35f, Radius = .1f, Ahead = true, Spread = 80, Speed = 3, Drag = 6,
        Shape = ParticleShape.Ball, Size = .20f, EndSize = .03f, Color = 0xF3EADB, EndColor = Dust,
    };

    public static readonly EffectLook Dash = new Emitter
    {
        Rate = 26, Lifetime = .45f, Radius = .18f, Spread = 60, Speed = .7f, Drag = 3, Gravity = -.5f,
        Shape = ParticleShape.Ball, Size = .18f, EndSize = .03f, Color = Dust, EndColor = 0xC49C6E,
    };

    /// <summary>Stars that circle around the head of a stunned character.</summary>
    public static readonly EffectLook Stunned = new CustomEffect(static (in spot, age) =>
    {
        for (var i = 0; i < 4; i++)
        {
            var (sin, cos) = MathF.SinCos(age * 5 + i * MathF.PI / 2);
            var at = spot.At + new Vector3(cos * .42f, .1f * MathF.Sin(age * 9 + i), sin * .42f) * spot.Size;
            spot.Stage.Effects.Face(EffectShape.Star, at, .19f * spot.Size, new(Palette.Gold), age * 3 + i);
        }
    }) { Duration = 1 };

    public static readonly EffectLook Electrified = new CustomEffect(static (in spot, age) =>
    {
        var step = (int)(age * 18);
        for (var i = 0; i < 5; i++)
        {
            Vector3 from = Around(spot, step, i), to = Around(spot, step, i + 9);
            Lightning.Draw(spot.Stage, from, to, .10f * spot.Size, step * 10 + i);
        }
        spot.Stage.Effects.Face(EffectShape.Glow, spot.At, .9f * spot.Size, new(Spark, .28f, .5f));
    }) { Duration = 1 };

    public static readonly EffectLook Poisoned = new Emitter
    {
        Rate = 13, Lifetime = .95f, Radius = .38f, Height = .7f, Spread = 20, Speed = .9f, Gravity = -.4f,
        Shape = ParticleShape.Ball, Size = .11f, EndSize = .20f, Color = Leaf, EndColor = 0x3E9A3A, Adds = .25f,
    };

    public static readonly EffectLook Burning = new Emitter
    {
        Rate = 34, Lifetime = .5f, Radius = .26f, Height = .6f, Spread = 14, Speed = 1.9f, Gravity = -1.5f,
        Shape = ParticleShape.Ball, Size = .32f, EndSize = .04f, Color = 0xFFB030, EndColor = 0xD83A14, Adds = 1.1f,
    };

    public static readonly EffectLook Healing = new Emitter
    {
        Rate = 15, Lifetime = .9f, Radius = .5f, Height = .3f, Spread = 6, Speed = 1.5f, Drag = 1,
        Shape = ParticleShape.Star, Size = .30f, EndSize = .10f, Color = 0x12B86A,
    };

    public static readonly EffectLook Revived = new CustomEffect(static (in spot, age) =>
    {
        var spread = Easing.OutCubic(age / .7f);
        var ground = spot.At + Vector3.UnitY * .1f;
        spot.Stage.Effects.Flat(EffectShape.Disc, ground, 2.4f * spread * spot.Size, new(0x2FD6B8, .35f * (1 - spread)));
        spot.Stage.Effects.Flat(EffectShape.Ring, ground, 2.5f * spread * spot.Size, new(0x5DF5DA, 1 - spread, .2f));
        spot.Stage.Effects.Face(EffectShape.Glow, spot.At + Vector3.UnitY, 1.2f * spot.Size, new(0x8FFFE6, .6f * (1 - spread), .5f));
    }) { Duration = .7f };

    // Explosions, fire, smoke and shocks.

    public static readonly EffectLook Explosion = new CustomEffect(static (in spot, age) =>
        ExplosionDrawing.Draw(spot.Stage, spot.At, spot.Size, age)) { Duration = ExplosionDrawing.BurntSeconds };

    /// <summary>Burning ground. The node's scale is its radius.</summary>
    public static readonly EffectLook Fire =
        new CustomEffect(static (in spot, age) => ExplosionDrawing.Fire(spot.Stage, spot.At, spot.Size, age));

    /// <summary>The last flames of <c>Fire</c>, and the burnt ground that they leave behind.</summary>
    public static readonly EffectLook BurntOut = new CustomEffect(static (in spot, age) =>
    {
        const float flames = .6f;
        if (age < flames) ExplosionDrawing.Fire(spot.Stage, spot.At, spot.Size, age, 1 - age / flames);
        ExplosionDrawing.Burn(spot.Stage, spot.At, 1.33f * spot.Size, 1 - Easing.Between(flames, ExplosionDrawing.BurntSeconds, age));
    }) { Duration = ExplosionDrawing.BurntSeconds };

    /// <summary>Sparks that fly off a device, such as a barrel that is about to explode, or a safe that is being cut open.</summary>
    public static readonly EffectLook Fuse = new Emitter
    {
        Rate = 40, Lifetime = .4f, Spread = 65, Speed = 4, Gravity = 5,
        Shape = ParticleShape.Star, Size = .3f, EndSize = .1f, Color = 0xFF6A10, EndColor = 0xD8200A,
    };

    public static EffectLook SmokeCloudFor(float seconds, bool isLow = false) => new CustomEffect((in spot, age) =>
        Art.Smoke.Cloud(spot.Stage, spot.At, 2.1f * spot.Size, age, seconds, isLow)) { Duration = seconds };

    /// <summary>A ring of lightning. The node's scale is its radius.</summary>
    public static readonly EffectLook Shockwave = new CustomEffect(static (in spot, age) =>
    {
        const int pieces = 14;
        for (var i = 0; i < pieces; i++)
            Lightning.Draw(spot.Stage, OnRing(spot, i, pieces), OnRing(spot, i + 1, pieces), .16f, i + (int)(age * 18) * 20);
        spot.Stage.Effects.Flat(EffectShape.Disc, spot.At + Vector3.UnitY * .1f, spot.Size, new(Spark, .22f));
    }) { Duration = .5f };

    public static readonly EffectLook VulnerabilityProc = new Emitter
    {
        Burst = 14, Lifetime = .45f, Spread = 180, Speed = 4.2f, Drag = 4, Shape = ParticleShape.Spark, Size = .16f, EndSize = .04f,
        Color = 0xFF5A9A, EndColor = 0xC02A6A,
    };

    // Effects for loot and for marked places.

    public static EffectLook LootBeam(Rarity rarity) =>
        new CustomEffect((in spot, age) => GroundMarkers.LootBeam(spot.Stage, spot.At, rarity, spot.Size)) { Duration = 1.2f };

    public static EffectLook PickUp(Rarity rarity) => new Emitter
    {
        Burst = 16, Lifetime = .5f, Height = .3f, Spread = 70, Speed = 3.4f, Drag = 3, Shape = ParticleShape.Star,
        Size = .18f, EndSize = .03f, Color = rarity.Rgb(), Adds = .1f,
    };

    public static readonly EffectLook LandingZone = new CustomEffect(static (in spot, age) =>
        GroundMarkers.LandingZone(spot.Stage, spot.At, spot.Size, age)) { Duration = 18 };

    /// <summary>Sand that a rotor blows away.</summary>
    public static readonly EffectLook Downwash = new Emitter
    {
        Rate = 3, Lifetime = 1.1f, Uneven = .15f, Shape = ParticleShape.FlatRing, Size = 2, EndSize = 5.5f, Color = 0xFFF0D8, Alpha = .4f,
    };

    public static readonly EffectLook RotorBlur = new CustomEffect(static (in spot, _) =>
    {
        // Draws nothing while the helicopter is higher up. It comes from above the camera, and its models fade in at about this height.
        if (spot.At.Y < 11) GroundMarkers.RotorDisc(spot.Stage, spot.At, spot.Size);
    });

    private static Vector3 Around(in EffectPlacement spot, int step, int i) => spot.At + spot.Size * new Vector3(
        (ValueNoise.At(step, i) - .5f) * 1.0f, (ValueNoise.At(step, i + 50) - .5f) * 1.5f, (ValueNoise.At(step, i + 99) - .5f) * 1.0f);

    private static Vector3 OnRing(in EffectPlacement spot, int i, int count)
    {
        var (sin, cos) = MathF.SinCos(i * MathF.Tau / count);
        return spot.At + new Vector3(cos * spot.Size, .35f, sin * spot.Size);
    }
}
