using Draskel.Engine.Drawing;
using Draskel.Engine.Figures;
using Draskel.Engine.Pictures;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The player on the helicopter's rope, against the evening sun. The desert is a picture. The player and the helicopter are models on a stage of their
/// own.</summary>
public sealed class Departure : Component
{
    private const int StageLayer = 7;
    private const float Width = 640, Height = 860;
    private const string Evening = "departure";

    private static readonly Pose Hanging = Poses.Idle with
    {
        HipTurn = new(0, 0, 4), ChestTurn = new(0, 0, -6), HeadTurn = new(-8, 0, 0), RightGrip = 0, LeftGrip = 0,
        RightHand = new(-.10f, 2.02f, .10f), LeftHand = new(.62f, 1.20f, .20f),
        LeftFoot = new(.20f, .05f, .16f), RightFoot = new(-.12f, .14f, -.16f),
    };

    // The picture of the desert. It is a saved file, because only this page shows that view. This command draws it again: "look evening --picture
    // content/pictures/departure.png".
    private readonly FileTexture _evening = new(Evening, 1920, 1080);
    private readonly FadeGroup _fade = new();
    private readonly RawImage _picture = new() { HitTarget = false };
    private Node? _stage, _flying, _rotor;

    public static UiRect Build()
    {
        var departure = new Departure();
        return new("Departure", At.Full())
        {
            departure, departure._fade,
            new UiRect("Evening", At.Full()) { new RawImage { Texture = departure._evening, Covers = true, HitTarget = false } },
            new UiRect("Picture", At.Middle(0, -26, Width, Height)) { departure._picture },
        };
    }

    protected override void OnEnabled()
    {
        PictureFiles.ReadAhead(Evening);
        var pixels = Node.InParents<Canvas>()?.ScaleFactor ?? 1;
        var target = new RenderTexture(Math.Max(1, (int)(Width * pixels)), Math.Max(1, (int)(Height * pixels)));
        _picture.Texture = target;
        var camera = new Camera { FieldOfView = 34.5f, Mask = 1 << StageLayer, Target = target };

        // Far below every map, where the raid's camera never looks.
        _stage = new("Departure") { LocalPosition = new(0, -1000, 0) };
        _stage.Add(_flying = BuildFlight());
        _stage.Add(new Node("Camera") { LocalPosition = new(0, 1.6f, -9), LocalEuler = new(-5, 0, 0), Components = { camera } });
        _stage.SetLayer(StageLayer, withChildren: true);
        Scenes.Add(_stage);
        _fade.Fade(1, MotionTimes.CallOut).From(0f);
    }

    protected override void OnDisabled()
    {
        _stage?.Destroy();
        _picture.Texture?.Dispose();
        _picture.Texture = null;
        _evening.Dispose();
    }

    protected override void OnFrame()
    {
        _flying!.LocalPosition = new(0, .3f + .1f * MathF.Sin(Clock.Time * 1.6f), 0);
        _rotor!.LocalEuler = new(0, Clock.Time * 900 % 360, 0);
    }

    /// <summary>The player's figure, in what he wore in the raid.</summary>
    private static Node BuildPlayer(out Vector3 hand)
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

    private Node BuildFlight()
    {
        var helicopter = new Node("Helicopter") { LocalPosition = new(0, 2.8f, 0), LocalEuler = new(3, 118, 0), LocalScale = new(.44f) };
        helicopter.Model("helicopter");
        _rotor = helicopter.Model("helicopter_rotor", Vehicles.Hub).Node;
        helicopter.Hang(new ParticleEffect { Look = EffectLooks.RotorBlur, Loop = true, PlayWhenEnabled = true }, Vehicles.Hub, 3);
        var player = BuildPlayer(out var hand);
        var rope = new Line { World = false, Points = { hand, new(0, 3, 0) }, Width = .05f, Start = Theme.Ink, End = Theme.Ink };
        return new("Flight") { helicopter, player, rope };
    }
}
