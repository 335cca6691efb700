using System.Numerics;

namespace Draskel.Engine;

public partial class Node
{
    private static readonly NodeChildren NoChildren = new(null);

    // The node that contains this one. For a root, it is the scene.
    private Node? _holder;
    private NodeChildren? _children;

    public Node? Parent => _isSilent || _holder is Scene ? null : _holder;

    /// <summary>In a template: Children = { new Node("Lid") }.</summary>
    public NodeChildren Children => _isSilent ? NoChildren : _children ??= new(this);

    /// <summary><c>Children</c> for reading only: most nodes have none, and need no list of them.</summary>
    internal NodeChildren Below => _isSilent || _children == null ? NoChildren : _children;

    /// <summary>Its place among its siblings. Any number beyond the end means the end.</summary>
    public int Index
    {
        get => _isSilent || _holder == null ? 0 : _holder._children!.Items.IndexOf(this);
        set
        {
            if (IsDead || _holder == null) return;
            var siblings = _holder._children!.Items;
            siblings.Remove(this);
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
            _holder.ChildrenChanged();
        }
    }

    /// <summary>The scene that the node stands in.</summary>
    internal Scene? Home => this as Scene ?? _holder?.Home;

    public void Add(Node child) => child.SetParent(this, keepWorld: false);

    public void Add(IEnumerable<Node> all)
    {
        foreach (var child in all) Add(child);
    }

    /// <summary><c>parent</c>: null makes it a root of its scene.</summary>
    public void SetParent(Node? parent, bool keepWorld = true) => MoveTo(parent ?? Home, keepWorld);

    internal void MoveTo(Node? target, bool keepWorld)
    {
        if (IsDead || target is { IsDead: true } || target == _holder) return;
        CheckTarget(target);
        var (position, rotation, size) = keepWorld ? (Position, Rotation, Scale) : default;
        var wasOn = IsPlaced && IsOn;

        var from = _holder;
        _holder = target;
        from?._children!.Items.Remove(this);
        (target?._children ??= new(target!))?.Items.Add(this);
        PoseChanged();
        if (keepWorld)
        {
            (Position, Rotation) = (position, rotation);
            LocalScale = Divided(size, (target?.Scale ?? Vector3.One) * Unit);
        }
        from?.ChildrenChanged();
        target?.ChildrenChanged();
        if (target is not { IsPlaced: true }) return;

        var isNew = !IsPlaced;
        EnterScene();
        if (IsOn && (isNew || !wasOn)) Wake();
        else if (!IsOn && wasOn) Sleep();
    }

    private void CheckTarget(Node? target)
    {
        for (var above = target; above != null; above = above._holder)
            if (above == this) throw new ArgumentException($"\"{Path}\" can't be put below itself.");
        if (IsPlaced && target is not { IsPlaced: true })
            throw new InvalidOperationException($"\"{Path}\" is in a scene: put \"{target}\" there first.");
    }

    private void Drop(Node child)
    {
        _children!.Items.Remove(child);
        ChildrenChanged();
    }

    private void ChildrenChanged()
    {
        ArrangementChanged();
        if (!IsPlaced || IsDead || _components == null) return;
        for (var i = 0; i < _components.Items.Count; i++)
            if (_components.Items[i].IsOn) _components.Items[i].Call(static component => component.OnChildrenChanged());
    }

    /// <summary>Called when a child came, went, moved among its siblings or was switched: layouts must arrange the children again.</summary>
    internal virtual void ArrangementChanged() { }

    private static Vector3 Divided(Vector3 size, Vector3 by) => new(Divided(size.X, by.X), Divided(size.Y, by.Y), Divided(size.Z, by.Z));

    private static float Divided(float size, float by) => by == 0 ? size : size / by;
}
