using System.Collections;

namespace Draskel.Engine;

/// <summary>A thing in the scene: a name, a pose, components and children. It is built first, in any order, and comes to life when it is put into a scene.</summary>
public partial class Node(string name = "") : IEnumerable
{
    private static readonly NodeComponents NoComponents = new(null);

    private string _name = name, _tag = "";
    private int _layer;
    private bool _active = true;
    private NodeComponents? _components;

    public string Name { get => _isSilent ? "" : _name; set => _name = value; }
    public string Tag { get => _isSilent ? "" : _tag; set => _tag = value; }
    public int Layer { get => _isSilent ? 0 : _layer; set => _layer = value; }

    /// <summary>Whether the node itself is switched on. <c>ActiveInTree</c> also asks whether all nodes above it are. If they are, changing <c>Active</c>
    /// enables or disables the components of this node and of the active nodes below it, before the setter returns. Components that have never been active are
    /// created first.</summary>
    public bool Active
    {
        get => _active && !_isSilent;
        set
        {
            if (IsDead || value == _active) return;
            _active = value;
            _holder?.ArrangementChanged();
            if (!IsPlaced || _holder is { IsOn: false }) return;
            if (value) Wake();
            else Sleep();
        }
    }

    public bool ActiveInTree => !_isSilent && IsOn;

    /// <summary>In a template: Components = { new Renderer { Mesh = door } }.</summary>
    public NodeComponents Components => _isSilent ? NoComponents : _components ??= new(this);

    /// <summary>Adds a component, also in collection initialisers such as <c>new Column { new Title("Stash"), new ItemGrid() }</c>.</summary>
    public void Add(Component component)
    {
        if (IsDead) return;
        if (component.Node != null!)
            throw new ArgumentException($"This {component.GetType().Name} already belongs to \"{component.Node.Path}\".");
        component.Node = this;
        (_components ??= new(this)).Items.Add(component);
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
        _components!.Items.Remove(component);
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
