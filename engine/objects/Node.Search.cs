namespace Draskel.Engine;

// Searches begin with the node itself. Searches downward go through the nodes in the order of the scene, and skip inactive nodes unless `inactive` is true.
public partial class Node
{
    public T? Get<T>() where T : class
    {
        if (_components == null || _isSilent) return null;
        foreach (var component in _components.Items)
            if (component is T found) return found;
        return null;
    }

    public T? InParents<T>() where T : class
    {
        for (var node = this; node != null; node = node.Parent)
            if (node.Get<T>() is { } found) return found;
        return null;
    }

    public T? InChildren<T>(bool inactive = false) where T : class
    {
        if (_isSilent || !_active && !inactive) return null;
        if (Get<T>() is { } own) return own;
        if (_children == null) return null;
        foreach (var child in _children.Items)
            if (child.InChildren<T>(inactive) is { } found) return found;
        return null;
    }

    public T[] AllInChildren<T>(bool inactive = false) where T : class
    {
        using var found = PooledList<T>.Take();
        Collect(found.Items, inactive);
        return [.. found.Items];
    }

    public bool IsBelow(Node other)
    {
        for (var above = Parent; above != null; above = above.Parent)
            if (above == other) return true;
        return false;
    }

    internal void Collect<T>(List<T> found, bool inactive) where T : class
    {
        if (_isSilent || !_active && !inactive) return;
        if (_components != null)
            foreach (var component in _components.Items)
                if (component is T one) found.Add(one);
        if (_children == null) return;
        foreach (var child in _children.Items) child.Collect(found, inactive);
    }

    internal Node? Named(string wanted)
    {
        if (_isSilent || !_active) return null;
        if (_name == wanted) return this;
        if (_children == null) return null;
        foreach (var child in _children.Items)
            if (child.Named(wanted) is { } found) return found;
        return null;
    }
}
