namespace Draskel.Engine;

/// Draws the frame: previews, shadows, the world, the interface and the debug labels.
static class Picture
{
    public static void Draw() { }
}
