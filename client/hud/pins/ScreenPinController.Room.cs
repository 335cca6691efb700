namespace Draskel.Client;

// How a pin at the edge of the screen finds a place where it covers nothing.
public abstract partial class ScreenPinController
{
    /// <summary>A pin looks for a free place in several rounds. In the last <c>PatientRounds</c> of them it no longer moves sideways around the HUD's parts in
    /// <c>ScreenPinsManager.Middle</c>, but up or down past them.</summary>
    private const int PatientRounds = 4;

    /// <summary>Covers the local player's character and what hangs over it, measured from his head.</summary>
    private static readonly At Figure = At.Middle(0, -40, 130, 180);

    /// <summary>The area that the pin covers, with its label.</summary>
    public UiRect Covered { get; } = new("Covered", At.Size(0, 0));

    /// <summary>The rectangle's lower left and upper right corners, in the world.</summary>
    public static (Vector2 Min, Vector2 Max) GetWorldRect(UiRect rect)
    {
        var corners = rect.Corners();
        return (new(corners[0].X, corners[0].Y), new(corners[2].X, corners[2].Y));
    }

    /// <summary>Whether the pin overlaps <c>avoided</c>. <c>penetration</c>: how far to move the pin toward the middle of the screen, on either axis. The pin
    /// may need several such moves until it is clear of <c>avoided</c>.</summary>
    public static bool RectOverlaps(UiRect avoided, UiRect pin, out Vector2 penetration, float screenX, float screenY)
    {
        var (a, b) = (GetWorldRect(avoided), GetWorldRect(pin));
        penetration = Vector2.Min(a.Max, b.Max) - Vector2.Max(a.Min, b.Min);
        if (penetration.X <= 0 || penetration.Y <= 0) return false;
        penetration.X += Math.Max(0, screenX > 0 ? b.Min.X - a.Min.X : a.Max.X - b.Max.X);
        penetration.Y += Math.Max(0, screenY > 0 ? b.Min.Y - a.Min.Y : a.Max.Y - b.Max.Y);
        return true;
    }

    /// <summary>Moves the pin until it covers nothing, mostly toward the middle of the screen. It takes several rounds, since each move may bring the pin over
    /// the next thing. After the last round, the pin stays where it is.</summary>
    private void AvoidOthers(Vector2 seen)
    {
        var parts = ScreenPinsManager.Instance!.UIElementsToAvoid;
        var rounds = 8;
        Cover();
        for (var hasMoved = true; hasMoved && rounds > 0; rounds--)
        {
            hasMoved = false;
            for (var i = 0; i < parts.Count; i++)
            {
                if (!parts[i].ActiveInTree || !RectOverlaps(parts[i], Covered, out var depth, seen.X, seen.Y)) continue;
                var way = TowardMiddle(depth, seen);
                Move(depth.X < depth.Y ? new(way.X, 0) : new(0, way.Y));
                hasMoved = true;
            }
            if (IsLocal) continue;
            hasMoved |= AvoidPins(seen) | AvoidPlayer();

            // The pin first tries to move sideways. If that fails for some rounds, there is no room between two parts of the HUD, and it moves up or down past
            // both.
            foreach (var part in ScreenPinsManager.Instance!.Middle)
                hasMoved |= rounds > PatientRounds ? StepAside(part) : GoPast(part, seen);
        }
    }

    private static Vector2 TowardMiddle(Vector2 depth, Vector2 seen) => new(seen.X > 0 ? -depth.X : depth.X, seen.Y > 0 ? -depth.Y : depth.Y);

    /// <summary>Moves the pin toward the middle of the screen if it covers an earlier pin or a name over a player's head. Pins stand below each other, or side
    /// by side under the HUD's upper row.</summary>
    private bool AvoidPins(Vector2 seen)
    {
        var hasMoved = false;
        var isEarlier = true;
        foreach (var node in Node.Parent!.Children)
        {
            isEarlier &= node != Node;
            if (node == Node || !node.Active || node.Get<ScreenPinController>() is not { IsLocal: false, IsDue: true } other) continue;
            if (!(other.State == PinState.Close ? isEarlier : other is PlayerPinController { State: PinState.InsideScreen })) continue;
            if (!RectOverlaps(other.Covered, Covered, out var depth, seen.X, seen.Y)) continue;
            var way = TowardMiddle(depth, seen);
            Move(LabelSide.Y == 0 ? new(0, way.Y) : new(way.X, 0));
            hasMoved = true;
        }
        return hasMoved;
    }

    /// <summary>Moves the pin aside if it covers the player's own character. He comes near the edge when the camera looks ahead to where he aims.</summary>
    private bool AvoidPlayer() =>
        ScreenPinsManager.Instance!.GetSquadPin(GameManager.Instance!.LocalView!)?.Covered is { } own && StepAside(own);

    private bool StepAside(UiRect avoided)
    {
        if (!avoided.ActiveInTree || !RectOverlaps(avoided, Covered, out _, 0, 0)) return false;
        var (other, pin) = (GetWorldRect(avoided), GetWorldRect(Covered));
        var (toRight, toLeft) = (other.Max.X - pin.Min.X, pin.Max.X - other.Min.X);
        Move(new(toRight < toLeft ? toRight : -toLeft, 0));
        return true;
    }

    private bool GoPast(UiRect avoided, Vector2 seen)
    {
        if (!avoided.ActiveInTree || !RectOverlaps(avoided, Covered, out var depth, seen.X, seen.Y)) return false;
        Move(new(0, TowardMiddle(depth, seen).Y));
        return true;
    }

    private void Move(Vector2 way)
    {
        SelfRectTransform.Anchored += way * ScreenPinsManager.UnitsOfCanvas;
        Cover();
    }

    /// <summary>Updates <c>Covered</c>, since the side of the pin's label depends on where the pin is.</summary>
    protected void Cover()
    {
        var side = LabelSide;
        var width = LabelWidth;
        Covered.Place(IsLocal ? Figure
            : side.Y == 0 ? At.Middle(side.X * width / 2, 0, width + 2 * Pin.Reach, 2 * Pin.Reach)
            : At.Middle(0, -26, MathF.Max(width, 120), 104 + Pin.Reach));
    }
}
