using System.Numerics;
using Draskel.Engine.Display;
using Draskel.Engine.Figures;
using Draskel.Engine.Props;
using Draskel.Engine.Rendering;
using Draskel.Engine.Shapes;
using Draskel.Engine.Tests.Motion;
using Draskel.Lockstep;

namespace Draskel.Engine.Tests.World;

public sealed class FrameOutputTests : PictureTest
{
    private static readonly Material Red = new() { ["_BaseColor"] = new(255, 30, 30), ["_EmissionColor"] = new(255, 30, 30) };

    private static Renderer Ball(Vector3 at, Material material, int layer = 0) => InScene(new Node
    {
        LocalPosition = at, Layer = layer, Components =
        {
            new Renderer { Mesh = Mesh.Built(shape => shape.Paint(0xFFFFFF).Ball(1)), SharedMaterials = [material] },
        },
    }).Get<Renderer>()!;

    [Fact]
    public void What_stands_at_plus_x_is_drawn_on_the_right() => Draw(still =>
    {
        InScene(Overhead());
        Ball(new(4, 1, 0), Red);
        still.Frame();
        var picture = still.Read();
        Assert.Equal((0, true), (Redness(picture, right: .5f), Redness(picture, left: .5f) > 0));
    });

    /// <summary>Some texts must stay readable, such as the seconds until the helicopter lands, in a crowd of enemies that are hit and fall.</summary>
    [Theory]
    [InlineData(true, 0)]
    [InlineData(true, 1)]   // Only the second line would come upon them.
    [InlineData(false, 0)]
    [InlineData(false, 1)]
    public void Words_that_must_be_readable_are_covered_by_no_others(bool mustBeReadable, int linesAbove) => Draw(still =>
    {
        InScene(Overhead());
        var place = new Vector3(0, 1, 0);
        var countdown = new WorldText { Value = "07:53", Room = mustBeReadable ? new(-60, -20, 120, 40) : default };
        InScene(new Node { LocalPosition = place, Components = { countdown } });
        InScene(new Node { LocalPosition = place, Components = { new WorldText { Value = "Gold", Color = new(255, 0, 0) } } });
        const int scale = 3;
        var number = new FloatingText { Color = new(255, 0, 0), Scale = scale, Offset = new(0, -44 * scale * linesAbove) };
        if (linesAbove > 0) number.Bottom = "24";
        number.Spawn(place, 24);
        still.Frame();
        var picture = still.Read();
        var at = (int)((1 - CameraRig.Game.ToViewport(place).Y) * Height);
        Assert.Equal((true, !mustBeReadable), (HasRed(0, at), HasRed(at - 24, at + 15)));

        bool HasRed(int top, int bottom)
        {
            for (var y = top; y < bottom; y++)
                for (var x = 0; x < Width; x++)
                    if (picture[x, y].R > picture[x, y].G + 100) return true;
            return false;
        }
    });

    /// <summary>The countdown at a landing site moves to the site's other side when a member of the squad stands behind it. Other texts may already be
    /// there.</summary>
    [Fact]
    public void Words_that_must_be_readable_may_come_upon_others_and_cover_them() => Draw(still =>
    {
        InScene(Overhead());
        var countdown = new WorldText { Value = "07:53", Room = new(-60, -20, 120, 40) };
        var words = new Node { LocalPosition = new(-14, 1, 0), Components = { countdown } };
        InScene(words);
        new FloatingText { Color = new(255, 0, 0), Scale = 3 }.Spawn(new Vector3(0, 1, 0), 24);
        still.Frame();
        Assert.NotEqual(0, Redness(still.Read()));
        words.Position = new(0, 1, 0);
        still.Frame();
        still.Frame();
        Assert.Equal(0, Redness(still.Read()));
    });

