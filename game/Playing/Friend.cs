using Draskel.Engine;
using Draskel.Engine.Display;

namespace Draskel.Client.Playing;

/// <summary>Plays in one of the two windows of <c>Together</c>, and reports what has happened. <c>who</c>: "NAME FRIEND", then "leads" for the player who invites.</summary>
sealed class Friend
{
    readonly WindowInput wanted = new();
    readonly Companion companion;
    readonly Window window;

    /// <summary>The file for a picture of the last frame. Null: none is wanted.</summary>
    string? picture;

    public Friend(string who, Window window, TextReader orders, TextWriter news)
    {
        this.window = window;

        // Friends meet at home, and lessons lead elsewhere.
        Robot.SkipLessons();
        var words = who.Split(' ');
        companion = new(wanted, words[0], words[1], leads: words is [_, _, "leads"]);
        companion.StepReached.Subscribe(null, news.WriteLine);

        // "picture FILE" asks for a picture. The orders end with the program that gives them, and then this one ends, too.
        _ = Task.Run(() =>
        {
            while (orders.ReadLine() is { } order)
                if (order.StartsWith("picture ", StringComparison.Ordinal)) MainThread.Post(() => picture = order["picture ".Length..]);

            // Ending the program from here would crash the thread that draws.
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
