namespace Draskel.Client;

/// <summary>Rectangles and lists of the interface.</summary>
public static class ExtenderUI
{
    /// <summary>Changes the node itself and all below it.</summary>
    public static void ChangeLayerRecursively(this Node obj, int layer) => obj.SetLayer(layer, withChildren: true);

    /// <summary>Shakes the rectangle, as a sign that something can't be done. It always comes to rest in its old place.</summary>
    public static Tween FailShake(this UiRect rect)
    {
        Tweens.Kill(rect, complete: true);
        return rect.ShakePosition(.5f, new(10), vibrato: 20);
    }

    /// <summary>Scrolls to <c>child</c> at once, in the directions in which the list can move.</summary>
    public static ScrollArea ScrollTo(this ScrollArea instance, UiRect child)
    {
        if (instance.Horizontal) instance.ScrollToHorizontal(child);
        if (instance.Vertical) instance.ScrollToVertical(child);
        return instance;
    }

    public static void ScrollToHorizontal(this ScrollArea instance, UiRect child) =>
        instance.Content.Anchored = instance.GetScrollToHorizontal(child);

    public static void ScrollToVertical(this ScrollArea instance, UiRect child) =>
        instance.Content.Anchored = instance.GetScrollToVertical(child);

    /// <summary>Where the list's content has to stand so that <c>child</c> is in the middle of the view, or as near to it as the list goes.</summary>
    public static Vector2 GetScrollToHorizontal(this ScrollArea instance, UiRect child) => PositionFor(instance, child, Vector2.UnitX);
    public static Vector2 GetScrollToVertical(this ScrollArea instance, UiRect child) => PositionFor(instance, child, Vector2.UnitY);

    public static bool IsTouchingUi(Vector2 position) => UiHits.Front(position) != null;
    public static bool IsTouchingUi(this Finger touch) => IsTouchingUi(touch.Position);

    public static UiRect SetLeft(this UiRect rt, float left)
    {
        rt.OffsetMin = rt.OffsetMin with { X = left };
        return rt;
    }

    public static UiRect SetRight(this UiRect rt, float right)
    {
        rt.OffsetMax = rt.OffsetMax with { X = -right };
        return rt;
    }

    private static Vector2 PositionFor(ScrollArea list, UiRect child, Vector2 axis)
    {
        Canvas.ForceUpdate();
        return list.Nearest(list.Content.Anchored - list.Viewport.ToLocal(child.Position).XY() * axis);
    }
}
