using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A short view of the battle pass, over the board where its missions hang. A press opens the pass.</summary>
public sealed class BattlePassPopup : Graphic
{
    private const float Width = 320, Height = 96;

    private int _level, _points, _most = 1;

    public string LevelText => $"{_level}";
    public string TextProgress => $"{_points:N0} / {_most:N0}";
    public string TimerBattlePass => BattlePassManager.Instance!.TimeLeft;

    /// <summary>Builds the view. Once the mission board is open, it hangs above the board, in place of the board's sign.</summary>
    public static UiRect Build()
    {
        var popup = HudParts.Above("Battle pass", 0, new(Width, Height));
        popup.Get<Canvas>()!.TakesHits = true;
        popup.Add(new JuicyButton { Clicked = { static () => UIManager.Instance!.ShowPopup<BattlePassScreen>() } });
        popup.Add(new BattlePassPopup { HitTarget = false });
        return popup;
    }

    public void SetData(int level, int currentXP, int maxXP) => (_level, _points, _most) = (level, currentXP, maxXP);

    protected override void OnCreated()
    {
        BattlePassManager.OnChanged.Subscribe(this, UpdateData);
        UpdateData();
    }

    protected override void Paint(Painter paint, Rect area)
    {
        paint.LowShadow(area, Theme.Wide);
        paint.Fill(area, Theme.Wide, Theme.Panel);
        paint.LitEdge(area, Theme.Wide, .16f, .03f);
        LevelDisc.Draw(paint, new(area.X + 48, area.Centre.Y), _level);
        paint.Text(Theme.Caption, TextProgress, new(area.X + 96, area.Y + 28), Theme.Text);
        Bar.Draw(paint, new(area.X + 94, area.Centre.Y - 6, area.Width - 118, 14), _points / (float)_most, Theme.Accent);
        paint.Text(Theme.Caption, TimerBattlePass, new(area.X + 96, area.Bottom - 22), Theme.Muted.Lighter(.2f));
    }

    private void UpdateData()
    {
        var pass = BattlePassManager.Instance!.Current;
        SetData(pass.GetLevelBattlePass(), pass.XPBattlePass, pass.MaxXP);
    }
}
