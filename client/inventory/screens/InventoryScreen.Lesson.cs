namespace Draskel.Client;

// The lesson about boxes: a hand points at one item after the other until the player has taken all that fit. The exit button is hidden at first.
public sealed partial class InventoryScreen
{
    private readonly UiRect _fingerTutorialDoubleTap = LessonHand.Build(At.Size(96, 96));

    /// <summary>Seconds. How long the exit button stays hidden. After that, a player who can't or won't take everything may leave.</summary>
    private const float LessonPatience = 6;

    private bool _isLesson;
    private Coroutine? _teaching;

    /// <summary>Starts the lesson at the open box. If none is open, the lesson starts at the next one that the player opens.</summary>
    public void WaitInitInventory()
    {
        _isLesson = true;
        if (IsOpen) BeginLesson();
    }

    private void BeginLesson()
    {
        if (!_isLesson || OtherInventory.IsNone) return;
        _isLesson = false;
        _exitButton.Active = false;
        _teaching = Run(Teach());
        Invoke(AllowExit, LessonPatience);
    }

    private void EndLesson()
    {
        Stop(_teaching);
        AllowExit();
        _fingerTutorialDoubleTap.Active = false;
    }

    private void AllowExit() => _exitButton.Active = true;

    /// <summary>Whether the item fits into the player's backpack. The lesson only asks for items that fit.</summary>
    private static bool Fits(in InventoryItem item) => Q.FP.TryGet(Q.Me, out Inventory backpack) && backpack.HasRoomFor(Q.FP, item);

    private IEnumerator<Wait> Teach()
    {
        yield return Wait.Seconds(.1f);
        while (_otherInventoryView.InventoryItemViews.FirstOrDefault(static tile => Fits(tile.InventoryItem)) is { } first)
        {
            yield return Wait.Until(() => !first.Alive() || first.IsDiscovered);
            if (!first.Alive()) continue;
            _fingerTutorialDoubleTap.Position = first.Rectangle.Position;
            _fingerTutorialDoubleTap.Active = true;
            yield return Wait.Until(() => !first.Alive() || first.Holder != _otherInventoryView || !Fits(first.InventoryItem));
            _fingerTutorialDoubleTap.Active = false;
        }
        AllowExit();
    }
}
