using System.Numerics;

namespace Draskel.Engine;

public partial class Node
{
    static readonly NodeChildren NoChildren = new(null);

    // The node that contains this one. For a root, it is the scene.
    Node? holder;
    NodeChildren? children;

    public Node? Parent => isSilent || holder is Scene ? null : holder;

    /// <summary>In a template: Children = { new Node("Lid") }.</summary>
    public NodeChildren Children => isSilent ? NoChildren : children ??= new(this);

    /// <summary><c>Children</c> for reading only: most nodes have none, and need no list of them.</summary>
    internal NodeChildren Below => isSilent || children == null ? NoChildren : children;

    /// <summary>Its place among its siblings. Any number beyond the end means the end.</summary>
    public int Index
    {
        get => isSilent || holder == null ? 0 : holder.children!.Items.IndexOf(this);
        set
        {
            if (IsDead || holder == null) return;
            var siblings = holder.children!.Items;
            siblings.Remove(this);
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
            holder.ChildrenChanged();
        }
    }

    /// <summary>The scene that the node stands in.</summary>
    internal Scene? Home => this as Scene ?? holder?.Home;

    public void Add(Node child) => child.SetParent(this, keepWorld: false);

    public void Add(IEnumerable<Node> all)
    {
        foreach (var child in all) Add(child);
    }

    /// <summary><c>parent</c>: null makes it a root of its scene.</summary>
    public void SetParent(Node? parent, bool keepWorld = true) => MoveTo(parent ?? Home, keepWorld);

    internal void MoveTo(Node? target, bool keepWorld)
    {
        if (IsDead || target is { IsDead: true } || target == holder) return;
        CheckTarget(target);
        var (position, rotation, size) = keepWorld ? (Position, Rotation, Scale) : default;
        var wasOn = IsPlaced && IsOn;

        var from = holder;
        holder = target;
        from?.children!.Items.Remove(this);
        (target?.children ??= new(target!))?.Items.Add(this);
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

    void CheckTarget(Node? target)
    {
        for (var above = target; above != null; above = above.holder)
            if (above == this) throw new ArgumentException($"\"{Path}\" can't be put below itself.");
        if (IsPlaced && target is not { IsPlaced: true })
            throw new InvalidOperationException($"\"{Path}\" is in a scene: put \"{target}\" there first.");
    }

    void Drop(Node child)
    {
        children!.Items.Remove(child);
        ChildrenChanged();
    }

    void ChildrenChanged()
    {
        ArrangementChanged();
        if (!IsPlaced || IsDead || components == null) return;
        for (var i = 0; i < components.Items.Count; i++)
            if (components.Items[i].IsOn) components.Items[i].Call(static component => component.OnChildrenChanged());
    }

    /// <summary>Called when a child came, went, moved among its siblings or was switched: layouts must arrange the children again.</summary>
    internal virtual void ArrangementChanged() { }

    static Vector3 Divided(Vector3 size, Vector3 by) => new(Divided(size.X, by.X), Divided(size.Y, by.Y), Divided(size.Z, by.Z));

    static float Divided(float size, float by) => by == 0 ? size : size / by;
}
