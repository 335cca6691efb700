using System.Numerics;

namespace Draskel.Engine;

/// <summary>Takes presses, drags and clicks to the front-most thing under each finger.</summary>
internal static class PointerDispatcher
{
    /// <summary>If a player clicks again and again, he needs this many seconds to see what his first click has done.</summary>
    private const double SecondsToSee = .5;

    /// <summary>What a finger has hold of, from its press to its lifting.</summary>
    private sealed class PointerCapture(int finger, Key key = Key.None)
    {
        public readonly Key Key = key;
        public readonly PointerEvent Event = new() { Finger = finger };
        public Vector2 Start;
        public IPointerHandler? Follower;
        public Control? Pressed;

        /// <summary>Where on the pressed control the finger went down, relative to the control's pivot.</summary>
        public Vector2 Spot;

        /// <summary><c>By</c>: the control that the last click pressed. <c>HeldBackAt</c>: when the first press after that click was held back. Null: no press
        /// was held back.</summary>
        public (Control? By, double? HeldBackAt) Clicked;

        /// <summary>The list that takes over when the finger strays, and whether it has done so.</summary>
        public ScrollArea? Scroll;
        public bool IsScrolling;
    }

    private static readonly List<PointerCapture> Grips = [];
    private static Control? _hovered;
    private static Vector2 _mouse;

    /// <summary>Whether the player last used a touch screen, not a mouse or a key.</summary>
    public static bool IsTouch { get; private set; }

    public static bool IsOver(Control control) => _hovered == control;

    public static bool IsOn(Control control)
    {
        foreach (var grip in Grips)
            if (grip.Pressed == control || ReferenceEquals(grip.Follower, control)) return true;
        return false;
    }

    public static void Step(WindowInput input)
    {
        if (input.Touches.Count > 0) IsTouch = true;
        else if (input.Mouse != _mouse || input.Keys.Count > 0) IsTouch = false;
        if (input.Mouse != _mouse || input.LeftButton || IsTouch) FocusRing.Hide();
        _mouse = input.Mouse;

        foreach (var finger in Fingers.All)
        {
            // The right mouse button presses no controls. Screens use it in their own ways, for example to turn the item that the left button holds.
            if (finger.Index == Finger.RightButton) continue;
            var grip = GripOf(finger.Index);
            grip.Event.Position = finger.Position;
            if (finger.WentDown) finger.IsHeldBack = Press(grip, finger.FollowsTap);
            else if (finger.ScaledDelta != default) Drag(grip, finger);
            if (!finger.Active) Lift(grip);
        }

        for (var i = Grips.Count - 1; i >= 0; i--)
            if (Grips[i].Key != Key.None && !Keys.IsDown(Grips[i].Key)) Release(Grips[i]);
        Hover(input);
        if (input.Wheel != 0) Turn(input.Wheel);

        // A player who has moved the focus ring to a field and types means that field: his F must not press the orange button.
        if (TextInput.Focused == null && input.Typed.Count > 0) (FocusRing.Ringed as TextInput)?.Focus();
        TextInput.Focused?.Type(input);
        FocusRing.TakeEnter();
        KeyPressDispatcher.Step(input);
        FocusRing.Step();
        ScrollArea.StepAll();
    }

    /// <summary>Clicks a button by its key at once. The button looks pressed as long as the key is held.</summary>
    public static void Press(Key key, Button button, Vector2 at)
    {
        var grip = GripOf(Finger.RightButton - (int)key, key);
        grip.Event.Position = at;
        grip.Pressed = button;
        Notify(button, grip.Event, PointerEventKind.Press);
        if (button.IsOn) Notify(button, grip.Event, PointerEventKind.Click);
    }

    /// <summary>The component that a finger at this place would press.</summary>
    public static Component? TargetAt(Vector2 screen) => Target(UiHits.Front(screen));

    /// <summary>Releases a control that is switched off while a finger presses it. No click follows.</summary>
    public static void LetGo(Control control)
    {
        if (_hovered == control) _hovered = null;
        foreach (var grip in Grips)
            if (grip.Pressed == control) Release(grip);
    }

    public static void Reset()
    {
        Grips.Clear();
        _hovered = null;
        IsTouch = false;
        FocusRing.Reset();
        TextInput.Reset();
    }

