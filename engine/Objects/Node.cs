using System.Collections;

namespace Draskel.Engine;

/// <summary>A thing in the scene: a name, a pose, components and children. It is built first, in any order, and comes to life when it is put into a scene.</summary>
public partial class Node(string name = "") : IEnumerable
{
    static readonly NodeComponents NoComponents = new(null);

    string name = name, tag = "";
    int layer;
    bool active = true;
    NodeComponents? components;

    public string Name { get => isSilent ? "" : name; set => name = value; }
    public string Tag { get => isSilent ? "" : tag; set => tag = value; }
    public int Layer { get => isSilent ? 0 : layer; set => layer = value; }

    /// <summary>Whether the node itself is switched on. <c>ActiveInTree</c> also asks whether all nodes above it are. If they are, changing <c>Active</c>
    /// enables or disables the components of this node and of the active nodes below it, before the setter returns. Components that have never been active are
    /// created first.</summary>
    public bool Active
    {
        get => active && !isSilent;
        set
        {
            if (IsDead || value == active) return;
            active = value;
            holder?.ArrangementChanged();
            if (!IsPlaced || holder is { IsOn: false }) return;
            if (value) Wake();
            else Sleep();
        }
    }

    public bool ActiveInTree => !isSilent && IsOn;

    /// <summary>In a template: Components = { new Renderer { Mesh = door } }.</summary>
    public NodeComponents Components => isSilent ? NoComponents : components ??= new(this);

    /// <summary>Adds a component, also in collection initialisers such as <c>new Column { new Title("Stash"), new ItemGrid() }</c>.</summary>
    public void Add(Component component)
    {
        if (IsDead) return;
        if (component.Node != null!)
            throw new ArgumentException($"This {component.GetType().Name} already belongs to \"{component.Node.Path}\".");
        component.Node = this;
        (components ??= new(this)).Items.Add(component);
        if (!IsPlaced) return;
        component.RememberPose();
        if (IsOn) component.Wake();
    }

    public T Add<T>() where T : Component, new()
    {
        var component = new T();
        Add(component);
        return component;
    }

    /// <summary>Destroys this component only. Its last hooks run in the next <c>DestroyQueue.Bury</c>, usually in the same frame.</summary>
    public void Remove(Component component)
    {
        if (component.IsDead || component.Node != this) return;
        component.Die();
        components!.Items.Remove(component);
        if (IsPlaced) DestroyQueue.Add(component);
    }

    public void SetLayer(int to, bool withChildren)
    {
        Layer = to;
        if (!withChildren) return;
        foreach (var child in Children) child.SetLayer(to, true);
    }

    public override string ToString() => Path;

    IEnumerator IEnumerable.GetEnumerator() => Children.GetEnumerator();
}
