namespace Draskel.Engine;

/// <summary>Marks a component of the interface that belongs to the raid: it pauses with the raid, and so does all below its node.</summary>
public interface IPausesWithRaid;

/// <summary>A paused raid: what is seen of it waits with it, while menus, managers and sounds go on.</summary>
public static class RaidPause
{
    public static bool IsOn { get; private set; }

    /// <summary>The length of this frame for what moves in the world.</summary>
    public static float Delta => IsOn ? 0 : Clock.Delta;

    internal static void Update() => IsOn = Sessions.Game is { } game && game.Predicted.DeltaTime == 0;

    /// <summary>Whether the delayed calls and timed waits of this component are paused. While the raid is paused, this is true for all components on or below
    /// the node of an <c>EntityView</c> or an <c>IPausesWithRaid</c>.</summary>
    internal static bool Holds(Component owner) => IsOn && IsBelow<EntityView>(owner.Node);

    /// <summary>Whether the movement of this node is paused. While the raid is paused, this is true for everything outside of the interface. In the interface,
    /// it is true for nodes that have an <c>IPausesWithRaid</c>, and for all below these.</summary>
    internal static bool Holds(Node picture) => IsOn && (!IsOnCanvas(picture) || IsBelow<IPausesWithRaid>(picture));

    internal static bool Holds(Tween tween) => IsOn && tween.Subject switch
    {
        Node node => Holds(node),
        Component component => Holds(component.Node),
        _ => false,
    };

    private static bool IsOnCanvas(Node node)
    {
        for (var above = node; above != null; above = above.Parent)
            if (above is UiRect) return true;
        return false;
    }

    private static bool IsBelow<T>(Node node)
    {
        for (var above = node; above != null; above = above.Parent)
            foreach (var component in above.Components.Items)
                if (component is T or IPausesWithRaid) return true;
        return false;
    }
}
