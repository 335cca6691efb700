/*
 * Lays out a tree's categories from left to right and draws their headings and links. BuildContent
 * makes the cards once and gives each category's painting callback the same array that fills its
 * row. PaintCategory therefore reads the cards' current state whenever it draws, so a link changes
 * its colour without a rebuild.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>A tree: its categories side by side, each with its own cards.</summary>
public sealed class SkillTreeUI : SkillPanel
{
    private const float Gap = 40, BetweenCategories = 100, TitleY = 212;

    protected override UpgradeTree? Current => SkillTreeManager.Instance?.Skills.GetCurrentSkillTree(Type);

    protected override UiRect BuildContent(UpgradeTree tree)
    {
        var all = new UiRect("Categories");
        var x = PaddingLeft;
        foreach (var category in ((SkillTree)tree).Categories)
        {
            // The last card has no gap after it: three cards take 3 * 300 - 40 = 860.
            var width = category.Upgrades.Length * (SkillTreeUpgradeUI.Width + Gap) - Gap;
            var row = new UiRect("Cards", At.Size(width, SkillTreeUpgradeUI.Height)) { new Row { Spacing = Gap } };
            SkillTreeUpgradeUI[] cards = [.. category.Upgrades.Select(Card)];
            foreach (var card in cards) row.Add(card.Dress());
            all.Add(new UiRect(category.Name, At.Left(x + width / 2, 0, width, Height))
            {
                HudParts.Drawing((paint, area) => PaintCategory(paint, area, category, cards)), row,
            });
            x += width + BetweenCategories;
        }
        all.AnchorMin = Corner.Middle;
        all.AnchorMax = Corner.Middle;
        // By now, x holds the left padding, all widths and a space of 100 after each category,
        // even the last.
        all.SizeDelta = new(x, Height);
        return all;
    }

    /// <summary>Draws the category's name and the links between its cards. A link is bright if the card that it leads to is unlocked.</summary>
    private static void PaintCategory(Painter paint, Rect area, SkillTreeCategory category, SkillTreeUpgradeUI[] cards)
    {
        var isOpen = category.IsAvailable();
        var y = area.Centre.Y - TitleY;
        paint.Text(Theme.Title, category.Name, new(area.X + 6, y), isOpen ? Theme.Text : Theme.Muted);
        if (!isOpen) paint.Text(Theme.Caption, category.Requirements[0].GetDescription(), new(area.Right - 6, y), Theme.Muted, Align.Right);
        for (var i = 1; i < cards.Length; i++)
        {
            // Link i fills the gap before card i: link 1 starts at 300 - 40 = 260, the first
            // card's right edge. The spacing must match that of the row in BuildContent.
            var link = new Rect(area.X + i * (SkillTreeUpgradeUI.Width + Gap) - Gap, area.Centre.Y - 6, Gap, 12);
            paint.Fill(link, 0, cards[i].State == SkillTreeUpgradeUI.CardState.Locked ? Theme.Trough : Theme.Own);
        }
    }
}
