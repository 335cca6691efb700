using Draskel.Engine.Lettering;
using Draskel.Engine.Pictures;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// Lies over everything while something is made ready.
public sealed class LoadingCover : Component
{
    public const string Loading = "Loading…";

    const string Evening = "evening", Logo = "logo";

    /// The last one with a slider.
    static LoadingCover? splash;

    /// The last one without.
    static LoadingCover? below;

    // Drawn ahead, since the first screen can't wait for a world: "look backdrop --picture content/pictures/evening.png".
    readonly FileTexture evening = new(Evening, 1920, 1080);
    readonly Text words = new() { Value = Loading };
    readonly UiRect view = new("View", At.Full());
    Group? fading;
    bool isSplash;

    public static void ReadAhead()
    {
        PictureFiles.ReadAhead(Evening);
        PictureFiles.ReadAhead(Logo);
    }

    /// Its pictures are there.
    public static bool IsWhole => PictureFiles.Exists(Evening) && PictureFiles.Exists(Logo);

    /// Without a slider it only says that it is loading.
    public static UiRect Build(string name, Group? group = null, Slider? slider = null)
    {
        var cover = new LoadingCover();
        var node = new UiRect(name, At.Full())
        {
            // The splash stays over the one that the first session puts up.
            new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.Covers + (slider == null ? 0 : 1) }, cover, group ?? new(),
            cover.view,
        };
        cover.view.Add(new RawImage { Texture = cover.evening, Covers = true });
        cover.view.Add(new UiRect("Logo", At.Middle(0, 216, 1536, 432)) { new Image { Sprite = new(Logo) } });
        if (slider != null) (cover.isSplash, cover.fading, cover.words.Style, cover.words.Align) = (true, group, Theme.Caption, Corner.Left);
        node.Add(slider == null ? new UiRect("Words", At.Bottom(0, 72, 800, 60)) { cover.words } : cover.Progress(slider));
        return node;
    }

    /// The program has only just started: what comes now is seen by nobody.
    public static bool IsSplashing => splash.OrNone() is { Node.ActiveInTree: true };

    /// What the player waits for.
    public void Say(string what) => words.Value = what;

    public static void SayOnSplash(string what) => splash.OrNone()?.Say(what);

    /// Not when it is built: one that nobody puts into a scene covers nothing.
    protected override void OnCreated()
    {
        if (isSplash) splash = this;
        else below = this;
    }

    protected override void OnLateFrame()
    {
        // The splash says so, too: while it fades, these words would stand in its bar.
        words.Enabled = isSplash || !IsSplashing;

        // Both show the same picture. Two of them, one fading, would let the title pale half-way.
        if (fading != null) view.Active = fading.Alpha == 1 || below.OrNone() is not { Node.ActiveInTree: true };
    }

    protected override void OnDestroyed() => evening.Dispose();

    UiRect Progress(Slider slider) => new("Progress", At.Bottom(0, 84, 800, 28))
    {
        slider,
        new Painted((paint, bar) => paint.Text(Theme.Label, $"{slider.Share * 100:0}%", new(bar.Right - 6, bar.Bottom + 32), Theme.Text, Align.Right)),
        new UiRect("Words", At.BottomLeft(356, -34, 700, 40)) { words },
    };
}
