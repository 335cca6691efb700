using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>A text in the world: a single word, or a title above a countdown of seconds and hundredths. The countdown's digits change in every frame, so they
/// aren't kept as a string.</summary>
public sealed class CountdownText : WorldText
{
    private static readonly TextStyle Title = Theme.Label with { Size = 38 }, Large = Theme.Display, Small = Large with { Size = Large.Size / 2 };

    /// <summary>How high capital letters are, as a share of the text's size. The painter places text by the middle of its capitals.</summary>
    private const float Capitals = .711f;

    /// <summary>The time that is shown. Null: the text is a single word.</summary>
    public float? Seconds { get; private set; }

    public CountdownText() => (Style, Room) = (Title, new(-240, -80, 480, 120));

    /// <summary>The two numbers of the countdown: 7.538 seconds are 7 and 53.</summary>
    public static (int Whole, int Hundredths) Digits(float seconds) => ((int)seconds, (int)(seconds % 1 * 100));

    public void Show(string word) => (Value, Seconds) = (word, null);
    public void Count(string heading, float seconds) => (Value, Seconds) = (heading, MathF.Max(0, seconds));

    protected override void Paint(Painter paint, Rect area)
    {
        var at = area.Centre;
        if (Seconds is not { } seconds)
        {
            paint.Text(Large, Value, at, Tint, Draskel.Engine.Lettering.Align.Centre);
            return;
        }

        // Seconds and hundredths are aligned to their common edge. Otherwise, the text would tremble as the width of its digits changes.
        var (whole, hundredths) = Digits(seconds);
        paint.Text(Title, Value, at - new Vector2(0, 50), Tint, Draskel.Engine.Lettering.Align.Centre);
        paint.Text(Large, $"{whole:D2}", at + new Vector2(8, 0), Tint, Draskel.Engine.Lettering.Align.Right);

        // The hundredths and their colon are smaller. In the same size, players would read "07:53" as minutes and seconds, like on the raid's clock.
        paint.Text(Small, $":{hundredths:D2}", at + new Vector2(8, Capitals * (Large.Size - Small.Size) / 2), Tint);
    }
}
