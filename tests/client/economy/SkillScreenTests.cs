/*
 * Drives the skills' screen with keys, clicks and direct calls, and checks what it shows against
 * the state of the skill trees. A skill goes through stages: TryUpgrade takes the price and starts
 * a timer, the timer ends, and a visit to the screen then raises the level. Tests end the timer
 * themselves to get there quickly, or set the level directly where the way to it doesn't matter.
 * The skills in Track build on each other: the first is free, and the second costs 150 gold.
 */
namespace Draskel.Client.Tests;

/// <summary>Uses the skills' screen mostly with keys, like a player without a mouse.</summary>
public sealed class SkillScreenTests : MenuTest
{
    private static SkillTreeScreen Screen => Ui.GetScreen<SkillTreeScreen>()!;
    private static SkillTreeManager Manager => SkillTreeManager.Instance!;
    private static SkillTreeLinearUpgrade[] Track => Manager.Skills.GetCurrentSkillTreeLinear(UpgradeTree.TypeSkillTree.Player)!.Upgrades;

    [Fact]
    public void Keys_alone_find_a_skill_buy_it_and_lead_out_again()
    {
        ResourceManager.Instance!.Gold.Set(200);
        Open<SkillTreeScreen>();
        Frame(40);
        Strike(Key.Down);
        // Enter may meet something other than a skill, such as a tab, so the selection moves down
        // until the details of a skill open.
        while (Screen.Details.CurrentUpgrade == null)
        {
            Strike(Key.Enter);
            if (Screen.Details.CurrentUpgrade == null) Strike(Key.Down);
        }
        Assert.Equal("Dash", Screen.Details.CurrentUpgrade.UpgradeLink.Name);

        // The dash is free, and learnt at once.
        Strike(Key.Enter);
        Assert.True(Manager.UpgradeStats.DashAvailable);
        Assert.Null(Screen.Details.CurrentUpgrade);

        Strike(Key.Right);
        Strike(Key.Enter);
        Strike(Key.Enter);
        // The second skill has cost 150 of the 200 gold. With 50 left, its price would now be 100
        // too high, but a skill that is already paid for must not ask for more.
        Assert.Equal((50, true), (ResourceManager.Instance.Gold.Amount, Track[1].IsInProcess()));
        Assert.DoesNotContain(Screen.Details.Node.AllInChildren<Text>(), static line => line.Value == "100 Gold more");

        Strike(Key.Escape);
        Assert.True(Screen.IsOpen);
        Assert.Null(Screen.Details.CurrentUpgrade);
        Strike(Key.Escape);
        Assert.False(Screen.IsOpen);
    }

    /// <summary>The row of skills must not open scrolled beyond its edge: it would spring back before the player's eyes.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(6)]
    public void The_row_stands_still_when_the_screen_first_opens(int learnt)
    {
        // Six learnt skills move the place where the row should open to the right, while without
        // any it opens at its start.
        foreach (var upgrade in Track[..learnt]) upgrade.UpgradeLink.SetLevelUpgrade(1);
        Ui.ShowPopup<SkillTreeScreen>();
        var row = Screen.Node.InChildren<ScrollArea>()!.Content;
        // A set keeps each different position once, so a single entry after 60 frames means that
        // the row hasn't moved by even a fraction.
        HashSet<float> places = [];
        for (var i = 0; i < 60; i++)
        {
            Frame();
            places.Add(row.Anchored.X);
        }
        // The one position has to be 0 if nothing is learnt, and must not be 0 if six skills are.
        Assert.Equal(learnt == 0, Assert.Single(places) == 0);
    }

    [Fact]
    public void The_row_stands_still_under_the_details_of_a_skill()
    {
        Open<SkillTreeScreen>();
        Frame(40);
        var card = Screen.Shown!.Cards[1];
        var place = card.Node.Position;
        // The wheel acts on what lies under the mouse, so the mouse must be over the row, or the
        // test would pass for the wrong reason.
        Input.Mouse = UiCamera.ToScreen(card.Rectangle.ToWorld(default));
        card.ClickOnUpgrade();
        Frame(2);
        Turn();
        Assert.Equal(place, card.Node.Position);

        Strike(Key.Escape);
        // The same turn of the wheel moves the row once the details are closed, which proves that
        // they were what held it.
        Turn();
        Assert.NotEqual(place, card.Node.Position);

        // The wheel is set back after one frame, so that it counts as a single turn. The frames
        // after it let the row roll to a stop.
        void Turn()
        {
            Input.Wheel = -5;
            Frame();
            Input.Wheel = 0;
            Frame(30);
        }
    }

