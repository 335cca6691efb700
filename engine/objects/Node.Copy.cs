using System.Numerics;

namespace Draskel.Engine;

public partial class Node
{
    private (Vector3 Position, Quaternion Rotation, Vector3 Scale) _built;

    /// <summary>The function that built this node. <c>Copy</c> calls it to build another one.</summary>
    internal Func<Node>? Template { get; set; }

    /// <summary>Makes another node from the same template, with the poses, rectangles and <c>Active</c> values that this node has now. Without a parent, the
    /// copy stands in the active scene. What was added to this node after it was built isn't copied.</summary>
    public Node Copy(Node? parent = null, Vector3? position = null, Quaternion? rotation = null)
    {
        if (Template == null)
            throw new InvalidOperationException($"\"{Path}\" has no template to copy it by. Build it with Content.Make(() => …).");
        var copy = Content.Make(Template);
        copy.TakeOver(this);
        return Scenes.Place(copy, parent, position, rotation);
    }

    /// <summary>Restores the poses, rectangles and group alphas that the tree was built with.</summary>
    public void ResetPose()
    {
        if (IsDead) return;
        RestorePose();
        if (_components != null)
            foreach (var component in _components.Items) component.RestorePose();
        if (_children == null) return;
        foreach (var child in _children.Items) child.ResetPose();
    }

    /// <summary>Remembers the pose with which the node was built, for <c>ResetPose</c>. Rectangles override this method, because they have more to
    /// remember.</summary>
    internal virtual void RememberPose()
    {
        _built = (_localPosition, _localRotation, _localScale);
        if (_components == null) return;
        foreach (var component in _components.Items) component.RememberPose();
    }

    internal virtual void RestorePose()
    {
        (_localPosition, _localRotation, _localScale) = _built;
        PoseChanged();
    }

    internal virtual void TakePose(Node original)
    {
        (_localPosition, _localRotation, _localScale) = (original._localPosition, original._localRotation, original._localScale);
        PoseChanged();
    }

    private void TakeOver(Node original)
    {
        TakePose(original);
        _active = original._active;
        if (_components != null && original._components != null)
            foreach (var component in _components.Items)
                if (Twin(component, _components.Items, original._components.Items, each => each.GetType()) is { } twin)
                    component.CopyFrom(twin);
        if (_children == null || original._children == null) return;
        foreach (var child in _children.Items)
            if (Twin(child, _children.Items, original._children.Items, each => each._name) is { } twin) child.TakeOver(twin);
    }

    /// <summary>Finds the counterpart of <c>one</c> in <c>others</c>. If <c>one</c> is the second of its kind in <c>own</c>, this is the second of that kind in
    /// <c>others</c>. Null: there is none.</summary>
    private static T? Twin<T>(T one, List<T> own, List<T> others, Func<T, object> kind) where T : class
    {
        var place = own.TakeWhile(each => each != one).Count(each => kind(each).Equals(kind(one)));
        return others.Where(each => kind(each).Equals(kind(one))).ElementAtOrDefault(place);
    }
}
