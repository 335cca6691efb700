using System.Numerics;

namespace Draskel.Client.Tests;

/// <summary>Describes all that a player sees: what stands in the world and in which state, and what can be read and pressed.</summary>
internal static class Seen
{
    public const string Moving = "moving";

    /// <summary><c>Moving</c> stands for all that changes within a quarter of a second: it is at another point of its movement each time.</summary>
    public static Dictionary<string, string> Still(Action<int> pass)
    {
        var before = Now();
        pass(15);
        var after = Now();
        return before.Keys.Union(after.Keys).ToDictionary(static key => key,
            key => before.GetValueOrDefault(key) is { } value && after.GetValueOrDefault(key) == value ? value : Moving);
    }

    private static Dictionary<string, string> Now()
    {
        var all = new Dictionary<string, List<string>>();
        foreach (var root in Scenes.FindAll<Component>().Select(static component => Root(component.Node)).Distinct())
            Describe(root, root.Get<EntityView>() is { Entity.IsNone: false } view ? $"{root.Name} {view.Entity}" : root.Name, isMoved: true, all);
        return all.ToDictionary(static each => each.Key, static each => string.Join(" | ", each.Value.Order()));
    }

    private static void Describe(Node node, string path, bool isMoved, Dictionary<string, List<string>> all)
    {
        if (!node.ActiveInTree) return;
        Add("", "there");
        isMoved &= node.Get<Animator>() == null;
        foreach (var component in node.Components)
        {
            if (!component.Enabled) continue;

            // A character that has bled out lies there like the other dead.
            if (component is Animator animator) Add("animation", animator.StateOf().Replace("Collapsed", "Dead"));
            if (component is Engine.Text text) Add("text", text.Value);
            if (component is Image image) Add("image", $"{image.Sprite?.Name} {image.Color}");
            if (component is FadeGroup group) Add("alpha", $"{group.Alpha:0.0}");
            if (component is ParticleEffect { Loop: true } effect) Add("effect", effect.IsPlaying ? "plays" : "rests");
            if (component is Renderer renderer) Add("colours", string.Join(' ', renderer.SharedMaterials.Select(static material => $"{material.Blend} {material.Alpha:0.0}")));
        }
        if (isMoved && node is not UiRect) Add("pose", $"{Round(node.LocalPosition)} {Round(node.LocalEuler / 20)} {Round(node.LocalScale)}");
        foreach (var child in node.Children) Describe(child, $"{path}/{child.Name}", isMoved, all);

        void Add(string what, string value)
        {
            var key = $"{path} {what}";
            if (!all.TryGetValue(key, out var values)) all[key] = values = [];
            values.Add(value);
        }
    }

    private static Node Root(Node node)
    {
        while (node.Parent is { } above) node = above;
        return node;
    }

    /// <summary>The added zero turns -0 into 0.</summary>
    private static float Near(float value) => MathF.Round(value * 4) / 4 + 0f;

    private static Vector3 Round(Vector3 value) => new(Near(value.X), Near(value.Y), Near(value.Z));
}