    [Fact]
    public void Who_has_paid_for_a_skill_is_told_at_home_when_it_is_ready()
    {
        BuildSecond();
        Frame(40);

        // The tap on the banner must both open the screen and collect the skill, hence level 1.
        Click(Assert.Single(Scenes.FindAll<NotificationPopup>()).Node.Children[0]);
        Frame(40);
        Assert.Equal((true, 1), (Screen.IsOpen, Track[1].UpgradeLink.CurrentLevel));
    }

    [Fact]
    public void Nobody_is_sent_to_the_skills_that_he_has_open()
    {
        BuildSecond();
        Frame(10);
        Assert.Single(Scenes.FindAll<NotificationPopup>());

        // The banner is already there when the screen opens, so it has to be taken away, not just
        // held back.
        Open<SkillTreeScreen>();
        Assert.Empty(Scenes.FindAll<NotificationPopup>());
    }

    [Fact]
    public void Whoever_opens_his_skills_has_what_was_built_in_any_tree()
    {
        ResourceManager.Instance!.Gold.Set(2000);
        // This skill belongs to a tree other than the one the screen opens with, and its level
        // must rise all the same.
        var pockets = Manager.Skills.All.First(static tree => tree.Type == UpgradeTree.TypeSkillTree.StashPlayer).All
            .First(static upgrade => upgrade.UpgradeLink.Name == "Pockets");
        var before = pockets.UpgradeLink.CurrentLevel;
        Assert.True(Manager.TryUpgrade(pockets, out _));
        pockets.Timer!.EndTimer();

        Open<SkillTreeScreen>();
        Assert.Equal(before + 1, pockets.UpgradeLink.CurrentLevel);
    }

    /// <summary>Only one skill of a tree is built at a time, so all others are blocked meanwhile. If the player can't afford one of them either, its price must
    /// still show that.</summary>
    [Fact]
    public void What_is_too_dear_says_so_also_while_something_else_is_built()
    {
        // 150 gold is enough for either card, but not for the second once the first is paid. No
        // frame passes before the last check, so the colour must follow the gold at once.
        ResourceManager.Instance!.Gold.Set(150);
        Open<SkillTreeScreen>();
        Screen.Show(UpgradeTree.TypeSkillTree.StashPlayer);
        Frame(2);
        var cards = Screen.Shown!.Cards;
        Assert.NotEqual(Engine.Themes.Theme.TooDear, cards[1].PriceColor);
        Assert.True(Manager.TryUpgrade(cards[0].CurrentUpgrade, out _));
        Assert.Equal(Engine.Themes.Theme.TooDear, cards[1].PriceColor);
    }

    [Fact]
    public void Who_has_enough_for_a_skill_reads_that_another_one_is_built_first()
    {
        ResourceManager.Instance!.Gold.Set(5000);
        Open<SkillTreeScreen>();
        Screen.Show(UpgradeTree.TypeSkillTree.StashPlayer);
        Frame(2);
        var cards = Screen.Shown!.Cards;
        cards[1].ClickOnUpgrade();
        Frame(2);
        Assert.Equal(Engine.Widgets.ButtonStyle.Next, Screen.Details.UpgradeButton.Style);

        // The details of the second skill stay open while the first is begun. Their button must
        // change although the gold still suffices, and name the skill that stands in the way.
        Assert.True(Manager.TryUpgrade(cards[0].CurrentUpgrade, out _));
        Frame(2);
        Assert.NotEqual(Engine.Widgets.ButtonStyle.Next, Screen.Details.UpgradeButton.Style);
        Assert.Contains(Screen.Details.Node.AllInChildren<Text>(), text => text.Value == $"First: {cards[0].CurrentUpgrade.UpgradeLink.Name}");
    }

