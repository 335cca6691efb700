using System.Collections.Concurrent;
using Draskel.Engine.Maps;
using Draskel.Engine.Models;

namespace Draskel.Engine;

/// <summary>The drawn half of a map: ground, houses, props and light. Only one is shown, the last that was switched on.</summary>
public class Landscape : Component
{
    private static readonly ConcurrentDictionary<string, Task<BuiltMap>> Prepared = [];

    private readonly HashSet<string> _openGates = [];
    private Task<BuiltMap>? _coming;

    /// <summary>Name of a map's file. Without one there is only sand.</summary>
    public string Map { get; set; } = "";

    /// <summary>Builds a map ahead, for the next landscape that shows it. Any thread may wait for it.</summary>
    public static Task Prepare(string map) => FrameOutput.Screen == null ? Task.CompletedTask : Prepared.GetOrAdd(map, Build);

    public void OpenGate(string name) => _openGates.Add(name);
    public void ShutGate(string name) => _openGates.Remove(name);

    internal HashSet<string> OpenGates => _openGates;

    /// <summary>The built map. Waits if it isn't built yet. Null: it can't be built, and the log says why.</summary>
    internal BuiltMap? Take()
    {
        try
        {
            return (_coming ?? Build(Map)).GetAwaiter().GetResult();
        }
        catch (Exception e)
        {
            Log.Exception(e, Node);
            return null;
        }
        finally
        {
            _coming = null;
        }
    }

    internal override void SwitchedOn()
    {
        VisibleObjects.Landscapes.Add(this);
        if (FrameOutput.Screen != null) _coming = Prepared.TryRemove(Map, out var ready) ? ready : Build(Map);
    }

    internal override void SwitchedOff() => VisibleObjects.Landscapes.Remove(this);

    private static Task<BuiltMap> Build(string map) => Task.Run(() =>
        new BuiltMap(map == "" ? MapFile.Read(EmptyLandscape.Map) : MapFile.Open(map), new MeshLibrary(FrameOutput.Quality)));
}
