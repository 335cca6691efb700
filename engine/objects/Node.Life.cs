namespace Draskel.Engine;

public partial class Node
{
    // Whether the getters return defaults. They do so from `Destroy` on, except while the node's last hooks run.
    private bool _isSilent;

    internal bool IsSilent => _isSilent;
    internal bool IsDead { get; private set; }

    /// <summary>Whether it stands in a scene, where its hooks run.</summary>
    internal bool IsPlaced { get; private set; }

    /// <summary>Like <c>ActiveInTree</c>, but destroying the node doesn't change it.</summary>
    internal bool IsOn => _active && (_holder?.IsOn ?? true);

    /// <summary>The names of the node and of all that contain it, for logs. Destroyed nodes have a path, too.</summary>
    internal string Path => _holder is null or Scene ? _name : $"{_holder.Path}/{_name}";

    /// <summary>The node is dead from here on. OnDisabled and OnDestroyed follow in the next <c>DestroyQueue.Bury</c>, usually in the same frame.</summary>
    public void Destroy()
    {
        if (IsDead) return;
        var from = _holder;
        Die();
        from?.Drop(this);
        if (IsPlaced) DestroyQueue.Add(this);
    }

    /// <summary>Creates all active components, parents first, and enables them only then.</summary>
    internal void Wake()
    {
        using var all = PooledList<Component>.Take();
        CollectActive(all.Items);
        foreach (var component in all.Items) component.Create();
        foreach (var component in all.Items) component.TurnOn();
    }

    internal void Sleep()
    {
        using var all = PooledList<Component>.Take();
        using var disabled = PooledList<Component>.Take();
        CollectAll(all.Items);
        foreach (var component in all.Items)
        {
            CoroutineRunner.StopAll(component);
            if (component.Leave()) disabled.Items.Add(component);
        }
        Contacts.TellLeft();
        foreach (var component in disabled.Items) component.Call(static component => component.OnDisabled());
    }

    /// <summary>Runs the last hooks of a destroyed tree.</summary>
    internal void Bury()
    {
        using var all = PooledList<Component>.Take();
        CollectAll(all.Items);
        foreach (var component in all.Items) component.CallWhenLeft();
        foreach (var component in all.Items) component.Bury();
        Silence();
    }

    /// <summary>Makes the getters of a destroyed tree return its true values again, so that its last hooks can read them.</summary>
    internal void Speak()
    {
        _isSilent = false;
        if (_children == null) return;
        foreach (var child in _children.Items) child.Speak();
    }

    /// <summary>Makes a destroyed node let go of its children and components. Otherwise, a field that still holds the node would keep a whole raid in
    /// memory.</summary>
    private void Silence()
    {
        _isSilent = true;
        if (_children != null)
            foreach (var child in _children.Items) child.Silence();
        _children = null;
        _components = null;
    }

    private void Die()
    {
        if (_components != null)
            foreach (var component in _components.Items) component.Die();
        if (_children != null)
            foreach (var child in _children.Items) child.Die();
        _isSilent = true;
        IsDead = true;
    }

    /// <summary>Marks the node and everything below it as placed in a scene, and remembers their poses for <c>ResetPose</c>. Does nothing if the node is placed
    /// already.</summary>
    private protected void EnterScene()
    {
        if (IsPlaced) return;
        IsPlaced = true;
        RememberPose();
        if (_children == null) return;
        foreach (var child in _children.Items) child.EnterScene();
    }

    private void CollectActive(List<Component> found)
    {
        if (!_active) return;
        if (_components != null) found.AddRange(_components.Items);
        if (_children == null) return;
        foreach (var child in _children.Items) child.CollectActive(found);
    }

    private void CollectAll(List<Component> found)
    {
        if (_components != null) found.AddRange(_components.Items);
        if (_children == null) return;
        foreach (var child in _children.Items) child.CollectAll(found);
    }
}