    [Theory]
    [InlineData(0, 2, 0)]
    [InlineData(1, 1, 1)]   // only gold is missing
    public void A_refused_skill_costs_nothing(int learnt, int asked, int told)
    {
        for (var i = 0; i < learnt; i++) Track[i].UpgradeLink.SetLevelUpgrade(1);
        Open<SkillTreeScreen>();
        Frame(40);
        Screen.Shown!.GetUIUpgrade(Track[asked].IdUpgrade)!.ClickOnUpgrade();
        Frame(2);
        var look = Screen.Details.UpgradeButton.Style;
        Assert.NotEqual(Engine.Widgets.ButtonStyle.Next, look);

        Click(Screen.Details.UpgradeButton.Node);

        Assert.False(Track[asked].IsInProcess());
        // The button answers the refused click with another look for a moment, and has its old one
        // back 20 frames later.
        Assert.NotEqual(look, Screen.Details.UpgradeButton.Style);
        Frame(20);
        Assert.Equal(look, Screen.Details.UpgradeButton.Style);
        Assert.Equal(told, Events("HQ_Skills_not_enough_gold").Length);
    }

    [Fact]
    public void Scrolling_through_the_skills_makes_no_garbage()
    {
        var screen = Open<SkillTreeScreen>();
        Frame(60);
        var list = screen.Shown!.Node.Get<ScrollArea>()!;
        var way = 0f;
        // A first run outside the measurement lets everything that is created only once come into
        // being, so that the measured run counts just what scrolling itself allocates.
        Move();

        Assert.Equal(0, Garbage.Of(Move));

        void Move()
        {
            for (var i = 0; i < 40; i++)
            {
                // The way goes on from run to run: the first run covers about 0 to .4, and the
                // next begins there. The remainder leads back to the start before 1 is passed.
                list.Normalized = new(way = (way + .01f) % 1, 1);
                Frame();
            }
        }
    }

    [Fact]
    public void Each_skill_has_a_sign_and_each_tree_a_place_on_the_screen()
    {
        foreach (var tree in Manager.Skills.All)
        {
            // The player's row is drawn in a different way from the branched trees, so the kind of
            // tree decides which method shows it.
            if (tree is SkillTreeLinear) Screen.ShowLinear(tree.Type);
            else Screen.Show(tree.Type);
            Frame(2);
            Assert.All(tree.All, upgrade => Assert.NotNull(Screen.Shown!.GetUIUpgrade(upgrade.IdUpgrade)));
            // The skull counts as a missing sign here, so no skill may have it.
            Assert.All(tree.All, upgrade => Assert.NotEqual(Engine.Themes.Icon.Skull, SkillIcons.Of(upgrade.UpgradeLink)));
        }
    }

    [Fact]
    public void Whatever_a_player_learns_for_his_raids_shows_in_what_he_has_so_far()
    {
        Open<SkillTreeScreen>();
        var totals = Assert.Single(Scenes.FindAll<SkillTotals>());
        foreach (var upgrade in Manager.Skills.All.Where(static tree => tree.Type != UpgradeTree.TypeSkillTree.StashPlayer).SelectMany(static tree => tree.All))
        {
            // The texts are copied before the level changes. Levels aren't set back, so each skill
            // is compared with the totals of all those before it.
            string[] before = [.. totals.Texts];
            upgrade.UpgradeLink.SetLevelUpgrade(1);
            Assert.False(before.SequenceEqual(totals.Texts), $"{upgrade.UpgradeLink.GetType().Name} changes nothing there. Give it a place in SkillTotals.Count.");
        }
    }

    [Fact]
    public void However_much_a_player_learns_it_stays_on_its_panel()
    {
        (int, string Text)[] all = [.. Enumerable.Range(10, 9).Select(static percent => (0, $"{percent}% faster revive"))];
        // Nine texts of equal length, from 10% to 18%, break into lines of four, four and one.
        // None may be lost or change its place.
        var lines = SkillTotals.BreakLine(all).ToArray();
        Assert.Equal(all, lines.SelectMany(static line => line));
        Assert.Equal([4, 4, 1], lines.Select(static line => line.Length));
    }

    /// <summary>Pays for the player's second skill and ends its timer: it waits for him to collect it.</summary>
    private static void BuildSecond()
    {
        // The second skill can be bought only after the first, and 200 gold covers its price of
        // 150.
        Track[0].UpgradeLink.SetLevelUpgrade(1);
        ResourceManager.Instance!.Gold.Set(200);
        Assert.True(Manager.TryUpgrade(Track[1], out _));
        Track[1].Timer!.EndTimer();
    }
}
