using System.Numerics;

namespace Draskel.Engine;

/// <summary>The cream ring around the control that has the focus of the keys. Arrows and Tab move it, and Enter presses the control in it as a finger would. It
/// shows when the player uses keys, and hides when he moves the mouse.</summary>
internal static class FocusRing
{
    /// <summary>How many frames pass between two checks whether the control in the ring can still be reached.</summary>
    private const int LooksEvery = 8;

    /// <summary>For finding the nearest control: how much more a distance to the side counts than one straight ahead, and what it counts at least.</summary>
    private const float Aside = 2, LeastAside = 120;

    private static readonly (Key Key, Vector2 Way)[] Arrows =
        [(Key.Left, -Vector2.UnitX), (Key.Right, Vector2.UnitX), (Key.Up, Vector2.UnitY), (Key.Down, -Vector2.UnitY)];

    private static readonly List<Control> Controls = [];

    /// <summary>The control in the ring. Null as soon as the control is destroyed: <c>IsOn</c> stays true for a destroyed control until its last hooks run, but
    /// no canvas contains it any more.</summary>
    private static Control? At { get => field.OrNone(); set; }

    // Whether the player has moved the ring. Until then, it goes to the orange button as soon as that shows.
    private static bool _isChosen;

    // False: the ring has put itself on the first control of a screen, and the player hasn't pressed an arrow or Tab since then.
    private static bool _isAsked;

    public static bool IsSeen { get; private set; }

    /// <summary>The finger with which Enter presses the control in the ring. It goes down and up one frame after the key. Null: Enter presses
    /// nothing.</summary>
    public static (bool IsDown, Vector2 Place)? Finger { get; private set; }

    public static Control? Ringed => IsSeen && At is { IsOn: true } ? At : null;

    /// <summary>The control in the ring. Null: the ring is hidden, or has put itself on the first control of a screen without being asked to.</summary>
    public static Control? Pointed => _isAsked ? Ringed : null;
    public static bool IsOn(Control control) => IsSeen && At == control;

    public static void Reset()
    {
        At = null;
        _isChosen = false;
        IsSeen = false;
        Finger = null;
    }

    /// <summary>Shows the ring. Call it when a key has pressed something: a player who uses keys wants to see where their focus is.</summary>
    public static void Show() => IsSeen = true;

    /// <summary>Hides the ring and forgets its place. When the player uses keys again, it finds a new one.</summary>
    public static void Hide()
    {
        if (At is { IsOn: true }) Canvas.Around(At.Node)!.Ringed = null;
        At = null;
        _isChosen = false;
        IsSeen = false;
    }

    /// <summary>Puts the ring on this control. <c>stays</c>: false lets the ring go to the orange button as soon as that shows.</summary>
    public static void PutOn(Control control, bool stays)
    {
        At = control;
        _isChosen = stays;
        _isAsked = true;
        IsSeen = true;
    }

    /// <summary>Lets Enter press the control in the ring. Runs before buttons hear their keys: if the player has moved the ring to a control, he means this one
    /// and not a button that Enter clicks by itself.</summary>
    public static void TakeEnter()
    {
        if (Finger is { } finger) Finger = finger.IsDown ? (Keys.IsDown(Key.Enter), finger.Place) : null;
        if (!IsSeen || !Keys.Down(Key.Enter)) return;
        if (At is not { IsOn: true } or Slider || !PressableControls.Has(At, out var place)) return;
        Keys.Use(Key.Enter);
        if (At is not Button { TakesKeys: false }) Finger = (true, place);
    }

    /// <summary>Moves the ring when the player presses an arrow or Tab. Runs after buttons have heard their keys, as Tab may be the key of a button.</summary>
    public static void Step()
    {
        if (!Keys.MoveRing)
        {
            Hide();
            return;
        }
        if (Strikes(Key.Tab)) Go(Following(Keys.IsDown(Key.Shift) ? -1 : 1));
        foreach (var (key, way) in Arrows)
        {
            if (!Strikes(key)) continue;
            var isSteered = IsSeen && At is { IsOn: true } && At.Steer(way);
            if (!isSteered) Go(Beside(way));
        }
        if (IsSeen && TextInput.Focused == null && Clock.Frame % LooksEvery == 0) Settle();
    }

    /// <summary>Whether this key acts on the ring or its control now: when it is pressed, and again and again while it is held. Its press then has no other
    /// effect.</summary>
    private static bool Strikes(Key key)
    {
        if (Keys.Down(key))
        {
            PressableControls.Collect(Controls);
            if (Controls.Count == 0) return false;
            Keys.Use(key);
            return true;
        }
        return IsSeen && Keys.IsUsed(key) && Keys.Strikes(key);
    }

    /// <summary>Moves the ring to the next control. The first press only shows it.</summary>
    private static void Go(Func<Control, Control?> next)
    {
        if (!IsSeen || !IsThere(At))
        {
            IsSeen = true;
            Settle(alsoOnWayOut: true);
            _isAsked = true;
            return;
        }
        _isAsked = true;
        PressableControls.Collect(Controls);
        if (next(At!) is { } found) Take(found);
    }

