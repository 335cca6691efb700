using System.Reflection;
using Draskel.Engine.Figures;

namespace Draskel.Engine;

/// <summary>Calls the methods that clips name, on the components beside the animator. Components without such a method are skipped.</summary>
internal static class ClipEvents
{
    private static readonly Dictionary<(Type, string), MethodInvoker?> Methods = [];

    /// <summary>Raises all events between two moments of a clip. <c>before</c>, <c>now</c>: how often the clip had been played at the first and at the second
    /// moment.</summary>
    public static void Raise(PoseClip clip, float before, float now, Node node)
    {
        foreach (var (time, method) in clip.Events)
        {
            var part = clip.PartAt(time);
            var isDue = clip.Ends ? before <= part && part < now : MathF.Ceiling(now - part) > MathF.Ceiling(before - part);
            if (isDue) Raise(method, node);
        }
    }

    private static void Raise(string method, Node node)
    {
        var components = node.Components;
        for (var i = 0; i < components.Count; i++)
        {
            var component = components[i];
            if (!component.IsOn || Find(component.GetType(), method) is not { } found) continue;
            try { found.Invoke(component); }
            catch (Exception e) { Log.Exception((e as TargetInvocationException)?.InnerException ?? e, node); }
        }
    }

    private static MethodInvoker? Find(Type type, string name)
    {
        if (Methods.TryGetValue((type, name), out var known)) return known;
        var method = type.GetMethod(name, BindingFlags.Instance | BindingFlags.Public, []);
        return Methods[(type, name)] = method == null ? null : MethodInvoker.Create(method);
    }
}
