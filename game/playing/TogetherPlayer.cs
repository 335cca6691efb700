using Draskel.Engine;
using Draskel.Engine.Display;

namespace Draskel.Client.Playing;

/// <summary>Plays in one of the two windows of <c>TwoPlayerRun</c>, and reports what happens. <c>who</c>: this player's name and his friend's, and then "leads"
/// if he invites the friend.</summary>
internal sealed class TogetherPlayer
{
    private readonly WindowInput _wanted = new();
    private readonly FriendRobot _companion;
    private readonly Window _window;

    /// <summary>The file for a picture of the last frame. Null: none is wanted.</summary>
    private string? _picture;

    public TogetherPlayer(string who, Window window, TextReader orders, TextWriter news)
    {
        _window = window;

        // Skips the lessons, which would keep the friends from meeting at home.
        Robot.SkipLessons();
        var words = who.Split(' ');
        _companion = new(_wanted, words[0], words[1], leads: words is [_, _, "leads"]);
        _companion.StepReached.Subscribe(null, news.WriteLine);

        // Reads the orders of the program that has started this game. "picture FILE" asks for a picture. When that program ends, so do its orders, and then
        // this game ends, too.
        _ = Task.Run(() =>
        {
            while (orders.ReadLine() is { } order)
                if (order.StartsWith("picture ", StringComparison.Ordinal)) MainThread.Post(() => _picture = order["picture ".Length..]);

            // Asks the main thread to end the program. Ending it from this thread would crash the one that draws.
            MainThread.Post(static () => Device.Quits = true);
        });
    }

    public void Step(WindowInput input)
    {
        _wanted.Window = input.Window;
        _companion.Step();
        input.Mouse = _wanted.Mouse;
        input.LeftButton = _wanted.LeftButton;
        input.Focused = true;
        input.Keys.Clear();
        input.Keys.UnionWith(_wanted.Keys);
        input.Typed.Clear();
        input.Typed.AddRange(_wanted.Typed);
        if (_picture == null) return;
        _window.Save(_picture);
        _picture = null;
    }
}
