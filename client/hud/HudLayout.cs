namespace Draskel.Client;

/// <summary>Places the parts of the raid's HUD that come and go, so that none covers another. They form a column at the left, one in the middle and one at the right:
/// each part stands at its own height, or below the part before it.</summary>
public sealed class HudLayout : Component
{
    private const float Gap = 8, Aside = 24, GlideSpeed = 12, Near = .5f;

    /// <summary>The middle column moves below the player's character while he is high in the picture, as when the camera looks ahead to where he aims.
    /// <c>Covered</c>: he is higher than this, so the column moves down. <c>Clear</c>: he is lower than this again, so it moves back. <c>BelowCharacter</c>:
    /// how high the column may stand there. All are distances from the upper edge.</summary>
    private const float Covered = 450, Clear = 540, BelowCharacter = 596;

    /// <summary>A column below the character stands as low as the buttons of offers allow, because the player aims at enemies right below him.
    /// <c>AboveOffer</c>: its distance from the lower edge. <c>NextOffer</c>: added for each further button.</summary>
    private const float AboveOffer = 220, NextOffer = 88;

    /// <summary>A part of the HUD and its place in a column. <c>Top</c>: from the screen's upper edge to what is visible of the part. <c>Inner</c>: from the
    /// part's own upper edge to what is visible of it. <c>Beside</c>: how far its buttons stand out to the right.</summary>
    private sealed record PlacedPart(UiRect Part, float Top, Func<float> Height, float Inner, float Beside = 0)
    {
        public Vector2 Home { get; } = Part.Anchored;
        public bool IsTaken { get; set; }

        /// <summary>Whether the layout has moved the part in this raid.</summary>
        public bool WasMoved { get; set; }

        /// <summary>Covers what is visible of the part now. Pins keep clear of it.</summary>
        public UiRect Room { get; } = new UiRect($"Room for {Part.Name}", At.Size(0, 0)).Inactive();

        /// <summary>How far the right edge of the part and its buttons is from the left edge of the canvas. <c>width</c>: how wide the canvas is.</summary>
        public float Right(float width) => width * Part.AnchorMin.X + Home.X + Part.Size.X / 2 + Beside;

        public void Leave()
        {
            if (WasMoved) Part.Anchored = Home;
            WasMoved = IsTaken = Room.Active = false;
        }
    }

    private readonly List<PlacedPart> _left = [], _middle = [], _right = [];
    private bool _isLow;

    public static HudLayout Build()
    {
        var seating = new HudLayout();
        _ = new UiRect("Seats", At.Full()) { seating };
        return seating;
    }

    /// <summary><c>part</c>: anchored to the upper edge. <c>height</c>: how much of it is visible now. 0: nothing. <c>beside</c>: how far buttons stand out at its
    /// right.</summary>
    public void AtLeft(UiRect part, float top, Func<float> height, float beside = 0) => Add(_left, new(part, top, height, 0, beside));

    public void AtRight(UiRect part, float top, Func<float> height) => Add(_right, new(part, top, height, 0));

    /// <summary><c>inner</c>: how far below the part's own upper edge it becomes visible.</summary>
    public void InMiddle(UiRect part, float top, Func<float> height, float inner = 0) => Add(_middle, new(part, top, height, inner));

    protected override void OnLateFrame()
    {
        if (!GameManager.IsInRaid)
        {
            foreach (var column in (ReadOnlySpan<List<PlacedPart>>)[_left, _middle, _right])
                foreach (var seat in column) seat.Leave();
            return;
        }
        Arrange(_left, 0);
        Arrange(_right, 0);
        if (CameraManager.HeightOfLocalPlayer is { } height) _isLow = (1 - height) * Canvas.Y < (_isLow ? Clear : Covered);
        Arrange(_middle, _isLow ? TopBelowCharacter() : 0);
    }

    private float TopBelowCharacter()
    {
        var top = Canvas.Y - AboveOffer;
        if (InteractionPrompts.Instance is { } offers)
            foreach (var further in (ReadOnlySpan<ContextualActionButtonController>)[offers.SecondContextualActionButton, offers.CompareButton])
                if (further.IsShown) top -= NextOffer;
        foreach (var seat in _middle)
            if (seat.Height() is > 0 and var height) top -= height + Gap;
        return MathF.Max(BelowCharacter, top);
    }

    private Vector2 Canvas => ((UiRect)Node).Size;

    /// <summary>Adds the part to a column. Pins keep clear of it, and names that it would partly cover are hidden.</summary>
    private void Add(List<PlacedPart> column, PlacedPart seat)
    {
        var place = column.FindIndex(other => other.Top > seat.Top);
        column.Insert(place < 0 ? column.Count : place, seat);
        Node.Add(seat.Room);
        if (HUDManager.Instance?.Pins is not { } pins) return;
        pins.HideNamesUnder(seat.Room);
        if (column == _middle) pins.Middle.Add(seat.Room);
        else pins.Avoid(seat.Room);
    }

    private void Arrange(List<PlacedPart> column, float end)
    {
        foreach (var seat in column)
        {
            var part = seat.Part;
            var height = seat.Height();
            if (height <= 0)
            {
                seat.IsTaken = false;
                seat.Room.Active = false;
                continue;
            }
            var top = MathF.Max(seat.Top, end);
            end = top + height + Gap;
            var x = column == _middle ? BesideLeft(top, height, part.Size.X) : part.Anchored.X;
            var place = new Vector2(x, seat.Inner - top - part.Size.Y * (1 - part.Pivot.Y));

            // A part that is already visible glides to its new place: nobody can read text that jumps.
            var isThere = !seat.IsTaken || Vector2.DistanceSquared(part.Anchored, place) < Near;
            part.Anchored = isThere ? place : Vector2.Lerp(part.Anchored, place, MathF.Min(1, GlideSpeed * Clock.Delta));
            seat.WasMoved = seat.IsTaken = seat.Room.Active = true;
            seat.Room.Place(new(part.AnchorMin, part.AnchorMax, new(part.Anchored.X, -top - height / 2), new(part.Size.X, height)));
        }
    }

    /// <summary>How far right of the screen's middle a part has to stand so that the left column doesn't cover it.</summary>
    private float BesideLeft(float top, float height, float width)
    {
        var edge = 0f;
        foreach (var seat in _left)
        {
            if (!seat.IsTaken) continue;
            var other = -seat.Room.Anchored.Y;
            var size = seat.Room.Size.Y;
            if (MathF.Abs(top + height / 2 - other) < (height + size) / 2) edge = MathF.Max(edge, seat.Right(Canvas.X));
        }
        return MathF.Max(0, edge + Aside + (width - Canvas.X) / 2);
    }
}
