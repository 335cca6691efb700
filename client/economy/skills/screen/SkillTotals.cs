using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// What all skills together make of the player.
public sealed class SkillTotals : Graphic
{
    const int Health = 100, Cells = 12;

    (int Icon, string Text)[] bonuses = [];

    public SkillTotals() => HitTarget = false;

    protected override void OnCreated() => SkillTreeManager.OnChanged.Subscribe(this, Count);
    protected override void OnEnabled() => Count();

    void Count()
    {
        if (SkillTreeManager.Instance is not { Skills.Totals: var totals }) return;
        List<(int, string)> found = [(Icon.Heart, $"{Health + totals.HealthModifier.ToInt()} health")];
        if (totals.DashAvailable) found.Add((Icon.Dash, "Dash"));
        found.Add((Icon.Box, $"{Cells + totals.PackpackSlotModifier} cells"));
        found.Add((Icon.Bolt, $"{totals.GearSlotUnlock} gear"));
        found.Add((Icon.Bomb, totals.QuickItemSlotUnlock == 1 ? "1 quick item" : $"{totals.QuickItemSlotUnlock} quick items"));
        if (totals.PocketSlotUnlock is > 0 and var pockets) found.Add((Icon.Lock, pockets == 1 ? "1 pocket" : $"{pockets} pockets"));
        bonuses = [.. found];
    }

    protected override void Paint(Painter paint, Rect area)
    {
        paint.Panel(area);
        paint.Text(Theme.Label, "So far", new Vector2(area.X + 28, area.Centre.Y), Theme.Muted.Lighter(.1f));
        var x = area.X + 160;
        foreach (var (icon, text) in bonuses)
        {
            paint.Icon(icon, Theme.SmallIcon, new Vector2(x + 12, area.Centre.Y), Theme.Own);
            x += 72 + paint.Text(Theme.Body, text, new Vector2(x + 38, area.Centre.Y), Theme.Text);
        }
    }
}
