using System.Diagnostics.CodeAnalysis;

namespace Draskel.Engine;

/// <summary>Destroyed things stay in the fields that hold them. Use these methods there instead of comparing with null.</summary>
public static class LifetimeExtensions
{
    public static bool Alive([NotNullWhen(true)] this object? o) => o switch
    {
        null => false,
        Component component => !component.IsDead,
        Node node => !node.IsDead,
        Component.EnabledSubscriptions stay => !stay.IsOver,
        _ => true,
    };

    /// <summary>Null if it was destroyed, as in <c>view.OrNone()?.Hide()</c>.</summary>
    public static T? OrNone<T>(this T? o) where T : class => o.Alive() ? o : null;
}
