using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Shows what all skills together give the player.</summary>
public sealed class SkillTotals : Graphic
{
    public const float Width = 1180, Height = 204;
    private const float Step = 52, Margin = 24, FirstBonus = 160, BesideIcon = 38, Gap = 34;

    private (int Icon, string Text)[][] _lines = [];

    public SkillTotals() => HitTarget = false;

    public IEnumerable<string> Texts => _lines.SelectMany(static line => line).Select(static bonus => bonus.Text);

    protected override void OnCreated() => SkillTreeManager.OnChanged.Subscribe(this, Count);
    protected override void OnEnabled() => Count();

    private void Count()
    {
        if (SkillTreeManager.Instance is not { Skills: { Totals: var totals } skills }) return;
        List<(int, string)> found = [(Icon.Heart, $"{skills.BasicHealth + totals.HealthModifier.ToInt()} health")];
        if (totals.DashAvailable) found.Add((Icon.Dash, "Dash"));
        found.Add((Icon.Box, $"{skills.BasicCells + totals.BackpackSlotModifier} slots"));
        found.Add((Icon.Bolt, $"{totals.GearSlotUnlock} gear"));
        found.Add((Icon.Bomb, totals.QuickItemSlotUnlock == 1 ? "1 quick item" : $"{totals.QuickItemSlotUnlock} quick items"));
        if (totals.PocketSlotUnlock is > 0 and var pockets) found.Add((Icon.Outfit, pockets == 1 ? "1 pocket" : $"{pockets} pockets"));

        var fight = Gains(
            (Icon.Shoe, totals.SpeedModifier, "#% faster"), (Icon.Gun, totals.WeaponDamageModifier, "#% damage"),
            (Icon.Dash, totals.DashCooldownModifier, "Dash #% sooner"), (Icon.Person, totals.DodgeChanceModifier, "#% of hits dodged"),
            (Icon.Crosshairs, totals.BulletSpreadModifier, "Aim #% steadier"));
        var care = Gains(
            (Icon.Search, totals.DiscoverItemsModifier, "#% faster search"), (Icon.Syringe, totals.ReviveCooldownModifier, "#% faster revive"),
            (Icon.Heart, totals.HpGainWhenReviveModifier, "# health for a revive"));
        _lines = [.. new[] { [.. found], fight, care }.Where(static line => line.Length > 0).SelectMany(BreakLine)];
    }

    /// <summary>Breaks the line where it would run out of the panel.</summary>
    public static IEnumerable<(int Icon, string Text)[]> BreakLine((int Icon, string Text)[] line)
    {
        var first = 0;
        var x = FirstBonus;
        for (var i = 0; i < line.Length; i++)
        {
            var width = BesideIcon + TextMeasure.Width(Theme.Body, line[i].Text);
            if (i > first && x + width > Width - Margin)
            {
                yield return line[first..i];
                first = i;
                x = FirstBonus;
            }
            x += width + Gap;
        }
        yield return line[first..];
    }

    /// <summary>The texts of all bonuses that the player has. A bonus that shortens a time is negative. In <c>Words</c>, # stands for the number.</summary>
    private static (int, string)[] Gains(params (int Icon, Fixed Gain, string Words)[] all) =>
        [.. all.Where(static each => each.Gain.ToInt() != 0).Select(static each => (each.Icon, each.Words.Replace("#", $"{Math.Abs(each.Gain.ToInt())}")))];

    protected override void Paint(Painter paint, Rect area)
    {
        var step = Math.Min(Step, (Height - 2 * Margin) / _lines.Length);
        paint.Panel(area with { Height = 2 * Margin + _lines.Length * step });
        var y = area.Y + Margin + step / 2;
        paint.Text(Theme.Label, "So far", new Vector2(area.X + 28, y), Theme.Muted.Lighter(.1f));
        foreach (var line in _lines)
        {
            var x = area.X + FirstBonus;
            foreach (var (icon, text) in line)
            {
                paint.Icon(icon, Theme.SmallIcon, new Vector2(x + 12, y), Theme.Own);
                x += BesideIcon + Gap + paint.Text(Theme.Body, text, new Vector2(x + BesideIcon, y), Theme.Text);
            }
            y += step;
        }
    }
}
