namespace Draskel.Client;

/// The lesson about boxes: a hand taps on one thing after the other until the box is empty. Only then can it be closed.
public sealed partial class InventoryScreen
{
    readonly UiRect _fingerTuto_DoubleTap = LessonHand.Build(At.Size(96, 96));

    bool isLesson;

    /// Also ahead of the next box.
    public void WaitInitInventory()
    {
        isLesson = true;
        if (IsOpen) BeginLesson();
    }

    void BeginLesson()
    {
        if (!isLesson || _otherInventory.IsNone) return;
        (isLesson, _exitButton.Active) = (false, false);
        Run(Teach());
    }

    IEnumerator<Wait> Teach()
    {
        yield return Wait.Seconds(.1f);
        while (_otherInventoryView.InventoryItemViews is [var first, ..])
        {
            yield return Wait.Until(() => !first.Alive() || first.IsDiscovered);
            if (!first.Alive()) continue;
            _fingerTuto_DoubleTap.Position = first.Rectangle.Position;
            _fingerTuto_DoubleTap.Active = true;
            yield return Wait.Until(() => !first.Alive() || first.Holder != _otherInventoryView);
            _fingerTuto_DoubleTap.Active = false;
        }
        _exitButton.Active = true;
    }
}
