using System.Numerics;
using Draskel.Engine;

namespace Draskel.Client.Playing;

/// <summary>Watches the game in its window, and writes the key presses and mouse moves of a robot player as lines for xdotool. It presses nothing itself. The
/// line "moment NAME" marks something that is seen for the first time, and "out" marks the end.</summary>
internal sealed class RobotInputWriter
{
    /// <summary>How many seconds something must be seen before its line "moment NAME" is written, so that its animations are over. <c>SecondsOfEnd</c>: the
    /// same for the raid's end.</summary>
    private const float SecondsToSettle = .4f, SecondsOfEnd = 3;

    /// <summary>If this word is given instead of a raid's name, the robot does all that players do with items (<c>ItemsRobot</c>).</summary>
    private const string ErrandName = "errand";

    /// <summary>If this word is given instead of a raid's name, the robot plays all lessons of a new player.</summary>
    private const string LessonsName = "lessons";

    private readonly string _raid;
    private readonly TextWriter _advice;
    private readonly WindowInput _wanted = new();
    private readonly Robot _robot;
    private readonly ItemsRobot? _errand;
    private readonly BeginnerRobot? _newcomer;
    private readonly HashSet<Key> _held = [];
    private readonly Dictionary<string, float> _seenFor = [];
    private Vector2 _mouse;
    private bool _isPressed;

    public RobotInputWriter(string raid, TextWriter advice)
    {
        (_raid, _advice, _robot) = (raid, advice, new(_wanted));
        if (raid == ErrandName) _errand = new(_wanted);
        if (raid == LessonsName) _newcomer = new(_wanted);
        else Robot.SkipLessons();
    }

    public void Step()
    {
        _wanted.Window = Device.Window;
        if (_errand != null) Follow(_errand);
        else if (_newcomer != null) Learn(_newcomer);
        else Play();
        WriteKeys();
        WriteMouse();
    }

    private void Follow(ItemsRobot errand)
    {
        errand.Step();
        Watch(errand.Doing, SecondsToSettle);
        if (errand.IsOver) _advice.WriteLine("out");
    }

    private void Play()
    {
        Robot.Choose(_raid);
        _robot.Step();
        var seconds = Watch(_robot.Doing, _robot.Doing is "extracted" or "dead" ? SecondsOfEnd : SecondsToSettle);
        if (_robot.Doing == "extracted" && seconds > SecondsOfEnd) _advice.WriteLine("out");
        if (_robot.Doing == "dead" && seconds > SecondsOfEnd + 1 && seconds % 1 < .5f) _wanted.Keys.Add(Key.Enter);

        // No key is pressed until a new offer has been seen for a moment.
        if (InteractionPrompts.Instance?.ContextualActionButton is { Node.ActiveInTree: true } offer
            && Watch($"offer {offer.ActionText}", SecondsToSettle) < 2 * SecondsToSettle) _wanted.Keys.Clear();
    }

    /// <summary>Plays the lessons. No moment is written while a line of dialogue is still appearing, so that the moment's picture shows the whole
    /// line.</summary>
    private void Learn(BeginnerRobot player)
    {
        player.Step();
        if (GameManager.Instance is not { LocalView: not null } game) return;
        if (StoryRun.IsOver(game)) _advice.WriteLine("out");
        else if (!BeginnerRobot.IsListening) Watch(StoryRun.StepOf(game), 2 * SecondsToSettle);
    }

    /// <summary>Writes a moment once it has been seen for <c>seconds</c>. Returns how many seconds it has been seen.</summary>
    private float Watch(string moment, float seconds)
    {
        var before = _seenFor.GetValueOrDefault(moment);
        var now = _seenFor[moment] = before + Clock.Delta;
        if (moment.Length > 0 && before <= seconds && now > seconds) _advice.WriteLine($"moment {moment}");
        return now;
    }

    private void WriteKeys()
    {
        foreach (var key in _held.Except(_wanted.Keys)) _advice.WriteLine($"keyup {NameOf(key)}");
        foreach (var key in _wanted.Keys.Except(_held)) _advice.WriteLine($"keydown {NameOf(key)}");
        _held.Clear();
        _held.UnionWith(_wanted.Keys);
    }

    private void WriteMouse()
    {
        if (_wanted.Mouse != _mouse) _advice.WriteLine($"mousemove {(int)_wanted.Mouse.X} {(int)(_wanted.Window.Y - _wanted.Mouse.Y)}");
        if (_wanted.LeftButton != _isPressed) _advice.WriteLine(_wanted.LeftButton ? "mousedown 1" : "mouseup 1");
        _mouse = _wanted.Mouse;
        _isPressed = _wanted.LeftButton;
    }

    private static string NameOf(Key key) => key switch
    {
        Key.Enter => "Return",
        >= Key.A and <= Key.Z => key.ToString().ToLowerInvariant(),
        >= Key.D0 and <= Key.D9 => $"{key - Key.D0}",
        _ => key.ToString(),
    };
}
