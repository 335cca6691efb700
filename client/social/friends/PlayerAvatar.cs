using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>A player's picture in a list, with a dot that shows whether he is online.</summary>
internal static class PlayerAvatar
{
    public static void Draw(Painter paint, Vector2 centre, bool isThere)
    {
        var color = isThere ? Theme.Good : Theme.Line.Lighter(.2f);
        paint.Disc(centre, 34, new Ramp(Theme.Raised.Lighter(.12f), Theme.Raised));
        paint.Ring(centre, 34, Theme.Border, color.Fade(isThere ? 1 : .6f));
        paint.Icon(Icon.Person, Theme.MediumIcon, centre, isThere ? Theme.Text : Theme.Muted);
        paint.Disc(centre + new Vector2(25, 25), 11, Theme.Panel.Bottom);
        paint.Disc(centre + new Vector2(25, 25), 8, color);
    }
}
