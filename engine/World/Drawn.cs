namespace Draskel.Engine;

/// What is switched on and shows in the world.
static class Drawn
{
    public static readonly List<Renderer> Renderers = [];
    public static readonly List<Outline> Outlines = [];
    public static readonly List<ParticleEffect> Effects = [];
    public static readonly List<IDrawnShape> Shapes = [];
    public static readonly List<Trail> Trails = [];
    public static readonly List<Light> Lights = [];
    public static readonly List<Camera> Cameras = [];
    public static readonly List<Landscape> Landscapes = [];
}

/// Puts itself on the stage in each frame: lines, trails, marks on the ground.
interface IDrawnShape
{
    Node Node { get; }
    void Draw(Rendering.Stage stage);
}
