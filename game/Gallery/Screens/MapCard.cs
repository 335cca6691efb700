using Draskel.Engine.Drawing;

namespace Draskel.Client.Gallery.Screens;

/// One map from above, as large as menus need it.
sealed class MapCard(string picture) : Scene
{
    public override Rect Canvas => new(0, 0, 512, 512);

    public override void Draw(Painter paint, float time) => paint.Picture(picture, Canvas);
}
