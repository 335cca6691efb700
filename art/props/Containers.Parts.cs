using System.Numerics;
using Draskel.Engine.Shapes;
using static Draskel.Engine.Shapes.Palette;

namespace Draskel.Art;

// The pieces of containers that open. White pieces get their colour from the view that shows them.
public static partial class Containers
{
    /// <summary>Where the lid is attached to the crate. This is the origin of the lid's model.</summary>
    public static readonly Vector3 Hinge = new(0, .58f, -.38f);

    private const int White = 0xFFFFFF, Glow = 0xFF9A10;

    [Model("crate_body", ModelKind.Scenery)]
    private static void CrateBody(ShapeBuilder shape)
    {
        shape.Paint(BoxBlue, .4f).At(0, .30f, 0).Box(1.15f, .54f, .74f, .05f);
        Bands(shape, .29f, .54f, .79f);
        shape.Paint(0x0C101A, 0).At(0, .57f, 0).Box(.98f, .02f, .58f, 0);
        shape.Paint(Dark, .5f).At(0, .48f, .39f).Box(.14f, .15f, .05f, .015f);
    }

    [Model("crate_loot", ModelKind.Scenery)]
    private static void CrateLoot(ShapeBuilder shape) => shape.Light(Glow, .5f).At(0, .585f, 0).Box(.92f, .03f, .52f, .01f);

    [Model("crate_lid", ModelKind.Scenery)]
    private static void CrateLid(ShapeBuilder shape)
    {
        shape.Paint(LidBlue, .4f).At(0, .07f, .38f).Box(1.19f, .17f, .78f, .05f, .95f).Paint(Gold, Gloss.Metal);
        foreach (var side in ShapeBuilder.Sides) shape.At(side * .40f, .075f, .38f).Box(.12f, .20f, .82f, .02f);
    }

    [Model("case_lid", ModelKind.Scenery)]
    private static void CaseLid(ShapeBuilder shape) => shape.Paint(White, .4f).At(0, .07f, .38f).Box(1.19f, .17f, .80f, .05f, .95f);

    /// <summary>The body of a safe, which is open at the front and at the back.</summary>
    [Model("safe_body", ModelKind.Scenery)]
    private static void SafeBody(ShapeBuilder shape)
    {
        shape.Paint(Steel, .5f).At(0, .90f, 0).Box(.90f, .12f, .72f, .04f).At(0, .11f, 0).Box(.90f, .12f, .80f, .04f);
        foreach (var side in ShapeBuilder.Sides)
        {
            shape.Paint(Steel, .5f).At(side * .40f, .50f, 0).Box(.10f, .80f, .72f, .03f);
            shape.Paint(Dark, .5f).At(side * .32f, .04f, 0).Box(.16f, .10f, .60f, .02f);
        }
        shape.Paint(Dark).At(0, .50f, 0).Box(.74f, .70f, .04f, 0);
        shape.Paint(Gold, .7f).At(0, .97f, 0).Cylinder(.15f, .05f, .015f, 18);
        for (var i = 0; i < 3; i++) shape.At(0, 1.01f, 0, 0, i * 60).Box(.44f, .04f, .04f, .01f);
    }

    /// <summary>The door of the safe. The model's origin is the hinge, from which the door reaches along +z.</summary>
    [Model("safe_door", ModelKind.Scenery)]
    private static void SafeDoor(ShapeBuilder shape)
    {
        shape.Paint(0x62708C, .5f).At(0, 0, .185f).Box(.07f, .70f, .365f, .02f);
        shape.Paint(Gold, .7f).At(0, 0, .30f).Box(.13f, .22f, .04f, .01f);
    }

    [Model("safe_loot", ModelKind.Scenery)]
    private static void SafeLoot(ShapeBuilder shape)
    {
        shape.Light(Glow, .6f);
        for (var i = -1; i <= 1; i++)
            shape.At(i * .22f, .28f + (i == 0 ? .05f : 0), 0).Box(.19f, i == 0 ? .32f : .22f, .68f, .02f, .85f, 1);
    }

    [Model("drop_tub", ModelKind.Scenery)]
    private static void DropTub(ShapeBuilder shape)
    {
        shape.Paint(Cream, Gloss.Enamel).At(0, 0, 0).Lathe(8, (.20f, .02f), (.44f, .14f), (.48f, .66f), (.40f, .66f));
        shape.Paint(Navy).At(0, .62f, 0).Cylinder(.42f, .04f, 0, 8);
    }

    /// <summary>The lid of a supply drop. The model's origin is on the lid's rim.</summary>
    [Model("drop_lid", ModelKind.Scenery)]
    private static void DropLid(ShapeBuilder shape)
    {
        shape.Paint(Cream, Gloss.Enamel).At(0, 0, -.4f).Lathe(8, (0, 0), (.48f, 0), (.36f, .20f), (0, .22f));
        shape.Paint(Navy, .4f).At(0, .22f, -.4f).Cylinder(.20f, .06f, .02f, 8);
        shape.Light(AmberLight, 1.4f).At(0, .26f, -.4f).Cylinder(.10f, .04f, .01f, 8);
    }

    [Model("drop_rail", ModelKind.Scenery)]
    private static void DropRail(ShapeBuilder shape) =>
        shape.Paint(White, Gloss.Enamel).At(0, -.06f, 0).Box(.16f, .72f, .09f, .025f).At(0, .30f, -.09f).Box(.16f, .09f, .26f, .025f);

    [Model("drop_parachute", ModelKind.Scenery)]
    private static void DropParachute(ShapeBuilder shape) => Parachute(shape, 1.5f, Orange, Cream, .84f);
}
