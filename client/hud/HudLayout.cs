namespace Draskel.Client;

/// Decides who stands where of all that comes and goes in a raid, so that nothing lies upon what is read.
/// At both sides and in the middle things stand below each other: each at its own height, or where the one before it ends.
public sealed class HudLayout : Component
{
    const float Gap = 8, Aside = 24, GlideSpeed = 12, Near = .5f;

    /// The camera leads the aim, which can bring the character under the middle: all of that goes below him then.
    /// From the upper edge: where that begins and ends for him, and where things stand below him at the highest.
    const float Covered = 450, Clear = 540, BelowCharacter = 596;

    /// He aims down, at those who come at him: things stand as far below as what he is offered allows. From the lower edge, and for each further offer.
    const float AboveOffer = 220, NextOffer = 88;

    /// Top: of what is seen, below the screen's upper edge. Inner: of the same, below the part's own.
    sealed record Seat(UiRect Part, float Top, Func<float> Height, float Inner)
    {
        public Vector2 Home { get; } = Part.Anchored;
        public bool IsTaken { get; set; }

        /// In this raid, by the seats.
        public bool WasMoved { get; set; }

        /// What is seen now.
        public UiRect Room { get; } = new UiRect($"Room for {Part.Name}", At.Size(0, 0)).Inactive();

        /// From the canvas' left edge.
        public float Right(float width) => width * Part.AnchorMin.X + Home.X + Part.Size.X / 2;

        public void Leave()
        {
            if (WasMoved) Part.Anchored = Home;
            WasMoved = IsTaken = Room.Active = false;
        }
    }

    readonly List<Seat> left = [], middle = [], right = [];
    bool isLow;

    public static HudLayout Build()
    {
        var seating = new HudLayout();
        _ = new UiRect("Seats", At.Full()) { seating };
        return seating;
    }

    /// Part: hangs on the upper edge. Height: what of it is seen now, and 0 while nothing is.
    public void AtLeft(UiRect part, float top, Func<float> height) => Add(left, new(part, top, height, 0));

    public void AtRight(UiRect part, float top, Func<float> height) => Add(right, new(part, top, height, 0));

    /// Inner: what is seen begins so far below the part's own edge.
    public void InMiddle(UiRect part, float top, Func<float> height, float inner = 0) => Add(middle, new(part, top, height, inner));

    protected override void OnLateFrame()
    {
        if (!GameManager.IsInRaid)
        {
            foreach (var column in (ReadOnlySpan<List<Seat>>)[left, middle, right])
                foreach (var seat in column) seat.Leave();
            return;
        }
        Arrange(left, 0);
        Arrange(right, 0);
        if (CameraManager.HeightOfLocalPlayer is { } height) isLow = (1 - height) * Canvas.Y < (isLow ? Clear : Covered);
        Arrange(middle, isLow ? TopBelowCharacter() : 0);
    }

    float TopBelowCharacter()
    {
        var top = Canvas.Y - AboveOffer;
        if (Offers.Instance is { } offers)
            foreach (var further in (ReadOnlySpan<ContextualActionButtonController>)[offers._secondContextualActionButton, offers.CompareButton])
                if (further.IsShown) top -= NextOffer;
        foreach (var seat in middle)
            if (seat.Height() is > 0 and var height) top -= height + Gap;
        return MathF.Max(BelowCharacter, top);
    }

    Vector2 Canvas => ((UiRect)Node).Size;

    /// Pins make room for it, and a name that it would half cover isn't shown.
    void Add(List<Seat> column, Seat seat)
    {
        var place = column.FindIndex(other => other.Top > seat.Top);
        column.Insert(place < 0 ? column.Count : place, seat);
        Node.Add(seat.Room);
        if (HUDManager.Instance?.Pins is not { } pins) return;
        pins.Cover(seat.Room);
        if (column == middle) pins.Middle.Add(seat.Room);
        else pins.Avoid(seat.Room);
    }

    void Arrange(List<Seat> column, float end)
    {
        foreach (var seat in column)
        {
            var (part, height) = (seat.Part, seat.Height());
            if (height <= 0)
            {
                (seat.IsTaken, seat.Room.Active) = (false, false);
                continue;
            }
            var top = MathF.Max(seat.Top, end);
            end = top + height + Gap;
            var x = column == middle ? BesideLeft(top, height, part.Size.X) : part.Anchored.X;
            var place = new Vector2(x, seat.Inner - top - part.Size.Y * (1 - part.Pivot.Y));

            // Nobody reads what jumps.
            var isThere = !seat.IsTaken || Vector2.DistanceSquared(part.Anchored, place) < Near;
            part.Anchored = isThere ? place : Vector2.Lerp(part.Anchored, place, MathF.Min(1, GlideSpeed * Clock.Delta));
            seat.WasMoved = seat.IsTaken = seat.Room.Active = true;
            seat.Room.Place(new(part.AnchorMin, part.AnchorMax, new(part.Anchored.X, -top - height / 2), new(part.Size.X, height)));
        }
    }

    /// From the middle of the screen, as near to it as the left side allows.
    float BesideLeft(float top, float height, float width)
    {
        var edge = 0f;
        foreach (var seat in left)
        {
            if (!seat.IsTaken) continue;
            var (other, size) = (-seat.Room.Anchored.Y, seat.Room.Size.Y);
            if (MathF.Abs(top + height / 2 - other) < (height + size) / 2) edge = MathF.Max(edge, seat.Right(Canvas.X));
        }
        return MathF.Max(0, edge + Aside + (width - Canvas.X) / 2);
    }
}
