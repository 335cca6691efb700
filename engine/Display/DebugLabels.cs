using System.Numerics;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;

namespace Draskel.Engine;

/// <summary>Notes for developers, over everything else. They last for one frame: show them in each <c>OnLateFrame</c>.</summary>
public static class DebugLabels
{
    static readonly TextStyle style = new(Face.Medium, 24);
    static readonly Color background = new(200, 200, 200, 210);
    static readonly List<(Rect Area, string Text)> shown = [];

    /// <summary><c>area</c>: in pixels from the top left. The text may have tags.</summary>
    public static void Show(Rect area, string text) => shown.Add((area, text));

    internal static void Clear() => shown.Clear();

    internal static void Draw(Painter paint)
    {
        if (shown.Count == 0) return;
        paint.Place(Matrix3x2.Identity, isCrisp: true, alpha: 1, clip: null);
        foreach (var (area, text) in shown)
        {
            paint.Fill(area, 0, background);
            paint.Paragraph(style, text, area, Color.Black);
        }
        paint.Unplace();
    }
}
