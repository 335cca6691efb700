using Draskel.Engine.Figures;

namespace Draskel.Engine;

/// <summary>What a figure can do: layers of states, and the parameters that these states read. It is a JSON file; characterMotion.json explains the
/// fields.</summary>
public sealed record MotionController
{
    private static readonly Dictionary<string, MotionController> All = [];

    private Dictionary<string, int> _places = [];

    /// <summary>The numbers that states read, by their names, with their first values. A switch is such a number, too: 0 is off, 1 is on.</summary>
    public Dictionary<string, float> Parameters { get; init; } = [];

    /// <summary>Switches that are on until the next picture only.</summary>
    public string[] Triggers { get; init; } = [];

    /// <summary>Later layers lie over earlier ones.</summary>
    public MotionLayer[] Layers { get; init; } = [];

    /// <summary>Another controller that this one takes everything from, except for <c>Clips</c>.</summary>
    public string? Like { get; init; }
    public Dictionary<string, string> Clips { get; init; } = [];

    public static MotionController Of(string name)
    {
        // Two threads may need a controller at the same time: one of them reads its file, while the other waits.
        lock (All)
        {
            if (All.TryGetValue(name, out var known)) return known;
            var written = Content.Asset<MotionController>(name);
            try { return All[name] = written.Like is { } like ? Of(like).With(written.Clips) : written.With([]); }
            catch (InvalidDataException e) { throw new InvalidDataException($"{name}.json: {e.Message}", e); }
        }
    }

    /// <summary>Returns this controller with other clips, for example for another weapon.</summary>
    public MotionController With(Dictionary<string, string> clips)
    {
        var result = this with
        {
            _places = [], Layers = [.. Layers.Select(layer => layer with { States = [.. layer.States.Select(state => state with { })] })],
        };
        foreach (var name in Parameters.Keys.Concat(Triggers))
            if (!result._places.TryAdd(name, result._places.Count)) throw new InvalidDataException($"\"{name}\" is there twice.");
        foreach (var layer in result.Layers) layer.Bind(result, clips);
        return result;
    }

    /// <summary>The index at which animators keep the value of a parameter or trigger. -1: there is none of this name.</summary>
    internal int Place(string name) => _places.GetValueOrDefault(name, -1);

    internal int Need(string name) =>
        _places.TryGetValue(name, out var place)
            ? place
            : throw new InvalidDataException($"\"{name}\" is neither a parameter nor a trigger.");

    internal float[] FirstValues() => [.. Parameters.Values, .. Triggers.Select(_ => 0f)];
}

public sealed record MotionLayer
{
    public required string Name { get; init; }
    public BodyPartMask Parts { get; init; } = BodyPartMask.All;
    public required MotionState[] States { get; init; }

    internal int Find(string state) => Array.FindIndex(States, each => each.Name == state);

    internal void Bind(MotionController controller, Dictionary<string, string> clips)
    {
        foreach (var state in States) state.Bind(controller, this, clips);
    }
}
