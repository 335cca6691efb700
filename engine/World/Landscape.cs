using Draskel.Engine.Maps;
using Draskel.Engine.Models;

namespace Draskel.Engine;

/// The drawn half of a map: ground, houses, props and light. Only one is shown, the last that was switched on.
public class Landscape : Component
{
    const string Sand = """{ "size": [60, 60], "biome": "desert" }""";

    readonly HashSet<string> openGates = [];
    Task<BuiltMap>? coming;

    /// Name of a map's file. Without one there is only sand.
    public string Map { get; set; } = "";

    public void OpenGate(string name) => openGates.Add(name);

    internal HashSet<string> OpenGates => openGates;

    /// Waits if it isn't built yet.
    internal BuiltMap Take()
    {
        Build();
        var built = coming!.Result;
        coming = null;
        return built;
    }

    internal override void SwitchedOn()
    {
        Drawn.Landscapes.Add(this);
        if (Picture.Screen != null) Build();
    }

    internal override void SwitchedOff() => Drawn.Landscapes.Remove(this);

    void Build() => coming ??= Task.Run(() =>
        new BuiltMap(Map == "" ? MapFile.Read(Sand) : MapFile.Open(Map), new MeshLibrary(Picture.Quality)));
}
