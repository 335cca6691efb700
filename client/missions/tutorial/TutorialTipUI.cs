using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A tip of one line that explains the controls to a new player. Of "Move: left stick or W A S D", a player on a touch screen sees the stick,
/// and others see the keys. The tip is as wide as its words.</summary>
public sealed class TutorialTipUI : Manager<TutorialTipUI>
{
    public const float Height = 64;
    private const float Seconds = .25f, LampRoom = 72, End = 32, Gap = 8;

    /// <summary>How far the tip moves up while it would cover the character, and while the panel of calls is open.</summary>
    private const float Aside = 360, OverCalls = 96;

    private readonly UiRect _text = new("Tip", At.Size(100, Height));
    private Tween? _tweenScale;
    private string _tip = "";

    /// <summary>The text of the tip that is shown. Empty: there is none.</summary>
    public string Tip => _text.Active ? _tip : "";

    public UiRect Dress(At at)
    {
        _text.Add(HudParts.Drawing(Paint));
        return new("Tips", at) { this, _text.Inactive() };
    }

    public void ShowTutorialTip(string tip)
    {
        _tip = tip;
        _tweenScale?.Kill();
        _text.Active = true;
        _tweenScale = _text.Scale(1, Seconds).Ease(Ease.OutBack).From(Vector3.Zero);
    }

    public void HideTutorialTip()
    {
        _tweenScale?.Kill();
        _tweenScale = _text.Scale(0, Seconds).Ease(Ease.InBack).OnComplete(() => _text.Active = false);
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
        var isAside = _text.Anchored.Y == Aside;
        var isDue = GameManager.IsInRaid && CameraManager.HeightOfLocalPlayer is { } height && height < (isAside ? clear : covered);
        _text.Anchored = new(0, isDue ? Aside : HUDManager.Instance is { Calls.IsShown: true } ? OverCalls : 0);
    }

    /// <summary>The tip's text up to the colon, and then the controls that the player uses now.</summary>
    private string[] Words()
    {
        var colon = _tip.IndexOf(": ", StringComparison.Ordinal);
        if (colon < 0 || _tip[(colon + 2)..].Split(" or ") is not [var thumbs, var keys]) return [_tip];
        string[] controls = Fingers.IsTouch ? [thumbs]
            : IsKeys(keys) ? [.. keys.Split(' ').Select(static key => Keys.NameOf(Enum.Parse<Key>(key)))]
            : [keys];
        return [_tip[..(colon + 1)], .. controls];
    }

    private static bool IsKeys(string words) => words.Split(' ').All(static word => word.Length == 1);
    private static float WidthOf(Painter paint, string word) => word.Length == 1 ? KeyCap.Size : paint.Width(Theme.Label, word);

    private void Paint(Painter paint, Rect area)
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
