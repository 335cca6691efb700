namespace Draskel.Lockstep;

/// <summary>All types that the frames of one game hold. The generator writes one for each project that declares components.</summary>
public abstract class Schema
{
    private ComponentType?[]? _byIndex;

    /// <summary>The game's own component types. The framework's are added to them.</summary>
    protected abstract ComponentType[] GameComponents { get; }

    /// <summary>The size of the game's global values in bytes. 0: the game has none.</summary>
    public abstract int GlobalsSize { get; }

    /// <summary>Reads or writes the game's globals field by field.</summary>
    public abstract void SerializeGlobals(Frame frame, FieldVisitor visitor);

    /// <summary>One more than the highest component index. Some indexes below it are unused.</summary>
    public int ComponentCount => ByIndex.Length;

    /// <summary>All component types, each at its own index. Null: no component has this index.</summary>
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
