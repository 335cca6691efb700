using Draskel.Engine.Drawing;

namespace Draskel.Engine;

/// Draws all canvases over the world.
static class CanvasPainter
{
    public static void Draw(Painter paint) { }
}
