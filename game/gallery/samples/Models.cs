using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Figures;
using Draskel.Engine.Themes;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Models in the interface: some hang in it, clipped and faded like everything else, others are seen by cameras of their own.</summary>
internal static class Models
{
    private const int Studio = 8;

    private static readonly string[] Things = ["rifle", "pistol", "vest", "grenade", "crown", "box_small"];

    [Scene("look/models")]
    private static Node Build()
    {
        var portrait = new RenderTexture(600, 800);
        return new()
        {
            Photographer(new(50, 0, 0), portrait),
            new UiRect("Screen")
            {
                new Canvas(),
                new Image { Gradient = new(Theme.Room.Top, Theme.Room.Bottom), GradientVertical = true },
                new UiRect("Portrait", At.Middle(-560, 0, 600, 800)) { new RawImage { Texture = portrait } },
                Shelf("Whole", 250, 1, new(1180, 320)),
                Shelf("Clipped and faded", -150, .5f, new(860, 160)),
            },
        };
    }

    private static UiRect Shelf(string name, float y, float alpha, Vector2 size)
    {
        var shelf = new UiRect(name, At.Middle(290, y, size.X, size.Y)) { new Plate(), new FadeGroup { Alpha = alpha } };
        shelf.Clips = alpha < 1;
        for (var i = 0; i < Things.Length; i++) shelf.Add(Hung(Things[i], new((i - 2.5f) * 190, 0, 0), 150));
        return shelf;
    }

    private static Node Hung(string model, Vector3 at, float size)
    {
        var renderer = new Renderer { Mesh = Mesh.Of(model) };
        return new(model)
        {
            LocalPosition = at, LocalEuler = new(12, 70, 0), LocalScale = new(size), Layer = 5,
            Components = { renderer, new Outline { Color = new(255, 197, 61), Renderers = { renderer } } },
        };
    }

    /// <summary>A character, and the camera that draws its portrait into <c>target</c>.</summary>
    private static Node Photographer(Vector3 at, RenderTexture target) => new("Studio")
    {
        LocalPosition = at,
        Children =
        {
            new Node
            {
                Layer = Studio, LocalEuler = new(0, 200, 0), Components =
                {
                    new Renderer { Mesh = Mesh.OfCharacter(new CharacterAppearance { Gender = Gender.Woman, Outfit = "ranger" }) },
                },
            },
            new Node
            {
                LocalPosition = new(0, 1.1f, -4.6f), LocalEuler = new(2, 0, 0),
                Components = { new Camera { FieldOfView = 30, Mask = 1 << Studio, Target = target } },
            },
        },
    };
}
