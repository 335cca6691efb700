/*
 * Builds the crew out of simple shapes. Each figure makes its Proportions, has Humanoid.Add build
 * the body from them, dresses the chest, calls Face, adds what belongs to the head and returns the
 * same Proportions. The ShapeBuilder works like a pen that remembers the part chosen with On and
 * the latest Paint, so many lines name neither. The order of the lines therefore matters: moving
 * one can put its shape on another part of the body or give it another colour.
 */
using Draskel.Engine.Shapes;
using static Draskel.Engine.Shapes.Palette;

namespace Draskel.Art;

/// <summary>The people who run the headquarters and speak to the player. Each wears something that the others don't: a cap, goggles, a hard hat.</summary>
internal static class Crew
{
    private const int Grey = 0xD8D4CC, Copper = 0xC4512C, Hazard = 0xFFC02E;

    [Figure("commander")]
    private static Proportions Commander(ShapeBuilder shape)
    {
        var body = new Proportions { ShoulderWidth = .31f };
        Humanoid.Add(shape, body, new(Navy, Navy, 0x4A5568, Ink), 1.05f, 1.04f);
        shape.On(Part.Chest).Paint(Teal).At(0, .45f, .01f).Cylinder(.175f, .12f, .045f, 12, .85f);
        shape.Paint(Gold, Gloss.Metal).At(.12f, .29f, .165f).Box(.13f, .05f, .03f, .01f);
        // Still on the chest and still teal. Multiplying by side mirrors both the place and the
        // tilt, so one line makes both shoulders.
        foreach (var side in ShapeBuilder.Sides)
            shape.At(side * .235f, .455f, 0, 0, 0, side * -10).Box(.17f, .05f, .24f, .02f);

        // Face moves the pen to the head. All that follows is placed relative to the head, so hair
        // and cap must come after this call.
        Face(shape, 0xB4764A, Grey);
        // Before the tilt, each half reaches from about -.008 to .118 on its own side, so the two
        // overlap slightly in the middle and leave no gap.
        foreach (var side in ShapeBuilder.Sides)
            shape.Paint(Grey).At(side * .055f, .070f, .145f, 0, 0, side * -14).Box(.125f, .05f, .05f, .018f);
        shape.At(0, .13f, -.075f).Box(.255f, .15f, .12f, .04f);
        shape.Paint(Ink, Gloss.Enamel).At(0, .245f, .16f, 6).Box(.25f, .03f, .12f, .012f);
        shape.Paint(Navy).At(0, .255f, 0).Cylinder(.165f, .08f, .02f, 14);
        shape.Paint(Teal).At(0, .325f, -.005f, -6).Cylinder(.205f, .09f, .035f, 14, .96f);
        // The badge is centred at z = .165, which is the radius of the navy band, so its front
        // half stands out of the band.
        shape.Paint(Gold, Gloss.Metal).At(0, .285f, .165f).Cylinder(.035f, .05f, .01f, 8);
        return body;
    }

    [Figure("jess")]
    private static Proportions Jess(ShapeBuilder shape)
    {
        var body = new Proportions { ShoulderWidth = .26f, HipWidth = .125f };
        Humanoid.Add(shape, body, new(Teal, Cream, 0x3A4A5E, Leather), .92f, .88f);
        shape.On(Part.Chest).Paint(Orange).At(0, .46f, .01f).Cylinder(.165f, .12f, .045f, 12, .85f);
        shape.Paint(Leather).At(-.09f, .21f, .150f, 0, 0, 24).Box(.06f, .40f, .03f, .01f);

        Face(shape, 0xF2C29A, Copper);
        shape.Paint(Copper).At(0, .165f, -.025f).Ball(.158f, .158f, .158f, 12, -.15f);
        foreach (var side in ShapeBuilder.Sides) shape.At(side * .135f, .05f, .02f).Box(.05f, .28f, .13f, .022f);
        shape.At(0, .02f, -.115f, -10).Box(.28f, .38f, .10f, .045f, .9f);
        shape.Paint(Ink).At(0, .235f, -.005f, -8).Cylinder(.168f, .045f, .015f, 14);
        foreach (var side in ShapeBuilder.Sides)
        {
            // A cylinder stands upright by default, and 78 degrees turns its end almost fully
            // forward. The glass is narrower (.042 against .056), so a leather rim shows around
            // it, and its front reaches about z = .189 against .179 for the leather.
            shape.Paint(Leather).At(side * .062f, .245f, .145f, 78).Cylinder(.056f, .07f, .015f, 12);
            shape.Paint(0x7FE8FF, Gloss.Glass).At(side * .062f, .252f, .172f, 78).Cylinder(.042f, .035f, .01f, 12);
        }
        return body;
    }

    [Figure("builder")]
    private static Proportions Builder(ShapeBuilder shape)
    {
        var body = new Proportions { ShoulderWidth = .31f };
        Humanoid.Add(shape, body, new(Orange, 0x5A6B86, 0x4A5568, Leather), 1.08f, 1.08f);
        // Paints nothing yet. It sets the part and the colour for the two straps and the band that
        // crosses them.
        shape.On(Part.Chest).Paint(Cream);
        foreach (var side in ShapeBuilder.Sides) shape.At(side * .12f, .24f, .165f).Box(.055f, .44f, .03f, .01f);
        // Lies .007 further forward than the straps, which are equally thick, so that the surfaces
        // don't coincide where they cross.
        shape.At(0, .14f, .172f).Box(.46f, .05f, .03f, .01f);
        shape.On(Part.Pelvis).Paint(Leather).At(.21f, -.04f, .06f).Box(.12f, .20f, .16f, .03f);

        Face(shape, 0x8E5636, 0x2E1E20);
        shape.Paint(0x2E1E20).At(0, .035f, .075f).Box(.255f, .14f, .17f, .05f);
        shape.Paint(Hazard, Gloss.Enamel).At(0, .215f, -.005f).Ball(.185f, .165f, .20f, 14, -.1f);
        shape.At(0, .215f, .03f).Cylinder(.225f, .03f, .012f, 16);
        shape.At(0, .30f, -.005f).Box(.05f, .13f, .34f, .02f);

        // Comes last because it moves the pen from the head to a forearm. The hand is at
        // -body.Forearm, so the hammer follows if the arm's length changes.
        Hammer(shape.On(PartsBySide.Forearm(-1)), -body.Forearm);
        return body;
    }

    /// <summary>The builder's hammer. It is part of his forearm, because he never puts it down.</summary>
    private static void Hammer(ShapeBuilder shape, float hand)
    {
        // Turned by 90 degrees, the handle lies along z from -.07 to .39. The steel head spans .32
        // to .42 and so encloses the handle's end.
        shape.Paint(Wood).At(0, hand, .16f, 90).Cylinder(.026f, .46f, .01f, 8);
        shape.Paint(Steel, Gloss.Metal).At(0, hand, .37f).Box(.10f, .26f, .10f, .02f);
    }

    private static void Face(ShapeBuilder shape, int skin, int brows)
    {
        // The front of this box is at z = .1325. Eyes and brows reach .140 and .144, so they stand
        // out just enough to be seen; a deeper head would swallow them.
        shape.On(Part.Head).Paint(skin).At(0, .13f, .01f).Box(.245f, .255f, .245f, .07f);
        foreach (var side in ShapeBuilder.Sides)
        {
            shape.Paint(0x2B1A1C).At(side * .058f, .140f, .130f).Box(.038f, .05f, .02f, .005f);
            shape.Paint(brows).At(side * .060f, .186f, .134f, 0, 0, side * 8).Box(.070f, .020f, .02f, .006f);
        }
    }
}
