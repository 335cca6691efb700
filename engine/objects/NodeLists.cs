using System.Collections;

namespace Draskel.Engine;

/// <summary>A node's children, in the order of drawing.</summary>
public sealed class NodeChildren(Node? parent) : IReadOnlyList<Node>
{
    internal readonly List<Node> Items = [];

    public int Count => Items.Count;
    public Node this[int index] => Items[index];

    public void Add(Node child) => parent?.Add(child);

    public List<Node>.Enumerator GetEnumerator() => Items.GetEnumerator();
    IEnumerator<Node> IEnumerable<Node>.GetEnumerator() => Items.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => Items.GetEnumerator();
}

/// <summary>A node's components, in the order in which they were added.</summary>
public sealed class NodeComponents(Node? node) : IReadOnlyList<Component>
{
    internal readonly List<Component> Items = [];

    public int Count => Items.Count;
    public Component this[int index] => Items[index];

    public void Add(Component component) => node?.Add(component);

    public List<Component>.Enumerator GetEnumerator() => Items.GetEnumerator();
    IEnumerator<Component> IEnumerable<Component>.GetEnumerator() => Items.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => Items.GetEnumerator();
}
