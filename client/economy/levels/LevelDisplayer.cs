using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The player's level at home, and how far it is to the next.</summary>
public sealed class LevelDisplayer : JuicyButton
{
    private const float Smallest = .7f, Line = 276;

    private (string Name, float Room, string Shown) _cut = ("", 0, "");
    private int _level;
    private string _amountXP = "";

    /// <summary>How far the player is from this level to the next, from 0 to 1.</summary>
    public float SliderXP { get; private set; }

    public static UiRect Build(At at)
    {
        var display = new LevelDisplayer();
        return new("Level", at) { display, HudParts.Drawing(display.PaintLevel) };
    }

    public void UpdateAmount()
    {
        var levels = LevelManager.Instance!;
        var (within, whole) = (levels.GetCurrentLevelXP(), levels.GetCurrentLevelMaxXP());
        _level = levels.CurrentLevelDisplay;
        SliderXP = within / (float)Math.Max(1, whole);
        _amountXP = $"{within:N0} / {whole:N0}";
    }

    protected override void OnCreated()
    {
        Clicked.Subscribe(this, static () => UIManager.Toast("Gain XP by playing raids"));
        LevelManager.OnChangedXP.Subscribe(this, (_, _) => UpdateAmount());
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (_level == 0 && LevelManager.Instance is { IsInit: true }) UpdateAmount();
    }

    private void PaintLevel(Painter paint, Rect area)
    {
        if (_level == 0) return;
        paint.Glass(area, area.Height / 2);
        LevelDisc.Draw(paint, new Vector2(area.X + 45, area.Centre.Y), _level);

        // A long name gets the upper line for itself, because it would be too small to read beside the figures.
        var name = SocialManager.Instance?.Account.DisplayName ?? "";
        var figures = paint.Width(Theme.Caption, _amountXP) + 12;
        var isLong = paint.Width(Theme.Label, name) * Smallest > Line - figures;
        PaintName(paint, name, new(area.X + 96, area.Y + 30), room: isLong ? Line : Line - figures);
        paint.Text(Theme.Caption, _amountXP, new Vector2(area.Right - 28, area.Y + (isLong ? 62 : 31)), Theme.Muted.Lighter(.2f), Align.Right);
        Bar.Draw(paint, new Rect(area.X + 94, area.Y + 54, Line + 2 - (isLong ? figures : 0), 16), SliderXP, Theme.Accent);
    }

    /// <summary>Draws long names smaller, and cuts them where they would be too small to read.</summary>
    private void PaintName(Painter paint, string name, Vector2 place, float room)
    {
        if ((name, room) != (_cut.Name, _cut.Room)) _cut = (name, room, TextMeasure.Cut(Theme.Label, name, room / Smallest));

        // Rounds the size of the letters: between two whole sizes they would be blurred.
        var share = MathF.Min(1, room / MathF.Max(1, paint.Width(Theme.Label, _cut.Shown)));
        paint.Text(Theme.Label with { Size = MathF.Floor(Theme.Label.Size * share) }, _cut.Shown, place, Theme.Text);
    }
}
