namespace Draskel.Lockstep;

/// All types that the frames of one game hold. The generator writes one for each project that declares components.
public abstract class Schema
{
    private ComponentType?[]? _byIndex;

    /// The game's own component types. The framework's are added to them.
    protected abstract ComponentType[] GameComponents { get; }

    /// Bytes of the game's globals, zero without any.
    public abstract int GlobalsSize { get; }

    /// Reads or writes the game's globals field by field.
    public abstract void SerializeGlobals(Frame frame, FrameSerializer serializer);

    /// The number of type indexes, unused ones included.
    public int ComponentCount => ByIndex.Length;

    /// A component's type by its index. Null: the framework leaves this number free.
    public ReadOnlySpan<ComponentType?> Components => ByIndex;

    public ComponentType? Find(string name) => Array.Find(ByIndex, type => type?.Name == name);

    private ComponentType?[] ByIndex => _byIndex ??= Sort();

    private ComponentType?[] Sort()
    {
        ComponentType[] all = [.. LockstepSchema.FrameworkComponents, .. GameComponents];
        var sorted = new ComponentType?[all.Max(type => type.Index) + 1];
        foreach (var type in all)
        {
            if (sorted[type.Index] is { } other)
                throw new InvalidOperationException($"{type.Name} and {other.Name} share index {type.Index}.");
            sorted[type.Index] = type;
        }

        return sorted;
    }
}
