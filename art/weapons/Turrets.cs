using System.Numerics;
using Draskel.Engine.Shapes;
using static Draskel.Engine.Shapes.Palette;

namespace Draskel.Art;

/// <summary>The parts of a turret that unfolds. Head and arms are white or grey, and are painted in the colour of its team.</summary>
public static class Turrets
{
    /// <summary>How far a turret that belongs to the map sees to each side, in degrees.</summary>
    public const float HalfSight = 100;

    private const int White = 0xFFFFFF;

    [Model("turret_legs", ModelKind.Scenery)]
    private static void Legs(ShapeBuilder shape)
    {
        Tripod(shape);
        shape.Paint(Silver, .5f).At(0, .68f, 0).Cylinder(.07f, .30f, .01f, 10);
    }

    [Model("turret_head", ModelKind.Scenery)]
    private static void Head(ShapeBuilder shape) => shape.Paint(White, Gloss.Enamel).At(0, 0, -.02f).Box(.44f, .38f, .56f, .09f, .88f);

    [Model("turret_eye", ModelKind.Scenery)]
    private static void Eye(ShapeBuilder shape)
    {
        shape.Paint(Cream, Gloss.Enamel).At(0, .06f, -.29f).Box(.34f, .26f, .16f, .04f).At(0, .19f, 0).Box(.10f, .03f, .40f, .01f);
        shape.Light(0xFFD820, 1.8f).At(0, .06f, .265f, 90).Cylinder(.065f, .04f, .01f, 12);
    }

    [Model("turret_arm", ModelKind.Scenery)]
    private static void Arm(ShapeBuilder shape) => shape.Paint(0xB8B8B8, Gloss.Enamel).At(0, 0, 0).Box(.19f, .22f, .42f, .05f);

    [Model("turret_barrel", ModelKind.Scenery)]
    private static void Barrel(ShapeBuilder shape) =>
        shape.Paint(Dark, .5f).At(0, 0, .34f, 90).Cylinder(.045f, .68f, .008f, 9).At(0, 0, .68f, 90).Cylinder(.065f, .12f, .012f, 9);

    [Model("turret_wreck", ModelKind.Scenery)]
    private static void Wreck(ShapeBuilder shape)
    {
        Tripod(shape);
        shape.Paint(0x4A4048).At(.42f, .19f, .30f, 12, 40, 24).Box(.44f, .38f, .56f, .09f, .88f);
        shape.Paint(Dark).At(-.35f, .06f, .48f, 90, -50).Cylinder(.045f, .68f, .008f, 9);
    }

    [Model("turret_range", ModelKind.Scenery)]
    private static void Range(ShapeBuilder shape) => Sector(shape, HalfSight);

    [Model("turret_range_around", ModelKind.Scenery)]
    private static void RangeAround(ShapeBuilder shape) => Sector(shape, 180);

    /// <summary>A flat sector of a circle with radius 1. It marks a turret's range on the ground.</summary>
    private static void Sector(ShapeBuilder shape, float halfAngle)
    {
        const int steps = 20;
        shape.Paint(White).At(0, 0, 0).Surface(steps, 1, (column, row) =>
        {
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(halfAngle * (2f * column / steps - 1)));
            return new(new Vector3(sin, 0, cos) * row, Vector3.UnitY, Vector3.One);
        });
    }

    private static void Tripod(ShapeBuilder shape)
    {
        shape.Paint(Dark, .4f);
        for (var i = 0; i < 3; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 3 + MathF.PI / 2);
            shape.At(0, 0, 0).Tube(7, (new(0, .46f, 0), .065f), (new(cos * .48f, .06f, sin * .48f), .045f))
                .At(cos * .49f, .035f, sin * .49f).Cylinder(.10f, .07f, .02f, 10);
        }
        shape.Paint(Steel, .5f).At(0, .48f, 0).Cylinder(.15f, .14f, .03f, 12);
    }
}
