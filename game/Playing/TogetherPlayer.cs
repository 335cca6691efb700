using Draskel.Engine;
using Draskel.Engine.Display;

namespace Draskel.Client.Playing;

/// <summary>Plays in one of the two windows of <c>TwoPlayerRun</c>, and reports what happens. <c>who</c>: this player's name and his friend's, and then "leads"
/// if he invites the friend.</summary>
sealed class TogetherPlayer
{
    readonly WindowInput wanted = new();
    readonly FriendRobot companion;
    readonly Window window;

    /// <summary>The file for a picture of the last frame. Null: none is wanted.</summary>
    string? picture;

    public TogetherPlayer(string who, Window window, TextReader orders, TextWriter news)
    {
        this.window = window;

        // Skips the lessons, which would keep the friends from meeting at home.
        Robot.SkipLessons();
        var words = who.Split(' ');
        companion = new(wanted, words[0], words[1], leads: words is [_, _, "leads"]);
        companion.StepReached.Subscribe(null, news.WriteLine);

        // Reads the orders of the program that has started this game. "picture FILE" asks for a picture. When that program ends, so do its orders, and then
        // this game ends, too.
        _ = Task.Run(() =>
        {
            while (orders.ReadLine() is { } order)
                if (order.StartsWith("picture ", StringComparison.Ordinal)) MainThread.Post(() => picture = order["picture ".Length..]);

            // Asks the main thread to end the program. Ending it from this thread would crash the one that draws.
            MainThread.Post(static () => Device.Quits = true);
        });
    }

    public void Step(WindowInput input)
    {
        wanted.Window = input.Window;
        companion.Step();
        input.Mouse = wanted.Mouse;
        input.LeftButton = wanted.LeftButton;
        input.Focused = true;
        input.Keys.Clear();
        input.Keys.UnionWith(wanted.Keys);
        input.Typed.Clear();
        input.Typed.AddRange(wanted.Typed);
        if (picture == null) return;
        window.Save(picture);
        picture = null;
    }
}
