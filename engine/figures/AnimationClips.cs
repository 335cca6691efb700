namespace Draskel.Engine.Figures;

/// <summary>The movements of figures, read from clips.json.</summary>
public static class AnimationClips
{
    private static readonly Dictionary<string, PoseClip> All =
        Content.Asset<Dictionary<string, Written>>("clips").ToDictionary(clip => clip.Key, clip => clip.Value.Read());

    public static readonly PoseClip Reload = Of("reload"), BruteSlam = Of("bruteSlam");

    public static PoseClip Of(string name) =>
        All.TryGetValue(name, out var clip) ? clip : throw new InvalidDataException($"There is no clip \"{name}\". Add it to clips.json.");

    private sealed record Written
    {
        public required Dictionary<float, string> Keys { get; init; }
        public Dictionary<float, string> Events { get; init; } = [];
        public string? Gait { get; init; }
        public bool OnFours { get; init; }
        public bool Loops { get; init; }
        public bool Turns { get; init; }

        public PoseClip Read() => new([.. Keys.OrderBy(key => key.Key).Select(key => (key.Key, Poses.Of(key.Value)))])
        {
            Events = [.. Events.Select(each => (each.Key, each.Value))], Gait = Gait == null ? null : Figures.Gait.Of(Gait),
            OnFours = OnFours, Loops = Loops, Turns = Turns,
        };
    }
}
