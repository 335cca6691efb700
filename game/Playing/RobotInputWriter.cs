using System.Numerics;
using Draskel.Engine;

namespace Draskel.Client.Playing;

/// <summary>Watches the game in its window, and writes the key presses and mouse moves of a robot player as lines for xdotool. It presses nothing itself. The
/// line "moment NAME" marks something that is seen for the first time, and "out" marks the end.</summary>
sealed class RobotInputWriter
{
    /// <summary>How many seconds something must be seen before its line "moment NAME" is written, so that its animations are over. <c>SecondsOfEnd</c>: the
    /// same for the raid's end.</summary>
    const float SecondsToSettle = .4f, SecondsOfEnd = 3;

    /// <summary>If this word is given instead of a raid's name, the robot does all that players do with items (<c>ItemsRobot</c>).</summary>
    const string ErrandName = "errand";

    /// <summary>If this word is given instead of a raid's name, the robot plays all lessons of a new player.</summary>
    const string LessonsName = "lessons";

    readonly string raid;
    readonly TextWriter advice;
    readonly WindowInput wanted = new();
    readonly Robot robot;
    readonly ItemsRobot? errand;
    readonly BeginnerRobot? newcomer;
    readonly HashSet<Key> held = [];
    readonly Dictionary<string, float> seenFor = [];
    Vector2 mouse;
    bool isPressed;

    public RobotInputWriter(string raid, TextWriter advice)
    {
        (this.raid, this.advice, robot) = (raid, advice, new(wanted));
        if (raid == ErrandName) errand = new(wanted);
        if (raid == LessonsName) newcomer = new(wanted);
        else Robot.SkipLessons();
    }

    public void Step()
    {
        wanted.Window = Device.Window;
        if (errand != null) Follow(errand);
        else if (newcomer != null) Learn(newcomer);
        else Play();
        WriteKeys();
        WriteMouse();
    }

    void Follow(ItemsRobot errand)
    {
        errand.Step();
        Watch(errand.Doing, SecondsToSettle);
        if (errand.IsOver) advice.WriteLine("out");
    }

    void Play()
    {
        Robot.Choose(raid);
        robot.Step();
        var seconds = Watch(robot.Doing, robot.Doing is "extracted" or "dead" ? SecondsOfEnd : SecondsToSettle);
        if (robot.Doing == "extracted" && seconds > SecondsOfEnd) advice.WriteLine("out");
        if (robot.Doing == "dead" && seconds > SecondsOfEnd + 1 && seconds % 1 < .5f) wanted.Keys.Add(Key.Enter);

        // No key is pressed until a new offer has been seen for a moment.
        if (InteractionPrompts.Instance?._contextualActionButton is { Node.ActiveInTree: true } offer
            && Watch($"offer {offer.actionText}", SecondsToSettle) < 2 * SecondsToSettle) wanted.Keys.Clear();
    }

    /// <summary>Plays the lessons. No moment is written while a line of dialogue is still appearing, so that the moment's picture shows the whole
    /// line.</summary>
    void Learn(BeginnerRobot player)
    {
        player.Step();
        if (GameManager.Instance is not { LocalView: not null } game) return;
        if (StoryRun.IsOver(game)) advice.WriteLine("out");
        else if (!BeginnerRobot.IsListening) Watch(StoryRun.StepOf(game), 2 * SecondsToSettle);
    }

    /// <summary>Writes a moment once it has been seen for <c>seconds</c>. Returns how many seconds it has been seen.</summary>
    float Watch(string moment, float seconds)
    {
        var before = seenFor.GetValueOrDefault(moment);
        var now = seenFor[moment] = before + Clock.Delta;
        if (moment.Length > 0 && before <= seconds && now > seconds) advice.WriteLine($"moment {moment}");
        return now;
    }

    void WriteKeys()
    {
        foreach (var key in held.Except(wanted.Keys)) advice.WriteLine($"keyup {NameOf(key)}");
        foreach (var key in wanted.Keys.Except(held)) advice.WriteLine($"keydown {NameOf(key)}");
        held.Clear();
        held.UnionWith(wanted.Keys);
    }

    void WriteMouse()
    {
        if (wanted.Mouse != mouse) advice.WriteLine($"mousemove {(int)wanted.Mouse.X} {(int)(wanted.Window.Y - wanted.Mouse.Y)}");
        if (wanted.LeftButton != isPressed) advice.WriteLine(wanted.LeftButton ? "mousedown 1" : "mouseup 1");
        mouse = wanted.Mouse;
        isPressed = wanted.LeftButton;
    }

    static string NameOf(Key key) => key switch
    {
        Key.Enter => "Return",
        >= Key.A and <= Key.Z => key.ToString().ToLowerInvariant(),
        >= Key.D0 and <= Key.D9 => $"{key - Key.D0}",
        _ => key.ToString(),
    };
}
