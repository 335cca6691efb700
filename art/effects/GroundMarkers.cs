using System.Numerics;
using Draskel.Engine.Rendering;
using Draskel.Engine.Shapes;
using Draskel.Engine.Themes;

namespace Draskel.Art;

/// <summary>Signs on the ground, drawn high enough to cover rugs and paving. Teal: the local player's team. Red: danger. The colour of a rarity:
/// loot.</summary>
public static class GroundMarkers
{
    public static void OurFeet(Stage stage, Vector3 at) =>
        stage.Effects.Flat(EffectShape.Ring, at + Vector3.UnitY * .090f, .62f, new(0x3FF0D0, .95f, .2f));

    /// <summary>The area that an enemy's blow is about to hit. <c>fill</c>: grows from 0 to 1 until the blow falls.</summary>
    public static void Danger(Stage stage, Vector3 at, float radius, float fill)
    {
        var effects = stage.Effects;
        effects.Flat(EffectShape.Disc, at + Vector3.UnitY * .090f, radius, new(0xFF3A2E, .14f));
        effects.Flat(EffectShape.Disc, at + Vector3.UnitY * .093f, radius * fill, new(0xFF3A2E, .26f));
        effects.Flat(EffectShape.DashedRing, at + Vector3.UnitY * .096f, radius, new(0xFF4B3A, .95f));
    }

    /// <summary>A beam of light over loot or over a container. It points straight up on the screen. If it pointed up in the world, it would lean outwards near
    /// the edges of the screen.</summary>
    public static void LootBeam(Stage stage, Vector3 at, Rarity rarity, float size = 1)
    {
        if (size <= 0) return;

        // Draws the beam nearer to the camera, and smaller by as much. So it looks the same, but objects around the loot don't hide parts of it.
        const float nearer = .3f;
        float halfHeight = 1.95f * size * (1 - nearer), halfWidth = .46f * size * (1 - nearer);
        var effects = stage.Effects;
        var color = rarity.Rgb();
        var foot = Vector3.Lerp(at + Vector3.UnitY * .6f, effects.Eye, nearer);
        var up = effects.Up * halfHeight;
        effects.Quad(EffectShape.Beam, foot + up, effects.Right * halfWidth, up, new(color, 1, .35f));
        effects.Face(EffectShape.Glow, at + Vector3.UnitY * (1.1f * size), .95f * size, new(color, .45f, .6f));
        effects.Flat(EffectShape.Glow, at + Vector3.UnitY * .090f, 1.7f * size, new(color, .75f, .1f));
        effects.Flat(EffectShape.Ring, at + Vector3.UnitY * .100f, 1.15f * size, new(color, 1, .3f));
        stage.Lamps.Add(at + Vector3.UnitY * 1.5f, 3 * size, Palette.ToVector(color) * 1.2f);
    }

    /// <summary>Marks the place where the helicopter lands. The sign that is painted there glows, and a brighter light runs round its ring.</summary>
    public static void LandingZone(Stage stage, Vector3 at, float size, float time)
    {
        const float height = .110f, turnsPerSecond = .35f;
        var effects = stage.Effects;
        var radius = LandingSign.Radius * size;
        effects.Flat(EffectShape.Disc, at + Vector3.UnitY * .100f, radius, new(0x2FD6B8, .16f));
        effects.Flat(EffectShape.Ring, at + Vector3.UnitY * .105f, radius * .86f, new(0x2FD6B8, .65f, .5f));
        for (var i = 0; i < LandingSign.Ring.Length; i++)
        {
            var behind = (time * turnsPerSecond + i / (float)LandingSign.Ring.Length) % 1;
            Light(LandingSign.Ring[i], new(0x5DF5DA, .6f + .4f * behind, .4f));
        }
        foreach (var stroke in LandingSign.Letter) Light(stroke, new(0xF3FFF9, .85f));

        for (var i = 0; i < 4; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 2 + MathF.PI / 4);
            var lamp = at + new Vector3(cos * radius, 0, sin * radius);
            stage.Models.Add("landing_lamp", Place.At(lamp));
            effects.Face(EffectShape.Glow, lamp + Vector3.UnitY * .22f, .75f, new(0x2FD6B8, .6f, .5f));
        }

        void Light(in LandingSign.LandingSignStroke stroke, BlendColor tint) => effects.Flat(EffectShape.Plain,
            at + stroke.Middle * size + Vector3.UnitY * height, stroke.Length * size / 2, stroke.Width * size / 2, tint, stroke.Turn);
    }

    /// <summary>The blur of turning rotor blades.</summary>
    public static void RotorDisc(Stage stage, Vector3 at, float radius)
    {
        stage.Effects.Flat(EffectShape.Disc, at, radius, new(0xF2F7FF, .16f));
        stage.Effects.Flat(EffectShape.Ring, at, radius, new(0xFFFFFF, .30f));
    }
}