    /// <summary>The numbers of quick hits must not touch each other: three hits of 8 would read "888", as if one had taken that much.</summary>
    [Fact]
    public void Numbers_of_quick_hits_lie_upon_none_that_are_still_read() => Draw(still =>
    {
        InScene(Overhead());
        var alone = RednessOf(hits: 1);
        Assert.InRange(RednessOf(hits: 6), 5.5 * alone, 6.5 * alone);

        int RednessOf(int hits)
        {
            var number = new FloatingText { Color = new(255, 0, 0), Scale = 3 };
            for (var i = 0; i < hits; i++)
            {
                number.Spawn(new(0, 1, 0), 8);
                still.Frame();
            }
            for (var i = hits; i < 25; i++) still.Frame();
            var seen = Redness(still.Read());
            for (var i = 0; i < 60; i++) still.Frame();
            return seen;
        }
    });

    /// <summary>Materials are swapped for three frames, as when a hit makes a body flash.</summary>
    [Fact]
    public void Materials_that_are_swapped_for_three_frames_are_seen_in_three() => Draw(still =>
    {
        InScene(Overhead());
        Ball(new(0, 1, 0), new()).Node.Add(new Flash());
        bool[] reds = [.. Enumerable.Range(0, 6).Select(_ =>
        {
            still.Frame();
            return Redness(still.Read()) > 0;
        })];
        Assert.Equal([true, true, true, false, false, false], reds);
    });

    private sealed class Flash : Component
    {
        protected override void OnStarted() => Run(Flicker(Node.Get<Renderer>()!));

        private static IEnumerator<Wait> Flicker(Renderer renderer)
        {
            var own = renderer.SharedMaterials;
            renderer.SharedMaterials = [Red];
            for (var i = 0; i < 3; i++) yield return Wait.Frame;
            renderer.SharedMaterials = own;
        }
    }

    [Fact]
    public void Only_a_sun_with_shadows_throws_them() => Draw(still =>
    {
        var sun = new Light();
        InScene(new Node { Overhead(), new Node { new Landscape() }, new Node { sun } });
        Ball(new(0, 1, 0), new());
        still.Frame();
        var shadowed = Darkness(still);
        sun.Shadows = false;
        still.Frame();
        Assert.True(shadowed > Darkness(still) + 200);

        static int Darkness(OffscreenDisplay still) => still.Read().Cast<Color>().Count(color => color.R < 150);
    });

    [Fact]
    public void A_camera_with_a_target_draws_only_its_layers_and_nothing_behind_them() => Draw(still =>
    {
        using var target = new RenderTexture(Width, Height);
        InScene(new Node { LocalPosition = new(0, 1, -8), Components = { new Camera { Target = target, Mask = 1 << 8 } } });
        Ball(new(1.5f, 1, 0), Red, layer: 8);
        Ball(new(-1.5f, 1, 0), Red);
        still.Frame();
        var picture = target.Read();
        Assert.Equal((0, true), (Redness(picture, right: .5f), Redness(picture, left: .5f) > 0));
        Assert.Equal(0, picture[5, 5].A);
    });

    /// <summary>Figures that are filmed for a picture on a screen stand far below the map. They must be as bright as figures near it.</summary>
    [Fact]
    public void Figures_far_below_the_map_are_lit_as_those_near_it_also_without_a_graphics_card() => Draw(still =>
    {
        var usual = FrameOutput.Quality;
        FrameOutput.Quality = Quality.Cheap;
        try
        {
            var near = Brightness(still, -5);
            Assert.InRange(Brightness(still, -1000), .95 * near, 1.2 * near);
        }
        finally
        {
            FrameOutput.Quality = usual;
        }

        static double Brightness(OffscreenDisplay still, float height)
        {
            using var target = new RenderTexture(Width, Height);
            var filming = new Camera { Target = target, Mask = 1 << 8 };
            var camera = InScene(new Node { LocalPosition = new(0, height + 1, -8), Components = { filming } });
            var ball = Ball(new(0, height + 1, 0), new(), layer: 8);
            still.Frame();
            var sum = target.Read().Cast<Color>().Sum(color => (double)color.G);
            ball.Node.Destroy();
            camera.Destroy();
            still.Frame();
            return sum;
        }
    });

