using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client.Gallery.Screens;

/// <summary>One item or device as the interface shows it, only larger.</summary>
internal sealed class ModelCard(string id) : Scene
{
    public override Rect Canvas => new(0, 0, 900, 900);

    public override void Draw(Painter paint, float time)
    {
        paint.Fill(Canvas, 0, new Ramp(Theme.Second, Theme.Raised));
        paint.Picture(id, Canvas.Inset(40));
    }
}
