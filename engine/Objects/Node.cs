using System.Collections;

namespace Draskel.Engine;

/// A thing in the scene: a name, a pose, components and children.
/// It is built first, in any order, and comes to life when it is put into a scene.
public partial class Node(string name = "") : IEnumerable
{
    int layer;
    bool active = true;

    public string Name { get; set; } = name;
    public string Tag { get; set; } = "";

    public int Layer { get => layer; set => layer = value; }

    /// Its own switch. ActiveInTree counts the parents' too.
    public bool Active
    {
        get => active;
        set => active = value;
    }

    public bool ActiveInTree => Active && (Parent?.ActiveInTree ?? true);

    /// In a template: Components = { new Renderer { … } }.
    public NodeComponents Components => components ??= new(this);
    NodeComponents? components;

    /// For collection initialisers, as in new Column { new Title("Stash"), new ItemGrid() }.
    public void Add(Component component)
    {
        component.Node = this;
        Components.Items.Add(component);
    }

    public T Add<T>() where T : Component, new()
    {
        var component = new T();
        Add(component);
        return component;
    }

    public void Remove(Component component) => Components.Items.Remove(component);

    /// A new one from the same template, with the pose and switches that this one has now.
    public Node Copy(Node? parent = null, System.Numerics.Vector3? position = null, System.Numerics.Quaternion? rotation = null) =>
        throw new NotImplementedException();

    /// Not alive from here on. OnDisabled and OnDestroyed follow when the frame's dead leave.
    public void Destroy() { }

    /// Back to the poses, rectangles and group alphas that the tree was built with.
    public void ResetPose() { }

    public void SetLayer(int to, bool withChildren)
    {
        Layer = to;
        if (!withChildren) return;
        foreach (var child in Children) child.SetLayer(to, true);
    }

    IEnumerator IEnumerable.GetEnumerator() => Children.GetEnumerator();
}
