namespace Draskel.Client;

/// Something that must begin anew when it is used again.
public interface IPoolable
{
    void Reset();
}

/// Uses nodes again that have been switched off, instead of making new ones. One pool, one template.
public sealed class Pool(int size = -1)
{
    readonly List<Node> objects = [];

    /// New ones are made until there are so many. -1: only when none is free.
    public int Size { get; set; } = size;

    public Node Spawn(Func<Node> template, Vector3 position, Quaternion rotation, Node? parent = null)
    {
        objects.RemoveAll(static node => !node.Alive());
        if (objects.Count >= Size && objects.Find(static node => !node.ActiveInTree) is { } free)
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
        objects.Add(made);
        return made;
    }

    /// The same, and answers a component of it.
    public T Spawn<T>(Func<Node> template, Vector3 position, Quaternion rotation, Node? parent = null) where T : Component =>
        Spawn(template, position, rotation, parent).Get<T>()!;

    public static void Reset(Node obj) => obj.Get<IPoolable>()?.Reset();

    public void Destroy()
    {
        foreach (var node in objects) node.Destroy();
        objects.Clear();
    }
}
