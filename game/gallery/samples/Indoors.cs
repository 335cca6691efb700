using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Figures;

namespace Draskel.Client.Gallery.Samples;

/// <summary>A character walks into a house, whose roof disappears, and out again.</summary>
internal static class Indoors
{
    [Scene("look/indoors")]
    private static Node Build()
    {
        var walker = new Node("Walker") { new Renderer { Mesh = Mesh.OfCharacter(new CharacterAppearance()) }, new Walk() };
        return new()
        {
            new Node { new Landscape { Map = "desert" } },
            new Node { new Camera() },
            new Node
            {
                LocalEuler = new(62, 0, 0), Components =
                {
                    new VirtualCamera { Follow = walker, Offset = new(0, 14.1f, -7.5f), Damping = .5f },
                },
            },
            walker,
        };
    }

    private sealed class Walk : Component
    {
        private static readonly Vector3 House = new(0, 0, 49);

        protected override void OnFrame() => Node.Position = House - new Vector3(0, 0, 4 + 4 * MathF.Cos(Clock.Time));
    }
}
