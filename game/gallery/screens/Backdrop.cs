using Draskel.Client.Gallery.Worlds;
using Draskel.Engine.Drawing;
using Draskel.Engine.Models;
using Draskel.Engine.Rendering;

namespace Draskel.Client.Gallery.Screens;

/// <summary>The picture behind the logo while the game loads. The game itself shows a saved copy of it, content/pictures/evening.png.</summary>
internal class Backdrop : Scene
{
    public override World OpenWorld(Stage stage, MeshLibrary meshes) => new Waiting(stage, meshes);

    public override void Draw(Painter paint, float time)
    {
        var night = Colors.Hex(0x1B1430);
        paint.Fill(new Rect(0, 880, 1920, 200), 0, new Ramp(night.Fade(0), night.Fade(.95f)));
    }
}
