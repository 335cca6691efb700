using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Figures;

namespace Draskel.Client.Gallery.Samples;

/// What can happen to a model: hit, cloaked, fading, glowing, outlined, from above.
static class Conditions
{
    [Scene("look/conditions")]
    static Node Build()
    {
        var usable = new Renderer { Mesh = Mesh.Of("box_crate") };
        var item = new Renderer { Mesh = Mesh.Of("rifle") };
        var hero = new Renderer { Mesh = Mesh.OfCharacter(new Look()) };
        return new()
        {
            Town.RaidCamera(default),
            new Node { new Landscape() },
            Row(2.6f, Figure("gunner", new()), Figure("gunner", new() { Blend = Blend.Unlit }),
                Figure("gunner", new() { Blend = Blend.SeeThrough }),
                Figure("gunner", new() { Blend = Blend.Transparent, Alpha = .4f }),
                Figure("gunner", Tinted(90, 160, 255)), Figure("gunner", Glowing(255, 60, 30))),
            Row(-.6f, Thing("barrel", new()), Thing("barrel", new() { Blend = Blend.Unlit }),
                Thing("barrel", new() { Blend = Blend.SeeThrough }),
                Thing("barrel", new() { Blend = Blend.Transparent, Alpha = .4f }),
                Thing("barrel", Tinted(90, 160, 255)), Thing("barrel", Glowing(255, 60, 30))),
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

    static Node Row(float z, params Node[] things)
    {
        var row = new Node { LocalPosition = new(0, 0, z) };
        for (var i = 0; i < things.Length; i++)
        {
            things[i].LocalPosition += new Vector3((i - 2.5f) * 2.4f, 0, 0);
            things[i].LocalEuler = new(0, 160, 0);
            row.Add(things[i]);
        }
        return row;
    }

    static Node Figure(string kind, Material material) =>
        new() { new Renderer { Mesh = Mesh.OfFigure(kind), SharedMaterials = [material] } };

    static Node Thing(string model, Material material) => new() { new Renderer { Mesh = Mesh.Of(model), SharedMaterials = [material] } };

    static Material Tinted(byte red, byte green, byte blue) => new() { ["_BaseColor"] = new(red, green, blue) };

    static Material Glowing(byte red, byte green, byte blue) => new() { ["_EmissionColor"] = new(red, green, blue) };
}
