/*
 * Builds props at the site they are given. Solid shapes go into site.Solid, a finished model is
 * set down with Put, and Lamp adds light. Shapes and lights are placed separately, so whoever
 * moves one must move the other.
 */
using Draskel.Engine.Shapes;

namespace Draskel.Art;

/// <summary>Thin things on poles. They don't block the way.</summary>
internal static class StreetFurniture
{
    private const int Iron = 0x4A4350;

    [Prop("lamp", Natural = true)]
    private static void Lamp(PropSite site)
    {
        site.Put("lamp_post", 0, 0, -90, 1.12f);
        site.Lamp(0, 2.6f, .43f, 4.5f, 0xFFB060, 2.6f, pool: 1.9f, halo: .8f);
    }

    [Prop("sign", Natural = true)]
    private static void Sign(PropSite site)
    {
        var shape = site.Solid;
        // Picked once and kept, so that both boards of a sign have the same colour.
        var board = site.Pick(1, 0xF3EFE6, 0xF2B45A, 0xE8DCC4);
        shape.Paint(Iron).At(0, 1.0f, 0).Cylinder(.05f, 2.0f, .01f, 7);
        shape.Paint(board, .2f).At(.14f, 1.72f, .06f, -14).Box(1.3f, .44f, .07f, .03f);
        // Shares the board's turn and stands about .024 out of its front.
        shape.Paint(0x9A6A50).At(.14f, 1.72f, .10f, -14).Box(.9f, .08f, .04f, .01f);
        shape.Paint(board, .2f).At(-.14f, 1.24f, .05f, -14).Box(1.0f, .30f, .07f, .03f);
    }

    [Prop("flag", Natural = true)]
    private static void Flag(PropSite site)
    {
        var shape = site.Solid;
        // Each centre is at half the height, so pole and foot both start at the ground.
        shape.Paint(0x5B4630).At(0, 1.75f, 0).Cylinder(.05f, 3.5f, .01f, 7).At(0, .08f, 0).Cylinder(.2f, .16f, .04f, 8);
        // The cloth starts at x = -.52 + .56 = .04, just inside the pole's radius of .05. The
        // third point cuts the notch into the free end.
        shape.Paint(0xF3EFE6, Gloss.Plaster).At(.56f, 3.0f, 0, 0, 0, -5)
            .Extrude(.05f, .01f, new(-.52f, .36f), new(.5f, .28f), new(.26f, .06f), new(.54f, -.14f), new(.1f, -.24f), new(-.52f, -.32f));
    }

    [Prop("board", Natural = true)]
    private static void Board(PropSite site)
    {
        // The yard's own method builds the board, so a change there also shows here.
        HeadquartersYard.MissionBoard(site.Solid);
        site.Lamp(0, 2.2f, .7f, 3, 0xFFB060, 1.6f, halo: .5f);
    }
}
