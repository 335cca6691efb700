namespace Draskel.Engine;

/// <summary>What is switched on and shows in the world.</summary>
internal static class VisibleObjects
{
    public static readonly List<Renderer> Renderers = [];
    public static readonly List<Outline> Outlines = [];
    public static readonly List<ParticleEffect> Effects = [];
    public static readonly List<DrawnShape> Shapes = [];
    public static readonly List<Trail> Trails = [];
    public static readonly List<Light> Lights = [];
    public static readonly List<Camera> Cameras = [];
    public static readonly List<Landscape> Landscapes = [];
}