    /// <summary>Begins a press. True: the press is held back, because an earlier one has only just brought the control that lies there.</summary>
    private static bool Press(PointerCapture grip, bool followsTap)
    {
        var front = UiHits.Front(grip.Event.Position);
        var target = Target(front);
        if (TextInput.Focused != null && TextInput.Focused != target) TextInput.EndFocus();

        grip.Start = grip.Event.Position;
        grip.Follower = target as IPointerHandler;
        grip.Pressed = target as Control;
        grip.IsScrolling = false;
        grip.Scroll = grip.Follower == null ? ScrollAbove(front) : null;

        // The first half of a double click may have brought another control under the finger. The second half must not press that control, nor must a third
        // click right after it: it might buy something that the player hasn't seen yet.
        var (by, heldBackAt) = grip.Clicked;
        var isOther = by != null && by != grip.Pressed;
        var wasSeen = Clock.Now - heldBackAt > SecondsToSee;
        var hasOnlyNowCome = followsTap && isOther && !wasSeen;
        grip.Clicked = hasOnlyNowCome ? (by, heldBackAt ?? Clock.Now) : default;
        if (grip.Follower != null || hasOnlyNowCome) grip.Pressed = null;
        grip.Pressed?.Rectangle.ScreenToLocal(grip.Start, out grip.Spot);
        Notify(grip, grip.Follower != null ? PointerEventKind.Down : PointerEventKind.Press);
        return hasOnlyNowCome;
    }

    private static void Drag(PointerCapture grip, Finger finger)
    {
        if (grip.Follower != null) Notify(grip, PointerEventKind.Drag);
        else if (grip.IsScrolling) grip.Scroll.OrNone()?.Drag(grip.Event.Position);
        else if (finger.HasStrayed && grip.Scroll.OrNone() is { IsFree: true })
        {
            Release(grip);
            grip.IsScrolling = true;
            grip.Scroll!.BeginDrag(grip.Event.Position);
        }
    }

    private static void Lift(PointerCapture grip)
    {
        if (grip.Follower != null) Notify(grip, PointerEventKind.Up);
        if (grip.IsScrolling) grip.Scroll.OrNone()?.EndDrag();
        if (grip.Pressed is { } pressed)
        {
            // A button shrinks under the finger. Pressed at its edge, it would slip away, so the pressed place on the button counts.
            var moved = grip.Event.Position - grip.Start;
            Release(grip);
            if (pressed.IsOn && Target(UiHits.Front(pressed.Rectangle.LocalToScreen(grip.Spot) + moved)) == pressed)
            {
                grip.Clicked = (pressed, null);
                Notify(pressed, grip.Event, PointerEventKind.Click);
            }
        }
        grip.Follower = null;
        grip.Scroll = null;
        grip.IsScrolling = false;
    }

    private static void Release(PointerCapture grip)
    {
        if (grip.Pressed is not { } pressed) return;
        grip.Pressed = null;
        if (!pressed.IsDead) Notify(pressed, grip.Event, PointerEventKind.Release);
    }

    private static void Hover(WindowInput input) =>
        _hovered = IsTouch || FocusRing.IsSeen ? null : Target(UiHits.Front(input.Mouse)) as Control;

    /// <summary>Scrolls the list under the cursor, even if something else of its screen lies over it: while the player drags an item, an invisible cover lies
    /// over the whole screen.</summary>
    private static void Turn(float wheel)
    {
        var hits = UiHits.At(Fingers.Cursor);
        foreach (var hit in hits)
        {
            if (Canvas.Around(hit) != Canvas.Around(hits[0])) return;
            if (hit.InParents<ScrollArea>() is not { IsOn: true } scroll) continue;
            scroll.Turn(wheel);
            return;
        }
    }

    /// <summary>The nearest component that takes fingers, from the node that was hit upward.</summary>
    private static Component? Target(Node? hit)
    {
        for (; hit != null; hit = hit.Parent)
            foreach (var component in hit.Components)
                if (component is Control or IPointerHandler && component.IsOn) return component;
        return null;
    }

    private static ScrollArea? ScrollAbove(Node? hit)
    {
        for (; hit != null; hit = hit.Parent)
            if (hit.Get<ScrollArea>() is { IsOn: true, IsFree: true } scroll) return scroll;
        return null;
    }

    private static PointerCapture GripOf(int finger, Key key = Key.None)
    {
        foreach (var grip in Grips)
            if (grip.Event.Finger == finger) return grip;
        Grips.Add(new(finger, key));
        return Grips[^1];
    }

    private enum PointerEventKind { Down, Drag, Up, Press, Release, Click }

    private static void Notify(PointerCapture grip, PointerEventKind what)
    {
        if ((grip.Follower as Component ?? grip.Pressed) is { IsOn: true } target) Notify(target, grip.Event, what);
    }

    private static void Notify(Component target, PointerEvent e, PointerEventKind what)
    {
        var wasHandled = Fingers.AreHandled;
        Fingers.AreHandled = true;
        try
        {
            switch (what)
            {
                case PointerEventKind.Down: ((IPointerHandler)target).Down(e); break;
                case PointerEventKind.Drag: ((IPointerHandler)target).Drag(e); break;
                case PointerEventKind.Up: ((IPointerHandler)target).Up(e); break;
                case PointerEventKind.Press: ((Control)target).Press(e); break;
                case PointerEventKind.Release: ((Control)target).Release(e); break;
                case PointerEventKind.Click: ((Control)target).Click(e); break;
            }
        }
        catch (Exception exception)
        {
            Log.Exception(exception, target.Node);
        }
        finally
        {
            Fingers.AreHandled = wasHandled;
        }
    }
}