    [Fact]
    public void A_snapshot_holds_the_next_picture_of_the_world() => Draw(still =>
    {
        InScene(Overhead());
        var ball = Ball(new(4, 1, 0), Red);
        using var shot = CameraRig.SnapShot(Width, Height);
        still.Frame();
        ball.Node.Destroy();
        still.Frame();
        Assert.Equal((0, true), (Redness(still.Read()), Redness(shot.Read(), left: .5f) > 0));
    });

    /// <summary>The last picture fades out over the next one. Without a graphics card it would take too long to draw it again, so it was stored when the player
    /// pressed a button.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_was_seen_fades_out_over_the_next_picture(bool hasCard) => Draw(still =>
    {
        var usual = FrameOutput.Quality;
        FrameOutput.Quality = hasCard ? Quality.Full : Quality.Cheap;
        try
        {
            InScene(Overhead());
            var ball = Ball(new(0, 1, 0), Red);
            if (!hasCard) new Button().Press(new());
            still.Frame();
            var seen = Redness(still.Read());
            FrameOutput.Dissolve(.25f);
            ball.Node.Destroy();
            int[] left = [.. Enumerable.Range(0, 16).Select(_ =>
            {
                still.Frame();
                return Redness(still.Read());
            })];
            Assert.InRange(left[0], 1, seen - 1);
            Assert.Equal(left.OrderDescending(), left);
            Assert.Equal(0, left[^1]);
        }
        finally
        {
            FrameOutput.Quality = usual;
        }
    });

    /// <summary>The window smooths edges by itself. A scaled or copied picture of the world is drawn elsewhere first, and needs a <c>MultisampledTarget</c> for
    /// that.</summary>
    [Fact]
    public void Edges_lose_their_steps_also_where_the_world_is_drawn_apart() => Draw(still =>
    {
        InScene(Overhead());
        Ball(new(0, 1, 0), Red);
        still.Frame();
        var stepped = Softened(still.Read());
        using var shot = CameraRig.SnapShot(Width, Height);
        still.Frame();
        Assert.InRange(Softened(still.Read()), stepped + 40, int.MaxValue);

        // Counts pixels whose colour is clearly between that of the ball on one side and that of the empty world on the other.
        static int Softened(Color[,] picture)
        {
            var found = 0;
            for (var x = 1; x < Width - 1; x++)
                for (var y = 0; y < Height; y++)
                {
                    int left = Red(x - 1, y), own = Red(x, y), right = Red(x + 1, y);
                    if (own > Math.Min(left, right) + 25 && own < Math.Max(left, right) - 25) found++;
                }
            return found;

            int Red(int x, int y) => picture[x, y].R - picture[x, y].G;
        }
    });

    /// <summary>The goal of a full raid picture: few draw calls, and no garbage while nothing new appears.</summary>
    [Fact]
    public void A_crowd_is_drawn_in_60_calls_and_leaves_no_garbage() => Draw(still =>
    {
        Mesh[] bodies = [.. Enumerable.Range(0, 6).Select(Dummy.Body)],
            things = [.. Enumerable.Range(1, 6).Select(size => Mesh.Built(shape => shape.Paint(0xFFFFFF).Ball(.1f * size)))];
        var root = new Node { Overhead(), new Node { new Landscape() } };
        for (var i = 0; i < 150; i++)
            root.Add(new Node { LocalPosition = Place(i), Components = { new Walker(bodies[i % bodies.Length]) } });
        for (var i = 0; i < 400; i++)
            root.Add(new Node { LocalPosition = Place(i), Components = { new Renderer { Mesh = things[i % things.Length] } } });
        InScene(root);
        for (var i = 0; i < 5; i++) still.Frame();

        Assert.Equal(0, Garbage.Of(() =>
        {
            for (var i = 0; i < 10; i++) still.Frame();
        }));
        Assert.InRange(still.WorldCount.Draws + still.InterfaceDraws, 20, 60);

        static Vector3 Place(int i) => new(ValueNoise.At(i, 1) * 20 - 10, 0, ValueNoise.At(i, 2) * 12 - 6);
    });

    private sealed class Walker(Mesh mesh) : Component
    {
        private Skeleton? _skeleton;

        protected override void OnCreated()
        {
            _skeleton = new(Node, mesh);
            Node.Add(new Renderer { Mesh = mesh, Bones = _skeleton.Bones });
        }

        protected override void OnFrame()
        {
            Node.LocalPosition += Node.Forward * (2 * Clock.Delta);
            _skeleton!.Stand(Gait.Run.After(Clock.Time * 2, Poses.Run, Vector2.UnitY));
        }
    }

    /// <summary>The meshes of characters are freed soon after a raid.</summary>
    [Fact]
    public void Who_was_in_an_earlier_raid_can_be_seen_in_the_next() => Draw(still =>
    {
        for (var raid = 0; raid < 3; raid++)
        {
            Yard.Start(_ => { });
            still.Frame();
            SessionRunner.ShutdownAll();

            var camera = InScene(Overhead());
            var statue = InScene(new Node { new Renderer { Mesh = Mesh.OfCharacter(new() { Outfit = "statue" }) } });
            still.Frame();
            Assert.NotEqual(0, Redness(still.Read()));
            statue.Destroy();
            camera.Destroy();
            for (var i = 0; i < 310; i++) still.Frame();
        }
    });

    /// <summary>A giant stands in front of the player, as when a boss has pushed him against a wall.</summary>
    [Theory]
    [InlineData("statue", false)]
    [InlineData("colossus", true)]
    public void Whom_a_giant_hides_shows_his_shape(string before, bool isSeen) => Draw(still =>
    {
        InScene(Overhead());
        InScene(new Node { new Renderer { Mesh = Mesh.OfCharacter(new() { Outfit = "doll" }), ShinesThrough = true } });
        var giant = new Renderer { Mesh = Mesh.OfCharacter(new() { Outfit = before }) };
        InScene(new Node { LocalPosition = new(0, .5f, 0), Components = { giant } });
        still.Frame();
        Assert.Equal(isSeen, still.Read().Cast<Color>().Any(static color => color.G > color.R + 50));
    });

    /// <summary>A giant in a house once looked out of its roof.</summary>
    [Fact]
    public void A_giant_in_a_house_is_only_seen_without_its_roof() => Draw(still =>
    {
        var maps = Directory.CreateDirectory(Path.Combine(Content.Folder, "maps"));
        const string hut = """{ "size": [60, 60], "biome": "plain", "props": [["hut", 5, 0, 0, [6, 6]]] }""";
        File.WriteAllText(Path.Combine(maps.FullName, "hut.map.json"), hut);
        InScene(new Node { Overhead(), new Node { new Landscape { Map = "hut" } } });
        var body = new Renderer { Mesh = Mesh.OfCharacter(new() { Outfit = "colossus" }) };
        var giant = InScene(new Node { LocalPosition = new(5, 0, 0), Components = { body } });
        still.Frame();
        Assert.Equal(0, Redness(still.Read()));

        giant.Position = new(-5, 0, 0);
        still.Frame();
        Assert.NotEqual(0, Redness(still.Read()));

        giant.Position = new(5, 0, 0);
        CameraRig.Subject = giant;
        for (var i = 0; i < 60; i++) still.Frame();
        Assert.NotEqual(0, Redness(still.Read()));
    });

    [Prop("hut")]
    private static void BuildHut(PropSite site) => site.NewRoof().Paint(0x3050FF).At(0, .5f, 0).Box(6, 1, 6, 0);

    [Outfit("statue")]
    private static Proportions BuildStatue(ShapeBuilder shape, CharacterAppearance look) => Ball(shape, 1, new());

    [Outfit("colossus")]
    private static Proportions BuildColossus(ShapeBuilder shape, CharacterAppearance look) => Ball(shape, 1, new() { Size = 1.5f });

    [Outfit("doll")]
    private static Proportions BuildDoll(ShapeBuilder shape, CharacterAppearance look) => Ball(shape, .2f, new());

    private static Proportions Ball(ShapeBuilder shape, float radius, Proportions body)
    {
        shape.On(Part.Chest).Paint(0xFF1E1E).At(0, 0, 0).Ball(radius);
        return body;
    }
}
