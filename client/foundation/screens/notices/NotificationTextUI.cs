/*
 * Puts a one-line message on a pill that fades in, waits, then rises while it fades out. Spawn
 * builds the nodes, sizes the pill to its text, and starts two independent animations: one moves
 * the pill, the other fades it and owns the toast's life. When the fading sequence is killed, the
 * toast's node is destroyed, and End uses this to finish early.
 */
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A toast: a line that appears, stays to be read, rises and fades.</summary>
public sealed class NotificationTextUI : Component
{
    public const float StandsAt = 160;
    private const float SecondsToRead = 3, ComesIn = .15f, Rises = 90, RisesFor = .3f, GoesIn = .2f, DiscRoom = 62, Rest = 30;

    private readonly Text _notificationText = new() { Style = Theme.Body, Wraps = false };
    private readonly FadeGroup _container = new() { Alpha = 0 };
    private readonly float _born = Clock.Time;
    /// <summary>
    /// Set by Spawn, so End must not be called on a toast that was made in another way.
    /// </summary>
    private Tween _life = null!;

    /// <summary>Once this gives false, the toast ends early. Null: nothing is checked.</summary>
    public Func<bool>? IsTrue { get; set; }

    private UiRect Pill => (UiRect)_container.Node;

    /// <summary><c>height</c> is measured from the middle of the screen, upwards.</summary>
    public static NotificationTextUI Spawn(string text, Node parent, ToastKind meaning = ToastKind.Careful, float height = StandsAt)
    {
        var toast = new NotificationTextUI();
        var node = toast.Build(meaning, height);
        // Build leaves the pill with no width; this call gives it one.
        toast.SetText(text);
        node.SetParent(parent, keepWorld: false);

        // The rise starts after 3 s and ends at 3.3 s. The fade-out follows the .15 s fade-in, so
        // it runs from 3.15 s to 3.35 s.
        toast.Pill.Anchored(toast.Pill.Anchored + new Vector2(0, Rises), RisesFor).Ease(Ease.InOutSine).Delay(SecondsToRead);
        toast._life = Tweens.Sequence()
            .Append(toast._container.Fade(1, ComesIn))
            .Interval(SecondsToRead)
            .Append(toast._container.Fade(0, GoesIn))
            .OnKill(node.Destroy);
        return toast;
    }

    public void SetText(string text)
    {
        _notificationText.Value = text;
        // A text 200 wide gives 62 + 200 + 30 = 292.
        Pill.SizeDelta = new(DiscRoom + _notificationText.NaturalSize.X + Rest, Toast.Height);
    }

    public bool Says(string text) => _notificationText.Value == text;
    public void End() => _life.Kill();
    public void ShowSelf() => Node.Active = true;

    protected override void OnFrame()
    {
        // Without a check the result is null, not false, so the toast stays.
        if (IsTrue?.Invoke() == false) End();
    }

    private UiRect Build(ToastKind meaning, float height) => new("Toast", At.Full())
    {
        new Canvas { OverrideSorting = true, SortingLayer = "Warning", TakesHits = false }, this,
        new UiRect("Container", At.Middle(0, height, 0, Toast.Height))
        {
            _container, new Plate(PlateStyle.Glass) { Radius = Toast.Height / 2 },
            new UiRect("Meaning", At.Left(28, 0, 40, 40))
            {
                new CustomGraphic((paint, area) => Toast.DrawDisc(paint, area.Centre, meaning, Clock.Time - _born)),
            },
            new UiRect("Words", At.Full(DiscRoom, 0, Rest, 0)) { _notificationText },
        },
    };
}
