using Draskel.Engine.Lettering;
using Draskel.Engine.Pictures;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Covers the whole window while something is loaded.</summary>
public sealed class LoadingCover : Component
{
    public const string Loading = "Loading…";

    private const string Evening = "evening", Logo = "logo";

    /// <summary>The newest cover with a slider: the splash of the program's start.</summary>
    private static LoadingCover? _splash;

    /// <summary>The newest cover without a slider: that of a session.</summary>
    private static LoadingCover? _sessionCover;

    // The picture behind the words. It comes from a file, because the first screen can't wait for a world to be built. "look backdrop --picture
    // content/pictures/evening.png" draws it.
    private readonly FileTexture _evening = new(Evening, 1920, 1080);
    private readonly Text _words = new() { Value = Loading };
    private readonly UiRect _view = new("View", At.Full());
    private FadeGroup? _fading;
    private bool _isSplash;

    public static void ReadAhead()
    {
        PictureFiles.ReadAhead(Evening);
        PictureFiles.ReadAhead(Logo);
    }

    /// <summary>Whether the files of its pictures exist.</summary>
    public static bool IsWhole => PictureFiles.Exists(Evening) && PictureFiles.Exists(Logo);

    /// <summary><c>slider</c>: shows how much is loaded, on the splash of the program's start. Null: this is the cover of a session.</summary>
    public static UiRect Build(string name, FadeGroup? group = null, Slider? slider = null)
    {
        var cover = new LoadingCover();
        var node = new UiRect(name, At.Full())
        {
            // The splash stays above the cover of the first session.
            new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.Covers + (slider == null ? 0 : 1) }, cover, group ?? new(),
            cover._view,
        };
        cover._view.Add(new RawImage { Texture = cover._evening, Covers = true });
        cover._view.Add(new UiRect("Logo", At.Middle(0, 216, 1536, 432)) { new Image { Sprite = new(Logo) } });
        if (slider != null)
        {
            cover._isSplash = true;
            cover._fading = group;
            cover._words.Style = Theme.Caption;
            cover._words.Align = Corner.Left;
        }
        node.Add(slider == null ? new UiRect("Words", At.Bottom(0, 72, 800, 60)) { cover._words } : cover.Progress(slider));
        return node;
    }

    /// <summary>Whether the splash of the program's start is still up, or just fading away.</summary>
    public static bool IsSplashing => _splash.OrNone() is { Node.ActiveInTree: true };

    /// <summary>Shows what the player is waiting for.</summary>
    public void Say(string what) => _words.Value = what;

    public static void SayOnSplash(string what) => _splash.OrNone()?.Say(what);

    /// <summary>Registers the cover here, not in <c>Build</c>: one that is never put into a scene covers nothing.</summary>
    protected override void OnCreated()
    {
        if (_isSplash) _splash = this;
        else _sessionCover = this;
    }

    protected override void OnLateFrame()
    {
        // Hides the words of the session's cover while the splash can still be seen above it. Otherwise, they would show through the fading splash, in the
        // middle of its progress bar.
        _words.Enabled = _isSplash || !IsSplashing;

        // Hides the fading splash's picture if the session's cover shows the same one below it. Otherwise, the title would turn pale halfway.
        if (_fading != null) _view.Active = _fading.Alpha == 1 || _sessionCover.OrNone() is not { Node.ActiveInTree: true };
    }

    protected override void OnDestroyed() => _evening.Dispose();

    private UiRect Progress(Slider slider) => new("Progress", At.Bottom(0, 84, 800, 28))
    {
        slider,
        new CustomGraphic((paint, bar) =>
            paint.Text(Theme.Label, $"{slider.Share * 100:0}%", new(bar.Right - 6, bar.Bottom + 32), Theme.Text, Align.Right)),
        new UiRect("Words", At.BottomLeft(356, -34, 700, 40)) { _words },
    };
}
