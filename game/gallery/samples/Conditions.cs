/*
 * Builds a test scene of three rows with six models each, on a landscape under the raid camera.
 * Build hands its nodes to Row, which spaces and turns them. The first two rows come from EachOf,
 * which repeats one mesh in six materials, and the last is written out by hand. Row's spacing is
 * centred for six things, so both sources supply that many.
 */
using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Figures;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Shows models in several conditions: hit, cloaked, fading, tinted, glowing, outlined, and high above the ground.</summary>
internal static class Conditions
{
    [Scene("look/conditions")]
    private static Node Build()
    {
        // These renderers need names because each is used twice: as a component of its node and in
        // the Renderers list of the Outline beside it.
        var usable = new Renderer { Mesh = Mesh.Of("box_crate") };
        var item = new Renderer { Mesh = Mesh.Of("rifle") };
        var hero = new Renderer { Mesh = Mesh.OfCharacter(new CharacterAppearance()) };
        return new()
        {
            Town.RaidCamera(default),
            new Node { new Landscape() },
            Row(2.6f, EachOf(Mesh.OfFigure("gunner"))),
            Row(-.6f, EachOf(Mesh.Of("barrel"))),
            Row(-3.6f, new Node { usable, new Outline { Color = new(255, 197, 61), Renderers = { usable } } },
                new Node { LocalScale = new(2), Components = { item, new Outline { Color = new(166, 77, 255), Renderers = { item } } } },
                new Node { hero, new Outline { Color = new(95, 208, 104), Width = 3, Renderers = { hero } } },
                new Node { new WorldSprite { Sprite = new("icon/skull"), Color = new(255, 90, 82) } },
                new Node { new WorldSprite { Sprite = new("grenade") } },
                new Node
                {
                    LocalPosition = new(0, 10.8f, -2), LocalScale = new(.5f), Components = { new Renderer { Mesh = Mesh.Of("box_drop") } },
                }),
        };
    }

    private static Node Row(float z, params Node[] things)
    {
        var row = new Node { LocalPosition = new(0, 0, z) };
        for (var i = 0; i < things.Length; i++)
        {
            // Six things land at x = -6, -3.6, -1.2, 1.2, 3.6 and 6. The shift is added, so a
            // height or depth set by the caller survives, such as the 10.8 of box_drop, while the
            // angle is overwritten.
            things[i].LocalPosition += new Vector3((i - 2.5f) * 2.4f, 0, 0);
            things[i].LocalEuler = new(0, 160, 0);
            row.Add(things[i]);
        }
        return row;
    }

    private static Node[] EachOf(Mesh mesh)
    {
        // A seventh material would push the row off centre, as the 2.5 in Row is half of 6 - 1.
        Material[] materials =
        [
            new(), new() { Blend = Blend.Unlit }, new() { Blend = Blend.SeeThrough }, new() { Blend = Blend.Transparent, Alpha = .4f },
            new() { ["_BaseColor"] = new(90, 160, 255) }, new() { ["_EmissionColor"] = new(255, 60, 30) },
        ];
        return [.. materials.Select(material => new Node { new Renderer { Mesh = mesh, SharedMaterials = [material] } })];
    }
}
