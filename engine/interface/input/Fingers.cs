using System.Collections;
using System.Numerics;

namespace Draskel.Engine;

/// <summary>A finger on the screen. The left mouse button is number -1, the right one -2.</summary>
public sealed class Finger
{
    public const int LeftButton = -1, RightButton = -2;

    /// <summary>How many seconds a tap lasts at most; a longer press is a hold. The game's clock measures it, which counts only a part of a very slow frame. So
    /// a click is still a tap if the frame after it is slow.</summary>
    private const double Tap = .3;

    /// <summary>How many seconds may pass between the taps of a double tap. Many players need as long for a double click on their desktops.</summary>
    private const double BetweenTaps = .5;

    /// <summary>How far apart the taps of a double tap may be. 1 stands for 20 pixels in a window that is 1080 pixels high.</summary>
    private const float Apart = 1;

    /// <summary>How many pixels a finger may stray before it scrolls instead of pressing. In a window that is higher than 1080 pixels, they are smaller, so it
    /// may stray by more of them.</summary>
    private const float Stray = 8;

    private Vector2 _start, _lastTap;
    private double _wentDownAt, _lastTapAt = double.NegativeInfinity;
    private bool _startedOverUi, _isHeld;
    private int _taps;

    internal Finger(int index) => Index = index;

    public int Index { get; }

    /// <summary>How many taps in a row this finger has made, once it is lifted. Zero while it is on the screen, after a long press, and for a tap that was held
    /// back.</summary>
    public int TapCount { get; private set; }

    /// <summary>In pixels from the bottom left.</summary>
    public Vector2 Position { get; private set; }

    /// <summary>Movement in this frame, as if the window were 1920 pixels wide.</summary>
    public Vector2 ScaledDelta { get; private set; }

    /// <summary>Whether the finger is on the screen. False already in the frame in which it is lifted.</summary>
    public bool Active { get; private set; }
    public bool WentDown { get; private set; }

    /// <summary>Whether the finger went down soon after a tap in the same place.</summary>
    internal bool FollowsTap { get; private set; }

    /// <summary>True: the finger landed on a control that an earlier tap has only just brought there. Its own tap doesn't count, nor does it begin a double
    /// tap.</summary>
    internal bool IsHeldBack { private get; set; }

    /// <summary>Whether the finger is over the interface now, or was when it went down.</summary>
    public bool OverUi => _startedOverUi || UiHits.Front(Position) != null;

    /// <summary>How far the finger is from where it went down. 1 stands for 20 pixels in a window that is 1080 pixels high.</summary>
    public float DistanceFromStart => Steps(Position, _start);

    /// <summary>Whether the finger is too far from where it went down to press anything.</summary>
    public bool HasStrayed => Vector2.Distance(Position, _start) > Stray * Math.Max(1, Device.Window.Y / 1080);

    internal void Follow(bool isDown, Vector2 at)
    {
        WentDown = isDown && !Active;
        if (WentDown) Land(at);
        else if (!isDown) Lift(at);
        ScaledDelta = (at - Position) * 1920 / Device.Window.X;
        Position = at;
    }

    /// <summary>True once in each long press: as soon as the press has lasted too long for a tap.</summary>
    internal bool BecomesHeld()
    {
        if (!Active || _isHeld || Clock.Now - _wentDownAt < Tap) return false;
        return _isHeld = true;
    }

    private void Land(Vector2 at)
    {
        Active = true;
        _isHeld = false;
        IsHeldBack = false;
        TapCount = 0;
        _start = at;
        Position = at;
        _wentDownAt = Clock.Now;
        _startedOverUi = UiHits.Front(at) != null;
        FollowsTap = IsSoonAfterTap(at);
    }

    private void Lift(Vector2 at)
    {
        Active = false;
        if (Clock.Now - _wentDownAt >= Tap) return;
        _taps = IsHeldBack ? 0 : IsSoonAfterTap(at) ? _taps + 1 : 1;
        TapCount = _taps;
        _lastTapAt = Clock.Now;
        _lastTap = at;
    }

    private bool IsSoonAfterTap(Vector2 at) => Clock.Now - _lastTapAt < BetweenTaps && Steps(at, _lastTap) <= Apart;

    private static float Steps(Vector2 one, Vector2 other) => Vector2.Distance(one, other) * 1080 / Device.Window.Y / 20;
}

