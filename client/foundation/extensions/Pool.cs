namespace Draskel.Client;

/// <summary>A component that has to be reset before its node is used again.</summary>
public interface IPoolable
{
    void Reset();
}

/// <summary>Reuses nodes that have been switched off, instead of creating new ones. All nodes of a pool come from the same template.</summary>
public sealed class Pool(int size = -1)
{
    private readonly List<Node> _objects = [];

    /// <summary>How many nodes are created before any is reused. -1: nodes are created only when none is free.</summary>
    public int Size { get; set; } = size;

    public Node Spawn(Func<Node> template, Vector3 position, Quaternion rotation, Node? parent = null)
    {
        _objects.RemoveAll(static node => !node.Alive());
        if (_objects.Count >= Size && _objects.Find(static node => !node.ActiveInTree) is { } free)
        {
            (free.Position, free.Rotation) = (position, rotation);
            free.SetParent(parent);
            free.Active = true;
            Reset(free);
            return free;
        }

        var made = template();
        (made.LocalPosition, made.LocalRotation) = (position, rotation);
        Scenes.Add(made);
        if (parent != null) made.SetParent(parent);
        _objects.Add(made);
        return made;
    }

    /// <summary>Spawns a node and gives its component of this type.</summary>
    public T Spawn<T>(Func<Node> template, Vector3 position, Quaternion rotation, Node? parent = null) where T : Component =>
        Spawn(template, position, rotation, parent).Get<T>()!;

    public static void Reset(Node obj) => obj.Get<IPoolable>()?.Reset();

    public void Destroy()
    {
        foreach (var node in _objects) node.Destroy();
        _objects.Clear();
    }
}
