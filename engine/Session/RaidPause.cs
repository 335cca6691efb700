namespace Draskel.Engine;

/// Marks a component of the interface that belongs to the raid: it pauses with the raid, and so does all below its node.
public interface IPausesWithRaid;

/// A paused raid: what is seen of it waits with it, while menus, managers and sounds go on.
public static class RaidPause
{
    public static bool IsOn { get; private set; }

    /// The length of this frame for what moves in the world.
    public static float Delta => IsOn ? 0 : Clock.Delta;

    internal static void Update() => IsOn = Sessions.Game is { } game && game.Predicted.DeltaTime == 0;

    /// Whether the delayed calls and routines of this component wait. Those of views do.
    internal static bool Holds(Component owner) => IsOn && IsBelow<EntityView>(owner.Node);

    /// Whether the movement of this node waits. All that is shown outside of the interface does.
    internal static bool Holds(Node picture) => IsOn && (!IsOnCanvas(picture) || IsBelow<IPausesWithRaid>(picture));

    internal static bool Holds(Tween tween) => IsOn && tween.Subject switch
    {
        Node node => Holds(node),
        Component component => Holds(component.Node),
        _ => false,
    };

    static bool IsOnCanvas(Node node)
    {
        for (var above = node; above != null; above = above.Parent)
            if (above is UiRect) return true;
        return false;
    }

    static bool IsBelow<T>(Node node)
    {
        for (var above = node; above != null; above = above.Parent)
            foreach (var component in above.Components.Items)
                if (component is T or IPausesWithRaid) return true;
        return false;
    }
}
