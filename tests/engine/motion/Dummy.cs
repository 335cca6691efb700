using Draskel.Engine.Figures;
using Draskel.Engine.Models;
using Draskel.Engine.Shapes;

namespace Draskel.Engine.Tests.Motion;

/// <summary>A body and a gun of plain boxes: the engine brings none.</summary>
internal static class Dummy
{
    public static Mesh Gun => Mesh.Of("dummy_gun");

    /// <summary>Each kind has a mesh of its own.</summary>
    public static Mesh Body(int kind = 0) => Mesh.OfCharacter(new() { Outfit = "dummy", Head = kind });

    [Outfit("dummy")]
    private static Proportions Build(ShapeBuilder shape, CharacterAppearance look)
    {
        foreach (var part in Enum.GetValues<Part>()) shape.On(part).Paint(0xFFFFFF).At(0, 0, 0).Box(.2f, .2f, .2f, .02f);
        return new();
    }

    [Weapon("dummy_gun", Muzzle = .75f)]
    private static void BuildGun(ShapeBuilder shape) => shape.Paint(0xFFFFFF).At(0, 0, .3f).Box(.05f, .05f, .9f, 0);
}