/// <summary>Everything that touches the screen, the mouse with a pressed button included.</summary>
public static class Fingers
{
    private static readonly List<Finger> Known = [], AllFingers = [];

    /// <summary>The fingers that are on the screen, and those that were lifted in this frame.</summary>
    public static FingerList All { get; } = new(AllFingers);

    /// <summary>How many fingers touch the screen, without the mouse. A finger still counts in the frame in which it is lifted: it may have been a
    /// swipe.</summary>
    public static int TouchCount { get; private set; }

    /// <summary>The first touch, or else the mouse, pressed or not. In pixels from the bottom left.</summary>
    public static Vector2 Cursor { get; private set; }

    /// <summary>Whether the cursor has moved since the last press. If not, the player hasn't pointed at what that press has brought under it.</summary>
    public static bool MovedSincePress { get; private set; } = true;

    /// <summary>Whether the player last used a touch screen, not a mouse or a key.</summary>
    public static bool IsTouch => PointerDispatcher.IsTouch;

    /// <summary>True while the game does what a finger or a button's key has asked for. What opens meanwhile doesn't surprise the player.</summary>
    public static bool AreHandled { get; internal set; }

    /// <summary>Raised once a frame, when keys and fingers are known and none of them has pressed anything yet.</summary>
    public static Notice Stepped { get; } = new();

    /// <summary>Raised in each frame for each finger, also when the finger is lifted.</summary>
    public static Notice<Finger> Updated { get; } = new();
    public static Notice<Finger> Tapped { get; } = new();
    public static Notice<Finger> Lifted { get; } = new();

    /// <summary>Raised when a finger has stayed on the screen too long for a tap.</summary>
    public static Notice<Finger> Held { get; } = new();

    internal static void Step(WindowInput input)
    {
        AllFingers.Clear();
        var before = Cursor;
        Cursor = input.Touches.Count > 0 ? input.Touches[0].Position : input.Mouse;
        MovedSincePress |= Cursor != before;
        if (FocusRing.Finger is { } enter) Follow(Finger.LeftButton, enter.IsDown, enter.Place);
        else Follow(Finger.LeftButton, input.LeftButton, input.Mouse);
        Follow(Finger.RightButton, input.RightButton, input.Mouse);
        foreach (var touch in input.Touches) Follow(touch.Index, true, touch.Position);
        foreach (var finger in Known)
            if (finger.Index >= 0 && !IsTouching(input, finger.Index)) Follow(finger.Index, false, finger.Position);

        TouchCount = 0;
        foreach (var finger in AllFingers)
        {
            if (finger.Index >= 0) TouchCount++;
            if (finger.WentDown) MovedSincePress = false;
        }
        AreHandled = true;
        for (var i = 0; i < AllFingers.Count; i++) Notify(AllFingers[i]);
        AreHandled = false;
        Stepped.Raise();
    }

    internal static void Reset()
    {
        Known.Clear();
        AllFingers.Clear();
        MovedSincePress = true;
        Stepped.Clear();
        Updated.Clear();
        Tapped.Clear();
        Lifted.Clear();
        Held.Clear();
    }

    private static void Notify(Finger finger)
    {
        Updated.Raise(finger);
        if (finger.TapCount > 0) Tapped.Raise(finger);
        if (finger.BecomesHeld()) Held.Raise(finger);
        if (!finger.Active) Lifted.Raise(finger);
    }

    private static void Follow(int index, bool isDown, Vector2 at)
    {
        var finger = Find(index);
        if (!isDown && finger is not { Active: true }) return;
        if (finger == null) Known.Add(finger = new(index));
        finger.Follow(isDown, at);
        AllFingers.Add(finger);
    }

    private static Finger? Find(int index)
    {
        foreach (var finger in Known)
            if (finger.Index == index) return finger;
        return null;
    }

    private static bool IsTouching(WindowInput input, int index)
    {
        foreach (var touch in input.Touches)
            if (touch.Index == index) return true;
        return false;
    }
}

/// <summary>A list of fingers that can be enumerated without allocating.</summary>
public sealed class FingerList(List<Finger> fingers) : IReadOnlyList<Finger>
{
    public int Count => fingers.Count;
    public Finger this[int index] => fingers[index];

    public List<Finger>.Enumerator GetEnumerator() => fingers.GetEnumerator();
    IEnumerator<Finger> IEnumerable<Finger>.GetEnumerator() => fingers.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => fingers.GetEnumerator();
}
