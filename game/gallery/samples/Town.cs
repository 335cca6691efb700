using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Figures;

namespace Draskel.Client.Gallery.Samples;

/// <summary>A small town in the evening sun, with 150 boxes: the scenery of a raid alone.</summary>
internal static class Town
{
    [Scene("look/town")]
    private static Node Build() => new()
    {
        new Node("Ground") { new Landscape { Map = "desert" } },
        RaidCamera(new(4, 0, 4)),
        new Node("Man")
        {
            LocalPosition = new(4, 0, 4), LocalEuler = new(0, 160, 0),
            Components = { new Renderer { Mesh = Mesh.OfCharacter(new CharacterAppearance()) } },
        },
        Boxes(150),
    };

    /// <summary>A camera that shows a place as players see it in a raid.</summary>
    public static Node RaidCamera(Vector3 at) => new("Camera")
    {
        LocalPosition = at + new Vector3(0, 14.1f, -7.5f), LocalEuler = new(62, 0, 0), Components = { new Camera() },
    };

    private static Node Boxes(int count)
    {
        var boxes = new Node("Boxes");
        for (var i = 0; i < count; i++)
            boxes.Add(new Node("Box")
            {
                LocalPosition = new(i % 15 * 1.3f - 5, 0, i / 15 * 1.3f - 1), LocalEuler = new(0, i * 17, 0), LocalScale = new(.5f),
                Components = { new Renderer { Mesh = Mesh.Of("wooden_crate") } },
            });
        return boxes;
    }
}
