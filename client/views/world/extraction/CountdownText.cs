using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>A word in the world, or a title over seconds and hundredths. The digits change in every frame, so no string is made of them.</summary>
public sealed class CountdownText : WorldText
{
    static readonly TextStyle title = Theme.Label with { Size = 38 }, large = Theme.Display, small = large with { Size = large.Size / 2 };

    /// <summary>How high capitals are for each unit of a text's size. Text is placed by their middle.</summary>
    const float Capitals = .711f;

    /// <summary>Null: it shows a word in place of a countdown.</summary>
    public float? Seconds { get; private set; }

    public CountdownText() => (Style, Room) = (title, new(-240, -80, 480, 120));

    /// <summary>7.538 seconds are 07:53.</summary>
    public static (int Whole, int Hundredths) Digits(float seconds) => ((int)seconds, (int)(seconds % 1 * 100));

    public void Show(string word) => (Value, Seconds) = (word, null);
    public void Count(string heading, float seconds) => (Value, Seconds) = (heading, MathF.Max(0, seconds));

    protected override void Paint(Painter paint, Rect area)
    {
        var at = area.Centre;
        if (Seconds is not { } seconds)
        {
            paint.Text(large, Value, at, Tint, Draskel.Engine.Lettering.Align.Centre);
            return;
        }

        // Both halves keep to the colon. Otherwise, the line would tremble with the width of its digits.
        var (whole, hundredths) = Digits(seconds);
        paint.Text(title, Value, at - new Vector2(0, 50), Tint, Draskel.Engine.Lettering.Align.Centre);
        paint.Text(large, $"{whole:D2}:", at + new Vector2(8, 0), Tint, Draskel.Engine.Lettering.Align.Right);

        // Hundredths as large as the seconds would be read as seconds, and the seconds as minutes.
        paint.Text(small, $"{hundredths:D2}", at + new Vector2(8, Capitals * (large.Size - small.Size) / 2), Tint);
    }
}