    private static void Take(Control control)
    {
        PutOn(control, stays: true);
        Canvas.Around(control.Node)!.Ringed = control;
        for (var list = PressableControls.ListOf(control); list != null; list = list.Node.Parent?.InParents<ScrollArea>()) list.Reveal(control.Rectangle);
    }

    private static bool IsThere(Control? control) =>
        control is { IsOn: true, Interactable: true } && (PressableControls.Has(control, out _) || PressableControls.HasListOf(control));

    /// <summary>Finds a place for the ring on the screen with the orange button, or else on the front-most screen. It prefers the control that it surrounded
    /// there last, then the orange button, then the first control. Among the others it avoids buttons that close the screen, as the next Enter would press
    /// them, and buttons that take no keys yet. <c>alsoOnWayOut</c>: takes even such a button if there is nothing else.</summary>
    private static void Settle(bool alsoOnWayOut = false)
    {
        if (_isChosen && IsThere(At)) return;
        PressableControls.Collect(Controls);

        // A panel that lies beside the orange button doesn't take the ring away from it, whichever is drawn in front.
        var next = Controls.Find(static control => control is Button button && button.Has(Key.F) && PressableControls.Has(control, out _));
        if ((next ?? Controls.Find(static control => PressableControls.Has(control, out _))) is not { } front) return;
        var screen = Canvas.Around(front.Node)!;
        if (First(control => control == screen.Ringed) is { } last) PutOn(last, stays: true);
        else if (next != null) PutOn(next, stays: false);
        else if (!IsThere(At) || Canvas.Around(At!.Node) != screen)
        {
            Controls.Sort(static (one, other) => TreeOrder.Compare(one.Node, other.Node));
            At = First(IsSafe) ?? (alsoOnWayOut ? front : null);
            _isChosen = false;
            _isAsked = false;
        }

        static bool IsSafe(Control control) => control is not Button button || button.TakesKeys && !button.Hears(Key.Escape);

        Control? First(Predicate<Control> fits) =>
            Controls.Find(control => fits(control) && Canvas.Around(control.Node) == screen && PressableControls.Has(control, out _));
    }

    /// <summary>Finds the next control in the order of the scene. After the last comes the first.</summary>
    private static Func<Control, Control?> Following(int step) => from =>
    {
        Controls.Sort(static (one, other) => TreeOrder.Compare(one.Node, other.Node));
        var place = Controls.IndexOf(from);
        for (var i = 1; i < Controls.Count; i++)
        {
            var next = Controls[(place + i * step + i * Controls.Count) % Controls.Count];
            if (IsThere(next)) return next;
        }
        return null;
    };

    /// <summary>Finds the nearest control in this direction. The ring goes through a list to its end before it leaves the list, even if the list has to
    /// scroll.</summary>
    private static Func<Control, Control?> Beside(Vector2 way) => from =>
    {
        var list = PressableControls.ListOf(from);
        Controls.Remove(from);
        while (Nearest(from, way, list) is { } next)
        {
            var isInList = list != null && PressableControls.ListOf(next) == list;
            if (isInList ? IsThere(next) : PressableControls.Has(next, out _)) return next;
            Controls.Remove(next);
        }
        return null;
    };

    /// <summary>Finds the nearest control in this direction. Of two that are equally near, it is the one that is drawn first.</summary>
    private static Control? Nearest(Control from, Vector2 way, ScrollArea? list)
    {
        Control? nearest = null;
        var least = float.MaxValue;
        foreach (var control in Controls)
        {
            var distance = Distance(from, control, way, list);
            if (distance <= least)
            {
                nearest = control;
                least = distance;
            }
        }
        return nearest;
    }

    /// <summary>How far it is from one control to another. Infinite: the other control doesn't lie in this direction.</summary>
    private static float Distance(Control from, Control to, Vector2 way, ScrollArea? list)
    {
        var (fromLow, fromHigh) = PressableControls.AreaOf(from);
        var (toLow, toHigh) = PressableControls.AreaOf(to);
        var middle = (fromLow + fromHigh) / 2;
        var across = new Vector2(MathF.Abs(way.Y), MathF.Abs(way.X));

        var nearEdge = Vector2.Dot(way, way.X + way.Y > 0 ? toLow : toHigh);
        var ahead = nearEdge - Vector2.Dot(way, way.X + way.Y > 0 ? fromHigh : fromLow);
        var aside = MathF.Max(0, MathF.Max(Vector2.Dot(across, toLow - fromHigh), Vector2.Dot(across, fromLow - toHigh)));

        // A control straight ahead lies in this direction if it begins beyond the middle of `from`. A control farther to the side must begin beyond the edge of
        // `from`.
        if (aside > 0 ? ahead < 0 : nearEdge < Vector2.Dot(way, middle)) return float.PositiveInfinity;
        var offMiddle = MathF.Abs(Vector2.Dot(across, (toLow + toHigh) / 2 - middle));
        var isNeighbour = list != null && aside == 0 && PressableControls.ListOf(to) == list;
        var stepAside = aside > 0 ? LeastAside + Aside * aside : 0;
        return MathF.Max(0, ahead) + stepAside + .1f * offMiddle - (isNeighbour ? 1e6f : 0);
    }
}
