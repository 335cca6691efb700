using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Drawing;
using Draskel.Engine.Figures;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client.Gallery.Samples;

/// How the story is told. Above, the headquarters: a mission pays, and a lesson shows the next step. Below, a raid.
static class Story
{
    const float Gap = 8, Half = 536, Left = 1144, Right = 1920 - Gap - Left;

    [Scene("look/story")]
    static Node Build()
    {
        RawImage calm = new() { Covers = true }, lesson = new() { Covers = true };
        Node near = Home(Extras.Camera(-1.5f, 2.9f, -6.6f, 11)), far = Home(Extras.Camera(-2.4f, 3.4f, -7, 14)), raid = Raid();
        return new()
        {
            near, far, raid, new Node { new Photographer(raid, (calm, near), (lesson, far)) },
            new UiRect("Screen")
            {
                new Canvas(), new UiRect("Lines", At.Full()) { new Painted(PaintLines) },
                Tile("Calm", At.TopLeft(Left / 2, -Half / 2, Left, Half), calm, Calm()),
                Tile("Lesson", At.TopRight(-Right / 2, -Half / 2, Right, Half), lesson, Lesson()),
                Tile("Raid", At.Bottom(0, Half / 2, 1920, Half), null, Fight()),
            },
        };
    }

    static Node Home(Node camera) => new("Home")
    {
        Active = false,
        Children =
        {
            new Node { new Landscape { Map = "lobby" } }, camera,
            Extras.Person(Extras.Scout, -.85f, -.3f, 148, "rifle"), Extras.Person(Extras.Ranger, .85f, -.6f, 210, "smg"),
        },
    };

    static Node Raid() => new("Raid")
    {
        Active = false,
        Children =
        {
            new Node { new Landscape { Map = "desert" } }, Extras.Camera(-30.7f, 14.1f, 8.1f, 62), Helicopter(new(-26.3f, .09f, 11.9f)),
            Shooter(Extras.Scout, -31, 11.5f, 250, "rifle"), Shooter(Extras.Ranger, -28.7f, 11.2f, 262, "smg"),
            Extras.Person("runner", -34, 11, 80, Poses.Prowl), Extras.Person("gunner", -35.9f, 10.3f, 85, Poses.Aim),
        },
    };

    static Node Shooter(Mesh mesh, float x, float z, float yaw, string weapon)
    {
        var shooter = Extras.Person(mesh, x, z, yaw, weapon, Poses.Aim);
        shooter.Hang(new GroundMark { Shape = MarkShape.Ring, Color = ViewPieces.Ours, Adds = .6f }, size: .62f);
        shooter.Hang(new ParticleEffect { Look = EffectLooks.MuzzleFlash, Loop = true, Duration = .12f, PlayWhenEnabled = true },
            new(0, 1, 1.15f));
        return shooter;
    }

    static Node Helicopter(Vector3 at)
    {
        var helicopter = new Node("Helicopter") { LocalPosition = at, LocalEuler = new(0, -125, 0), LocalScale = new(.8f) };
        helicopter.Model("helicopter");
        helicopter.Model("helicopter_rotor", Vehicles.Hub);
        var zone = new ParticleEffect { Look = EffectLooks.LandingZone, Loop = true, PlayWhenEnabled = true };
        return new("Exit") { helicopter, new Node { LocalPosition = at with { Y = 0 }, Components = { zone } } };
    }

    static UiRect Tile(string name, At at, RawImage? world, UiRect[] parts)
    {
        var tile = new UiRect(name, at) { Clips = true };
        if (world != null) tile.Add(new UiRect("World", At.Full()) { world });
        foreach (var part in parts) tile.Add(part);
        return tile;
    }

    static void PaintLines(Painter paint, Rect area)
    {
        paint.Fill(new(0, Half, area.Width, Gap), 0, Theme.Ink);
        paint.Fill(new(Left, 0, Gap, Half), 0, Theme.Ink);
    }

    static UiRect[] Calm()
    {
        var (done, open) = (new MissionDisplayer(), new MissionDisplayer());
        done.Show("Extract 3 times", progress: 3, goal: 3, reward: 200);
        open.Show("Defeat 25 enemies", progress: 18, goal: 25);
        return
        [
            HomeHud.Level(), done.Dress(At.TopLeft(230, -160, MissionDisplayer.Width, MissionDisplayer.Height)),
            open.Dress(At.TopLeft(230, -160 - MissionDisplayer.Step, MissionDisplayer.Width, MissionDisplayer.Height)),
            new("Coins", At.Full()) { new Painted(PaintReward) },
        ];
    }

    static void PaintReward(Painter paint, Rect area)
    {
        var (age, end) = ((Clock.Time - .45f) % 3, new Vector2(area.Right - 24, 60));
        var arrived = age - CoinFlight.Way;
        var width = Counter.Draw(paint, end, Icon.Coins, Theme.Gold, Counter.Value(24650, 24850, arrived), arrived);
        Counter.Draw(paint, end - new Vector2(width + 24, 0), Icon.Gem, Theme.Gems, 310);
        CoinFlight.Draw(paint, new(380, 160), new(end.X - width + 28, end.Y), age);
    }

    static UiRect[] Lesson()
    {
        var (box, play) = (new DialogueBox(), At.BottomRight(-240, 110, 400, 130));
        return
        [
            Tool("Settings", Icon.Gear, At.TopRight(-230, -56, 120, 82)), Tool("Friends", Icon.Friends, At.TopRight(-90, -56, 120, 82)),
            Tool("Squad", Icon.Users, At.BottomRight(-540, 110, 160, 130)),
            Spotlight.Dark(play),
            new("Play", play) { new Button { Caption = "Play", Lettering = Theme.Display, Style = ButtonStyle.Next } },
            Spotlight.Hand(play, new(104, 8)),
            box.Dress(At.TopRight(-350, -214, DialogueBox.Width, DialogueBox.Height)),
            new("Says") { new Cue(() => box.Say("face/commander", "Commander Hale", "Time for a real raid. Press the big button."), after: .35f) },
        ];
    }

    static UiRect Tool(string name, int icon, At at) => new(name, at) { new Button { Icon = icon, Style = ButtonStyle.Tool } };

    static UiRect[] Fight()
    {
        var (box, popup, tip) = (new DialogueBox(), new MissionUIProgress(), new TutorialTipUI());
        return
        [
            new("Top", At.Full()) { new Painted(PaintTop) },
            box.Dress(At.TopLeft(350, -214, DialogueBox.Width, DialogueBox.Height)),
            popup.Dress(At.Top(0, -226, MissionUIProgress.Width, MissionUIProgress.Height)),
            tip.Dress(At.Bottom(0, 60, 100, TutorialTipUI.Height)),
            new("Says")
            {
                new Cue(() =>
                {
                    box.Say("face/jess", "Jess", "We're down. Board now!");
                    popup.DisplayMissionProgress("Defeat 25 enemies", progress: 13, goal: 25);
                    tip.ShowTutorialTip("Aim and fire: right stick or mouse");
                }),
            },
        ];
    }

    static void PaintTop(Painter paint, Rect area)
    {
        RaidClock.Draw(paint, new(860, area.Y + 12, 200, 48), 277);
        Counter.DrawWide(paint, new(30, area.Y + 22, 240, 44), Icon.Coins, Theme.Gold, 1240);
        Counter.DrawWide(paint, new(30, area.Y + 72, 240, 44), Icon.Box, Theme.Own, 5);
        GoalGauge.Draw(paint, new(680, area.Y + 84, 560, 24), 31, 50, [new(.5f, Icon.Fire), new(1, Icon.Helicopter)]);
    }
}
