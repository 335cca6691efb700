namespace Draskel.Engine;

public partial class Node
{
    public Node? Parent { get; private set; }

    /// In a template: Children = { new Node("Lid") { … } }.
    public NodeChildren Children => children ??= new(this);
    NodeChildren? children;

    /// Place among its siblings; what lies beyond the end means the end.
    public int Index
    {
        get => Parent?.Children.Items.IndexOf(this) ?? 0;
        set
        {
            if (Parent?.Children.Items is not { } siblings) return;
            siblings.Remove(this);
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
        }
    }

    public void Add(Node child) => child.SetParent(this, keepWorld: false);

    public void SetParent(Node? parent, bool keepWorld = true)
    {
        var (position, rotation) = (Position, Rotation);
        Parent?.Children.Items.Remove(this);
        Parent = parent;
        parent?.Children.Items.Add(this);
        PoseChanged();
        if (keepWorld) (Position, Rotation) = (position, rotation);
    }

    /// Searches include this node and skip inactive ones unless asked.
    public T? Get<T>() where T : class
    {
        foreach (var component in Components.Items) if (component is T found) return found;
        return null;
    }

    public T? InParents<T>() where T : class => Get<T>() ?? Parent?.InParents<T>();

    public T? InChildren<T>(bool inactive = false) where T : class
    {
        if (!inactive && !Active) return null;
        if (Get<T>() is { } found) return found;
        foreach (var child in Children.Items) if (child.InChildren<T>(inactive) is { } below) return below;
        return null;
    }

    public T[] AllInChildren<T>(bool inactive = false) where T : class
    {
        var found = new List<T>();
        Collect(found, inactive);
        return [.. found];
    }

    void Collect<T>(List<T> found, bool inactive)
    {
        if (!inactive && !Active) return;
        foreach (var component in Components.Items) if (component is T one) found.Add(one);
        foreach (var child in Children.Items) child.Collect(found, inactive);
    }
}
