namespace Draskel.Client;

// The lesson about boxes: a hand points at one item after the other until the player has taken all that fit. The exit button is hidden at first.
public sealed partial class InventoryScreen
{
    readonly UiRect _fingerTuto_DoubleTap = LessonHand.Build(At.Size(96, 96));

    /// <summary>Seconds. How long the exit button stays hidden. After that, a player who can't or won't take everything may leave.</summary>
    const float LessonPatience = 6;

    bool isLesson;
    Coroutine? teaching;

    /// <summary>Starts the lesson at the open box. If none is open, the lesson starts at the next one that the player opens.</summary>
    public void WaitInitInventory()
    {
        isLesson = true;
        if (IsOpen) BeginLesson();
    }

    void BeginLesson()
    {
        if (!isLesson || _otherInventory.IsNone) return;
        isLesson = false;
        _exitButton.Active = false;
        teaching = Run(Teach());
        Invoke(AllowExit, LessonPatience);
    }

    void EndLesson()
    {
        Stop(teaching);
        AllowExit();
        _fingerTuto_DoubleTap.Active = false;
    }

    void AllowExit() => _exitButton.Active = true;

    /// <summary>Whether the item fits into the player's backpack. The lesson only asks for items that fit.</summary>
    static bool Fits(in InventoryItem item) => Q.FP.TryGet(Q.Me, out Inventory backpack) && backpack.HasRoomFor(Q.FP, item);

    IEnumerator<Wait> Teach()
    {
        yield return Wait.Seconds(.1f);
        while (_otherInventoryView.InventoryItemViews.FirstOrDefault(static tile => Fits(tile.InventoryItem)) is { } first)
        {
            yield return Wait.Until(() => !first.Alive() || first.IsDiscovered);
            if (!first.Alive()) continue;
            _fingerTuto_DoubleTap.Position = first.Rectangle.Position;
            _fingerTuto_DoubleTap.Active = true;
            yield return Wait.Until(() => !first.Alive() || first.Holder != _otherInventoryView || !Fits(first.InventoryItem));
            _fingerTuto_DoubleTap.Active = false;
        }
        AllowExit();
    }
}
