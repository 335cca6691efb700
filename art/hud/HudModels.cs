using Draskel.Engine.Shapes;
using static Draskel.Engine.Shapes.Palette;

namespace Draskel.Art;

/// <summary>Models that only the interface shows, in pictures like those of items.</summary>
internal static class HudModels
{
    /// <summary>A hand in a glove, with one finger that points up.</summary>
    [Model("pointing_hand", ModelKind.Scenery)]
    private static void PointingHand(ShapeBuilder shape)
    {
        shape.Paint(Teal, Gloss.Enamel).At(0, .05f, 0).Cylinder(.165f, .13f, .04f, 14, .95f);
        shape.Paint(Cream).At(0, .24f, 0).Box(.32f, .27f, .19f, .05f, 1.08f);
        shape.At(0, 0, 0).Tube(12,
            (new(-.11f, .30f, .01f), .066f), (new(-.11f, .58f, .01f), .066f),
            (new(-.11f, .63f, .01f), .050f), (new(-.11f, .65f, .01f), .01f));
        for (var i = 0; i < 3; i++) shape.At(-.005f + i * .085f, .365f - i * .02f, .05f).Ball(.056f, .085f, .105f, 12);
        shape.At(0, 0, 0).Tube(10,
            (new(-.16f, .17f, .08f), .045f), (new(-.10f, .21f, .13f), .052f),
            (new(.03f, .265f, .15f), .048f), (new(.06f, .28f, .15f), .01f));
    }

    /// <summary>One coin that faces the viewer, for gold that flies to its counter.</summary>
    [Model("gold_coin", ModelKind.Scenery)]
    private static void Coin(ShapeBuilder shape)
    {
        shape.Paint(Gold, .7f).At(0, .20f, 0, 90).Cylinder(.20f, .075f, .02f, 24);
        shape.Paint(0xE09A1C, .7f).At(0, .20f, .037f, 90).Cylinder(.14f, .012f, .004f, 20);
        shape.Paint(Gold, .8f).At(0, .20f, .042f, 0, 0, 45).Box(.12f, .12f, .02f, .006f);
    }
}
