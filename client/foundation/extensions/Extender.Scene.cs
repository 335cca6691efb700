namespace Draskel.Client;

// Nodes, their materials and meshes, tweens and delayed calls.
public static partial class Extender
{
    public static void DestroyChildren(this Node node)
    {
        for (var i = node.Children.Count - 1; i >= 0; i--) node.Children[i].Destroy();
    }

    /// <summary>Changes all nodes below this one, not itself. <c>nameLayer</c> is the name of a constant in <c>Layers</c>.</summary>
    public static void ChangeLayersRecursively(this Node node, string nameLayer)
    {
        var layer = typeof(Layers).GetField(nameLayer)?.GetRawConstantValue() as int?
            ?? throw new ArgumentException($"There is no layer \"{nameLayer}\". Take one of the constants of Layers.", nameof(nameLayer));
        foreach (var child in node.Children) child.SetLayer(layer, withChildren: true);
    }

    /// <summary>Changes all nodes below this one, not itself.</summary>
    public static void ChangeMaterialRecursively(this Node node, Material mat)
    {
        foreach (var child in node.Children)
        {
            child.Get<Renderer>()?.ChangeMaterialRecursively(mat);
            child.ChangeMaterialRecursively(mat);
        }
    }

    /// <summary>Puts the material into each of the renderer's slots.</summary>
    public static void ChangeMaterialRecursively(this Renderer renderer, Material mat) =>
        renderer.SharedMaterials = [.. renderer.SharedMaterials.Select(_ => mat)];

    /// <summary>Copies the component's node, with all below it, to the same place. Gives the copy's component.</summary>
    public static T Duplicate<T>(this T source) where T : Component =>
        source.Node.Copy(source.Node.Parent, source.Node.Position, source.Node.Rotation).Get<T>()!;

    /// <summary>Null: the field is null, or the object's class has no public field of this name. A missing field is logged as an error.</summary>
    public static T? GetFieldValue<T>(object obj, string propName)
    {
        if (obj.GetType().GetField(propName) is { } field) return field.GetValue(obj) is { } value ? (T)value : default;
        Log.Error($"The object {obj.GetType().Name} does not have the property {propName}");
        return default;
    }

    public static bool Includes(int mask, int layer) => (mask & 1 << layer) != 0;
    public static bool IsVisibleByCamera(this Renderer renderer, Camera camera) => camera.Sees(renderer);
    public static Vector3 GetMeshOffsetFromCenter(this Renderer? meshFilter) => meshFilter.OrNone()?.Mesh?.MeanCorner ?? Vector3.Zero;

    public static (Vector3 Lower, Vector3 Upper) GetMeshBounds(this Mesh mesh, Vector3 offset, Vector3 scale) =>
        (mesh.Bounds.Min * scale + offset, mesh.Bounds.Max * scale + offset);

    public static bool IsNotNullAndPlaying(this Tween? tween) => tween is { Playing: true };

    public static Tween SetEase(this Tween tween, EditorEase editorEase) =>
        editorEase.CustomCurve is { } curve ? tween.Ease(curve) : tween.Ease(editorEase.Ease);

    /// <summary>Runs the action once, after <c>delay</c> seconds. Switching the node off cancels it.</summary>
    public static Coroutine DelayedCall(this Component behaviour, float delay, Action action)
    {
        return behaviour.Run(Later());

        IEnumerator<Wait> Later()
        {
            yield return Wait.Seconds(delay);
            action();
        }
    }

    /// <summary>Draws a horizontal circle.</summary>
    public static void DrawGizmoCircle(Vector3 center, float radius, Color color, int segments = 32) => Gizmos.Draw(color,
        Enumerable.Range(0, segments + 1).Select(i => center + ExtenderVector.DegreeToVector3(360f * i / segments) * radius));
}
