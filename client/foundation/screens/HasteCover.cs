using Draskel.Engine.Drawing;

namespace Draskel.Client;

/// <summary>Lies over a screen that has only just appeared, and takes the presses that were meant for what was there before. Nothing is drawn.</summary>
internal sealed class HasteCover : Graphic
{
    private const float SecondsToRead = .4f;

    private float _until;

    public void Begin()
    {
        _until = Clock.Time + SecondsToRead;
        ((UiRect)Node).SetLast();
        Node.Active = true;
    }

    protected override void Paint(Painter paint, Rect area) { }

    protected override void OnFrame() => Node.Active = Clock.Time < _until;
}
