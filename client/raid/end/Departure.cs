using Draskel.Engine.Drawing;
using Draskel.Engine.Figures;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// The player on the helicopter's rope, against the evening sun. Sky and desert are painted; the two are models on a stage of their own.
public sealed class Departure : Component
{
    const int StageLayer = 7;
    const float Width = 640, Height = 860, Horizon = 180;

    public static readonly Pose Hanging = Poses.Idle with
    {
        HipTurn = new(0, 0, 4), ChestTurn = new(0, 0, -6), HeadTurn = new(-8, 0, 0), RightGrip = 0, LeftGrip = 0,
        RightHand = new(-.10f, 2.02f, .10f), LeftHand = new(.62f, 1.20f, .20f),
        LeftFoot = new(.20f, .05f, .16f), RightFoot = new(-.12f, .14f, -.16f),
    };

    /// From the top of the screen down to the horizon. Straight from indigo to orange would be brown.
    static readonly Color[] sky =
        [Colors.Hex(0x1F2250), Colors.Hex(0x4A3560), Colors.Hex(0xA8566A), Colors.Hex(0xF58A5E), Colors.Hex(0xFFA868)];

    /// From the middle of the horizon, the furthest first.
    static readonly (float X, float Width, float Height, int Rgb)[] mesas =
    [
        (-330, 230, 150, 0xDD8468), (345, 260, 165, 0xDD8468), (-700, 420, 300, 0xC9694F), (720, 440, 320, 0xC9694F),
        (-1010, 420, 390, 0xB04A33), (1030, 420, 410, 0xB04A33),
    ];

    readonly Group fade = new();
    readonly RawImage picture = new() { HitTarget = false };
    Node? stage, flying, rotor;

    public static UiRect Build()
    {
        var departure = new Departure();
        return new("Departure", At.Full())
        {
            departure, departure.fade, HudParts.Drawing(PaintEvening),
            new UiRect("Picture", At.Middle(0, -26, Width, Height)) { departure.picture },
        };
    }

    protected override void OnEnabled()
    {
        var pixels = Node.InParents<Canvas>()?.ScaleFactor ?? 1;
        var target = new RenderTexture(Math.Max(1, (int)(Width * pixels)), Math.Max(1, (int)(Height * pixels)));
        picture.Texture = target;
        var camera = new Camera { FieldOfView = 34.5f, Mask = 1 << StageLayer, Target = target };

        // Far below every map, where the raid's camera never looks.
        stage = new("Departure") { LocalPosition = new(0, -1000, 0) };
        stage.Add(flying = BuildFlight());
        stage.Add(new Node("Camera") { LocalPosition = new(0, 1.6f, -9), LocalEuler = new(-5, 0, 0), Components = { camera } });
        stage.SetLayer(StageLayer, withChildren: true);
        Scenes.Add(stage);
        fade.Fade(1, Motion.CallOut).From(0f);
    }

    protected override void OnDisabled()
    {
        stage?.Destroy();
        picture.Texture?.Dispose();
        picture.Texture = null;
    }

    protected override void OnFrame()
    {
        flying!.LocalPosition = new(0, .3f + .1f * MathF.Sin(Clock.Time * 1.6f), 0);
        rotor!.LocalEuler = new(0, Clock.Time * 900 % 360, 0);
    }

    /// In what he wore in the raid.
    static Node BuildPlayer(out Vector3 hand)
    {
        var worn = GameManager.Instance?.GetPlayerView(Q.Me)?.CharacterView.SkinnedMeshRenderer.Mesh;
        var mesh = worn ?? Mesh.OfCharacter(new());
        var player = new Node("Player") { LocalEuler = new(0, 168, 0) };
        var skeleton = new Skeleton(player, mesh);
        skeleton.Stand(Hanging);
        player.Add(new Renderer { Mesh = mesh, Bones = skeleton.Bones });
        hand = skeleton.End(IKGoal.RightHand).Position;
        return player;
    }

    Node BuildFlight()
    {
        var helicopter = new Node("Helicopter") { LocalPosition = new(0, 2.8f, 0), LocalEuler = new(3, 118, 0), LocalScale = new(.44f) };
        helicopter.Model("helicopter");
        rotor = helicopter.Model("helicopter_rotor", Vehicles.Hub).Node;
        helicopter.Hang(new ParticleEffect { Look = EffectLooks.RotorBlur, Loop = true, PlayWhenEnabled = true }, Vehicles.Hub, 3);
        var player = BuildPlayer(out var hand);
        var rope = new Line { World = false, Points = { hand, new(0, 3, 0) }, Width = .05f, Start = Theme.Ink, End = Theme.Ink };
        return new("Flight") { helicopter, player, rope };
    }

    static void PaintEvening(Painter paint, Rect area)
    {
        var middle = area.Centre + new Vector2(0, Horizon);
        var band = (middle.Y - area.Y) / (sky.Length - 1);
        for (var i = 1; i < sky.Length; i++)
            paint.Fill(new(area.X, area.Y + (i - 1) * band, area.Width, band + 1), 0, new Ramp(sky[i - 1], sky[i]));

        var sun = middle - new Vector2(0, 120);
        paint.Blur(Rect.Around(sun, 460), 230, 200, Colors.Hex(0xFFB45E, .9f));
        paint.Disc(sun, 178, Colors.Hex(0xFFE9B0));
        foreach (var (x, width, height, rgb) in mesas)
        {
            var (rock, foot) = (Colors.Hex(rgb), middle + new Vector2(x, 0));
            paint.Fill(Rect.Around(foot, width * .8f, 2 * height), 18, new Ramp(rock.Lighter(.1f), rock.Darker(.1f)));
            paint.Fill(Rect.Around(foot, width, 1.1f * height), 14, new Ramp(rock, rock.Darker(.2f)));
        }
        paint.Fill(new(area.X, middle.Y, area.Width, area.Bottom - middle.Y), 0, new Ramp(Colors.Hex(0xE89468), Colors.Hex(0x9A6248)));
        paint.Blur(Rect.Around(middle + new Vector2(0, 40), 420, 16), 8, 30, Colors.Hex(0xFFD9A0, .6f));
    }
}
