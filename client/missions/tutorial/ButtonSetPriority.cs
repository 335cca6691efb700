namespace Draskel.Client;

/// <summary>Added to the node of a button, so that lessons can point it out: all else goes dark until the button is clicked. Besides this button, at most
/// <c>Companion</c> and the settings button can be pressed. Nothing goes dark before the button itself can be pressed. Otherwise, the game would be
/// locked.</summary>
public sealed class ButtonSetPriority : Component
{
    /// <summary>How much room the hand takes to the right of the point where it taps.</summary>
    private const float HandToTheRight = 104;

    private readonly List<Canvas> _layers = [];
    private UiRect? _fingerTutorial, _ring;
    private bool _isTutorial;

    public HUDManager.ButtonType? Type { get; init; }

    /// <summary>Another button that can still be pressed. Null: there is none.</summary>
    public Node? Companion { get; init; }

    /// <summary>The button is pointed out, or will be as soon as it can be pressed.</summary>
    public bool HasPriority { get; private set; }

    /// <summary>The button is pointed out now. Of all other buttons, at most <c>Companion</c> and the one for the settings can be pressed.</summary>
    public bool IsShown => _ring != null;

    private UiRect Rectangle => (UiRect)Node;

    /// <summary>Whether the button's screen is in front, and nothing else covers the button.</summary>
    private bool CanBePressed
    {
        get
        {
            if (UIManager.Instance is not { LoadingScreen.Active: false, RaycastBlockObj.Active: false } screens) return false;
            return screens.GetVisibleScreen() == Node.InParents<UIScreen>() && Node.InChildren<Button>() is { Interactable: true };
        }
    }

    public void SetPriority(bool priority, bool isTutorial)
    {
        HasPriority = priority;
        _isTutorial = isTutorial;
        if (!priority) Hide();
    }

    public void SetPriorityTutorial() => SetPriority(true, isTutorial: true);
    public void HidePriority() => SetPriority(false, isTutorial: false);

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

    private void Show()
    {
        var screens = UIManager.Instance!;
        screens.BlockRaycastTutorial(true);
        Lift(Node);
        if (Companion != null) Lift(Companion);

        // The settings button can still be pressed, for a player who wants to turn down the sound or to leave the game.
        if (Node.InParents<UIScreen>() == null) Lift(HUDManager.Instance!.SettingsButton);

        var blocker = (UiRect)screens.RaycastBlockTutorial;
        blocker.Add(_ring = Spotlight.Ring(At.Full()));
        Surround();
        if (!_isTutorial) return;

        // The hand taps on the button's right end, so that it lies beside the words, but not beyond the window's edge.
        var room = blocker.Size.X / 2 - _ring.Anchored.X - HandToTheRight;
        Node.Add(_fingerTutorial = Spotlight.Hand(At.Full(), new(MathF.Min(Rectangle.Size.X * .42f, room), 8)));

        // Gives the hand a canvas of its own, so that it isn't cut off at the edge of a list.
        _fingerTutorial.Add(new Canvas { Clipped = false, TakesHits = false });
    }

    private void Surround()
    {
        var (place, size) = (((UiRect)_ring!.Parent!).ToLocal(Rectangle.Position), Rectangle.Size);
        _ring.Place(At.Middle(place.X, place.Y, size.X, size.Y));
    }

    private void Lift(Node button)
    {
        var layer = button.Add<Canvas>();
        layer.OverrideSorting = true;
        layer.LeavesScreen = true;
        layer.SortingOrder = SortingOrders.Highlight;
        _layers.Add(layer);
    }

    private void Hide()
    {
        if (!IsShown) return;
        _ring!.Destroy();
        _fingerTutorial?.Destroy();
        foreach (var layer in _layers) layer.Node.Remove(layer);
        _layers.Clear();
        _ring = null;
        _fingerTutorial = null;
        UIManager.Instance?.BlockRaycastTutorial(false);
    }
}
