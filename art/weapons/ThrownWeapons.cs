using System.Numerics;
using Draskel.Engine.Shapes;
using static Draskel.Engine.Shapes.Palette;

namespace Draskel.Art;

/// <summary>Thrown weapons, and guns whose projectile is seen before the shot.</summary>
public static class ThrownWeapons
{
    /// <summary>Two arms around an elbow. The hand holds the end of the first.</summary>
    [Weapon("boomerang", OtherHand = .02f, Muzzle = .4f)]
    private static void Boomerang(ShapeBuilder shape)
    {
        shape.Paint(Wood, .35f).At(0, .02f, .18f).Box(.12f, .035f, .46f, .016f, .8f)
            .At(-.18f, .02f, .49f, 0, 31).Box(.46f, .035f, .12f, .016f, .8f)
            .At(-.005f, .02f, .40f).Cylinder(.068f, .036f, .012f, 12);
        shape.Paint(Red, .35f).At(0, .022f, .02f).Box(.124f, .037f, .07f, .012f)
            .At(-.34f, .022f, .585f, 0, 31).Box(.08f, .037f, .124f, .012f);
        shape.Paint(Cream, .35f).At(0, .022f, .20f).Box(.122f, .037f, .03f, .006f)
            .At(-.17f, .022f, .485f, 0, 31).Box(.03f, .037f, .122f, .006f);
    }

    [Weapon("shurikens", OtherHand = .02f, Muzzle = .3f)]
    private static void Shurikens(ShapeBuilder shape)
    {
        shape.Paint(Silver, .75f);
        Star(shape, new(.02f, .035f, .13f), .19f, 12);
        shape.Paint(Steel, .65f);
        Star(shape, new(-.05f, .005f, .10f), .17f, 48);
        shape.Paint(Red, .4f).At(.02f, .037f, .13f).Ring(.052f, .03f, .034f, 14);
    }

    /// <summary>A single shuriken in flight.</summary>
    [Model("shuriken", ModelKind.Device)]
    private static void Shuriken(ShapeBuilder shape)
    {
        shape.Paint(Silver, .75f);
        Star(shape, default, .2f, 0);
        shape.Paint(Red, .4f).At(0, 0, 0).Ring(.055f, .03f, .034f, 14);
    }

    [Weapon("harpoon", OtherHand = .40f, Muzzle = .95f)]
    private static void Harpoon(ShapeBuilder shape)
    {
        HarpoonGun(shape);
        shape.Origin = Matrix4x4.CreateTranslation(0, GunParts.Bore + .03f, SpearAhead);
        HarpoonSpear(shape);
    }

    /// <summary>How far ahead of the hand the middle of the spear lies.</summary>
    public const float SpearAhead = .58f;

    [Model("harpoon_gun", ModelKind.Device)]
    private static void HarpoonGun(ShapeBuilder shape)
    {
        shape.Paint(0x3C6E86, .4f).At(0, -.005f, .14f).Box(.10f, .12f, .52f, .03f).Stock(.26f);
        shape.Paint(Dark, .4f).Grip().At(0, .0f, .54f).Box(.08f, .06f, .36f, .02f);
        shape.Paint(Orange, Gloss.Enamel).At(0, -.005f, .30f).Box(.106f, .05f, .08f, .01f).Collar(.72f, .055f, .05f, .01f);
        shape.Paint(Cream, .2f).At(0, -.095f, .26f, 0, 0, 90).Cylinder(.085f, .10f, .015f, 14);
        shape.Paint(Steel, .6f).At(0, -.095f, .26f, 0, 0, 90).Cylinder(.03f, .13f, .008f, 8);
    }

    /// <summary>The spear of the harpoon gun. The model's origin is its middle.</summary>
    [Model("harpoon_spear", ModelKind.Device)]
    private static void HarpoonSpear(ShapeBuilder shape)
    {
        shape.Paint(Silver, .7f).At(0, 0, 0, 90).Cylinder(.018f, .74f, .004f, 8);
        shape.At(0, 0, .36f, 90).Lathe(4, (.065f, 0), (.05f, .06f), (0, .18f));
        foreach (var side in ShapeBuilder.Sides) shape.At(side * .045f, 0, .33f, 0, side * 34).Box(.02f, .02f, .13f, .004f);
        shape.Paint(Red, .4f).At(0, 0, -.34f).Box(.10f, .014f, .10f, .004f).Box(.014f, .10f, .10f, .004f);
    }

    /// <summary>A gun with two open jaws at its end. Light gathers between them before the shot.</summary>
    [Weapon("charge_gun", OtherHand = .38f, Muzzle = .92f)]
    private static void ChargeGun(ShapeBuilder shape)
    {
        const int ice = 0x60D8FF;
        shape.Paint(0x57629E, .45f).At(0, .04f, .14f).Box(.13f, .17f, .50f, .045f, .85f).Stock(.22f);
        shape.Paint(Dark, .45f).Grip().At(0, .035f, .44f).Box(.10f, .12f, .16f, .03f);
        shape.Paint(Cream, Gloss.Enamel);
        foreach (var side in ShapeBuilder.Sides)
            shape.At(side * .075f, .035f, .66f, 0, side * 5).Box(.045f, .11f, .38f, .018f);
        shape.Light(ice, 2.2f).At(0, .035f, .56f).Ball(.045f, 10).At(0, .13f, .10f).Box(.05f, .02f, .28f, .006f);
        shape.Paint(Gold, Gloss.Metal).At(0, .035f, .53f, 90).Ring(.105f, .08f, .04f, 16);
    }

    /// <summary>A shuriken with four points, lying flat.</summary>
    private static void Star(ShapeBuilder shape, Vector3 at, float radius, float turn)
    {
        Span<Vector2> outline = stackalloc Vector2[8];
        for (var i = 0; i < outline.Length; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / outline.Length + float.DegreesToRadians(turn));
            outline[i] = new Vector2(cos, sin) * (i % 2 == 0 ? radius : radius * .34f);
        }
        shape.At(at, 90).Extrude(.026f, .01f, outline);
    }
}
