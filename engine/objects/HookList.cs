using System.Reflection;

namespace Draskel.Engine;

/// <summary>The components whose class overrides a hook, in the order of their creation. Components that don't override it cost nothing.</summary>
internal sealed class HookList<T>(string method, Action<T> call) where T : Component
{
    private readonly List<T> _components = [];
    private readonly Dictionary<Type, bool> _isOverridden = [];

    public void Add(T component)
    {
        if (IsOverridden(component.GetType())) _components.Add(component);
    }

    /// <summary>Components that are added while this runs wait for the next time.</summary>
    public void Run(bool evenBeforeStart = false)
    {
        for (int i = 0, count = _components.Count; i < count; i++)
        {
            var component = _components[i];
            if (!component.IsOn || component.IsDead || !component.IsStarted && !evenBeforeStart) continue;
            try { call(component); }
            catch (Exception e) { Log.Exception(e, component.Node); }
        }
    }

    public void DropDead() => _components.RemoveAll(static component => component.IsDead);

    private bool IsOverridden(Type type)
    {
        if (_isOverridden.TryGetValue(type, out var answer)) return answer;
        var hook = type.GetMember(method, MemberTypes.Method, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
            .First(each => ((MethodInfo)each).GetBaseDefinition().DeclaringType == typeof(T));
        return _isOverridden[type] = hook.DeclaringType != typeof(T);
    }
}
