using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A tip of one line that explains the controls to a new player. Of "Move: left stick or W A S D", a player on a touch screen sees the stick,
/// and others see the keys. The tip is as wide as its words.</summary>
public sealed class TutorialTipUI : Manager<TutorialTipUI>
{
    public const float Height = 64;
    const float Seconds = .25f, LampRoom = 72, End = 32, Gap = 8;

    /// <summary>How far the tip moves up while it would cover the character, and while the panel of calls is open.</summary>
    const float Aside = 360, OverCalls = 96;

    readonly UiRect text = new("Tip", At.Size(100, Height));
    Tween? tweenScale;
    string tip = "";

    /// <summary>The text of the tip that is shown. Empty: there is none.</summary>
    public string Tip => text.Active ? tip : "";

    public UiRect Dress(At at)
    {
        text.Add(HudParts.Drawing(Paint));
        return new("Tips", at) { this, text.Inactive() };
    }

    public void ShowTutorialTip(string tip)
    {
        this.tip = tip;
        tweenScale?.Kill();
        text.Active = true;
        tweenScale = text.Scale(1, Seconds).Ease(Ease.OutBack).From(Vector3.Zero);
    }

    public void HideTutorialTip()
    {
        tweenScale?.Kill();
        tweenScale = text.Scale(0, Seconds).Ease(Ease.InBack).OnComplete(() => text.Active = false);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        UIScreen.OnOpen.Subscribe(this, screen =>
        {
            if (screen is EndScreen) HideTutorialTip();
        });
    }

    /// <summary>Moves the tip up while it would cover the character. The camera looks ahead to where the player aims, which can bring the character under the
    /// tip.</summary>
    protected override void OnFrame()
    {
        const float covered = .4f, clear = .46f;
        var isAside = text.Anchored.Y == Aside;
        var isDue = GameManager.IsInRaid && CameraManager.HeightOfLocalPlayer is { } height && height < (isAside ? clear : covered);
        text.Anchored = new(0, isDue ? Aside : HUDManager.Instance is { Calls._isShown: true } ? OverCalls : 0);
    }

    /// <summary>The tip's text up to the colon, and then the controls that the player uses now.</summary>
    string[] Words()
    {
        var colon = tip.IndexOf(": ", StringComparison.Ordinal);
        if (colon < 0 || tip[(colon + 2)..].Split(" or ") is not [var thumbs, var keys]) return [tip];
        string[] controls = Fingers.IsTouch ? [thumbs]
            : IsKeys(keys) ? [.. keys.Split(' ').Select(static key => Keys.NameOf(Enum.Parse<Key>(key)))]
            : [keys];
        return [tip[..(colon + 1)], .. controls];
    }

    static bool IsKeys(string words) => words.Split(' ').All(static word => word.Length == 1);
    static float WidthOf(Painter paint, string word) => word.Length == 1 ? KeyCap.Size : paint.Width(Theme.Label, word);

    void Paint(Painter paint, Rect area)
    {
        if (UIManager.Instance?.IsUIOpen() == true) return;
        var words = Words();
        var width = LampRoom + words.Sum(word => WidthOf(paint, word) + Gap) - Gap + End;
        var box = Rect.Around(area.Centre, width, Height);
        paint.Fill(box, Height / 2, Theme.Ink.Fade(.55f));
        paint.Glass(box, Height / 2);
        paint.Disc(new(box.X + Height / 2, box.Centre.Y), 24, new Ramp(Theme.Accent.Lighter(.2f), Theme.Accent));
        paint.Icon(Icon.Skill, Theme.SmallIcon, new(box.X + Height / 2, box.Centre.Y), Theme.OnAccent);
        var pen = new Vector2(box.X + LampRoom, box.Centre.Y);
        foreach (var word in words)
        {
            if (word.Length == 1) KeyCap.DrawBright(paint, pen + new Vector2(KeyCap.Size / 2, 0), word);
            else paint.Text(Theme.Label, word, pen, Theme.Text);
            pen.X += WidthOf(paint, word) + Gap;
        }
    }
}
