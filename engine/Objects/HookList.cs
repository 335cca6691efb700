using System.Reflection;

namespace Draskel.Engine;

/// <summary>The components whose class overrides a hook, in the order of their creation. Components that don't override it cost nothing.</summary>
sealed class HookList<T>(string method, Action<T> call) where T : Component
{
    readonly List<T> components = [];
    readonly Dictionary<Type, bool> isOverridden = [];

    public void Add(T component)
    {
        if (IsOverridden(component.GetType())) components.Add(component);
    }

    /// <summary>Components that are added while this runs wait for the next time.</summary>
    public void Run(bool evenBeforeStart = false)
    {
        for (int i = 0, count = components.Count; i < count; i++)
        {
            var component = components[i];
            if (!component.IsOn || component.IsDead || !component.IsStarted && !evenBeforeStart) continue;
            try { call(component); }
            catch (Exception e) { Log.Exception(e, component.Node); }
        }
    }

    public void DropDead() => components.RemoveAll(static component => component.IsDead);

    bool IsOverridden(Type type)
    {
        if (isOverridden.TryGetValue(type, out var answer)) return answer;
        var hook = type.GetMember(method, MemberTypes.Method, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
            .First(each => ((MethodInfo)each).GetBaseDefinition().DeclaringType == typeof(T));
        return isOverridden[type] = hook.DeclaringType != typeof(T);
    }
}
