using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Figures;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client.Gallery.Samples;

/// The headquarters grow: one building is open, one can be built, one has to wait.
static class Buildings
{
    static readonly Pose hammering = Poses.Idle with
    {
        HipTurn = new(0, -8, 0), ChestTurn = new(10, -14, 0), HeadTurn = new(-6, 8, 0), RightGrip = 0, LeftGrip = 0,
        RightHand = new(-.34f, 1.42f, .34f), LeftHand = new(.30f, .98f, .40f),
        LeftFoot = new(.17f, 0, .14f), RightFoot = new(-.18f, 0, -.12f),
    };

    static readonly EffectLook sparks = new Emitter
    {
        Rate = 26, Lifetime = .45f, Speed = 1.6f, Spread = 70, Gravity = 4,
        Shape = ParticleShape.Star, Size = .16f, EndSize = .03f, Color = 0xFFC53D,
    };

    [Scene("look/buildings")]
    static Node Build()
    {
        var builder = Extras.Person("builder", 16.2f, 3.4f, 30, hammering);
        builder.Hang(new ParticleEffect { Look = sparks, Loop = true, PlayWhenEnabled = true }, new(-.1f, 1.5f, .95f));
        return new()
        {
            new Node { new Landscape { Map = "lobby" } }, Extras.Camera(24.5f, 7.3f, -11.6f, 14, yaw: -9, view: 50),
            // No palm opens its crown for those who stand behind it.
            new Node { new Cue(() => CameraRig.Subject = builder) },
            builder, Extras.Person("trader", 9, 4.9f, 200),
            Extras.Person(Extras.Scout, 18.6f, -2.6f, -14, "rifle"), Extras.Person(Extras.Ranger, 20, -1.9f, -32, "smg"),
            Sign(new() { Name = "Shop", Note = "Open", State = BuildingSign.Kind.Open }, 9, 5, 4.1f),
            Sign(new() { Name = "Mission board", Note = "Ready to build", State = BuildingSign.Kind.Ready }, 17, 5, 4.7f),
            Sign(new() { Name = "Skill lab", Note = "Level 8", State = BuildingSign.Kind.Locked }, 25, 6.2f, 4.6f),
            new UiRect("Screen") { new Canvas(), HomeHud.Level(), HomeHud.Money(), Panel() },
        };
    }

    static Node Sign(BuildingSign sign, float x, float z, float height) =>
        new(sign.Name) { LocalPosition = new(x, 0, z), Children = { sign.Dress(height) } };

    static UiRect Panel() => BuildingPanel.Build(
        At.TopRight(-20 - BuildingPanel.Width / 2, -112 - BuildingPanel.Height / 2, BuildingPanel.Width, BuildingPanel.Height),
        "Mission board", "face/jess", "Jess", "Pin your missions here. They pay for the battle pass.",
        [new("Reach level 3", "Level 6", true), new("Open the shop", "Done", true), new("Carry out a key card", "Done", true)],
        new() { Caption = "Build", Icon = Icon.Hammer, Style = ButtonStyle.Next }, close: static () => { });
}
