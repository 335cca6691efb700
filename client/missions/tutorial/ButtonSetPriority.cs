namespace Draskel.Client;

/// <summary>Added to the node of a button, so that lessons can point it out: all else goes dark until the button is clicked. Besides this button, at most
/// <c>Companion</c> and the settings button can be pressed. Nothing goes dark before the button itself can be pressed. Otherwise, the game would be
/// locked.</summary>
public sealed class ButtonSetPriority : Component
{
    /// <summary>How much room the hand takes to the right of the point where it taps.</summary>
    const float HandToTheRight = 104;

    readonly List<Canvas> layers = [];
    UiRect? _fingerTuto, ring;
    bool isTuto;

    public HUDManager.ButtonType? Type { get; init; }

    /// <summary>Another button that can still be pressed. Null: there is none.</summary>
    public Node? Companion { get; init; }

    /// <summary>The button is pointed out, or will be as soon as it can be pressed.</summary>
    public bool HasPriority { get; private set; }

    /// <summary>The button is pointed out now. Of all other buttons, at most <c>Companion</c> and the one for the settings can be pressed.</summary>
    public bool IsShown => ring != null;

    UiRect Rectangle => (UiRect)Node;

    /// <summary>Whether the button's screen is in front, and nothing else covers the button.</summary>
    bool CanBePressed
    {
        get
        {
            if (UIManager.Instance is not { LoadingScreen.Active: false, RaycastBlock_OBJ.Active: false } screens) return false;
            return screens.GetVisibleScreen() == Node.InParents<UIScreen>() && Node.InChildren<Button>() is { Interactable: true };
        }
    }

    public void SetPriority(bool priority, bool isTuto)
    {
        HasPriority = priority;
        this.isTuto = isTuto;
        if (!priority) Hide();
    }

    public void SetPriotityTuto() => SetPriority(true, isTuto: true);
    public void HidePriority() => SetPriority(false, isTuto: false);

    protected override void OnStarted() => Node.InChildren<Button>(inactive: true)?.Clicked.Subscribe(this, HidePriority);
    protected override void OnDisabled() => Hide();

    protected override void OnFrame()
    {
        if (!HasPriority) return;
        var canBePressed = CanBePressed;
        if (canBePressed && !IsShown) Show();
        else if (!canBePressed) Hide();

        // Places the ring again in each frame, since the player may change the window's size.
        if (IsShown) Surround();
    }

    void Show()
    {
        var screens = UIManager.Instance!;
        screens.BlockRaycastTUTO(true);
        Lift(Node);
        if (Companion != null) Lift(Companion);

        // The settings button can still be pressed, for a player who wants to turn down the sound or to leave the game.
        if (Node.InParents<UIScreen>() == null) Lift(HUDManager.Instance!.SettingsButton);

        var blocker = (UiRect)screens.RaycastBlock_TUTO;
        blocker.Add(ring = Spotlight.Ring(At.Full()));
        Surround();
        if (!isTuto) return;

        // The hand taps on the button's right end, so that it lies beside the words, but not beyond the window's edge.
        var room = blocker.Size.X / 2 - ring.Anchored.X - HandToTheRight;
        Node.Add(_fingerTuto = Spotlight.Hand(At.Full(), new(MathF.Min(Rectangle.Size.X * .42f, room), 8)));

        // Gives the hand a canvas of its own, so that it isn't cut off at the edge of a list.
        _fingerTuto.Add(new Canvas { Clipped = false, TakesHits = false });
    }

    void Surround()
    {
        var (place, size) = (((UiRect)ring!.Parent!).ToLocal(Rectangle.Position), Rectangle.Size);
        ring.Place(At.Middle(place.X, place.Y, size.X, size.Y));
    }

    void Lift(Node button)
    {
        var layer = button.Add<Canvas>();
        layer.OverrideSorting = true;
        layer.LeavesScreen = true;
        layer.SortingOrder = SortingOrders.Highlight;
        layers.Add(layer);
    }

    void Hide()
    {
        if (!IsShown) return;
        ring!.Destroy();
        _fingerTuto?.Destroy();
        foreach (var layer in layers) layer.Node.Remove(layer);
        layers.Clear();
        ring = null;
        _fingerTuto = null;
        UIManager.Instance?.BlockRaycastTUTO(false);
    }
}
