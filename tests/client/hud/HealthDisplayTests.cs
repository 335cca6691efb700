/*
 * Checks how the HUD tells the player about his health: his bar, the loss that trails it, the end
 * a cure will reach, the cover of steel for armour and the warning at the edges. Each test starts
 * a session through HudTest, changes health or raises an event, lets frames pass and reads the
 * state of the parts. HurtTo and HealTo write the health and tell of it in one go, so a test that
 * wants an event without a change shows it by itself.
 */
namespace Draskel.Client.Tests;

public sealed class HealthDisplayTests : HudTest
{
    /// <summary>The player's own bar. Those of other players are on their pins.</summary>
    private static HealthDisplayer OwnBar => Hud.Node.AllInChildren<HealthDisplayer>(inactive: true).Single(bar => bar.IsLocal);

    [Fact]
    public void The_own_bar_follows_the_player_from_home_into_a_raid_and_trails_his_losses()
    {
        StartAtHome();
        HurtTo(10);
        StartSafeRaid();
        var bar = OwnBar;
        Assert.Equal(($"{MyMaxHealth}", 1f, true), (bar.GetHealthValueString(), bar.GetDelayedFillAmount(), bar.IsShown));

        // The trailing fill is halfway from 1 to .5 after half a second, thus .75, while the bar
        // itself is at .5 already. After 1.1 s both agree.
        HurtTo(MyMaxHealth / 2);
        Pass(.5f);
        Assert.Equal(.5f, bar.GetFillAmount());
        Assert.Equal(.75f, bar.GetDelayedFillAmount(), .001f);
        Pass(.6f);
        Assert.Equal(.5f, bar.GetDelayedFillAmount());

        HurtTo(0);
        Frame();
        Assert.False(bar.IsShown);
    }

    [Fact]
    public void A_bar_over_somebody_shows_only_while_he_is_hurt()
    {
        StartAtHome();
        var bar = HealthDisplayer.BuildAbove(2);
        // The bar hangs on the player's own figure, so HurtTo and HealTo change the health that it
        // shows.
        GameManager.Instance!.LocalView!.Node.Add(bar.Node);
        Frame();
        Assert.False(bar.IsShown);
        HurtTo(50);
        Frame();
        Assert.True(bar.IsShown);
        HealTo(MyMaxHealth);
        Frame();
        Assert.False(bar.IsShown);
    }

    [Theory]
    [InlineData(8)]
    [InlineData(9)]     // the last half second brings nothing more
    public void A_cure_shows_where_it_will_end_until_it_has(int halfSeconds)
    {
        StartAtHome();
        HurtTo(20);
        // One tick of 10 a second lifts 20 to 60, in 4 s as in 4.5 s. A preview that counted 45 or
        // 50 would differ from the fill at the end.
        Q.FP.Set(Q.Me, new HealingOverTime { Duration = Fixed.Ratio(halfSeconds, 2), TickRate = 1, ValuePerTick = 10, IsPlaying = true });
        Frame(3);
        var promised = OwnBar.HealPreview;
        Assert.True(promised > 20f / MyMaxHealth);
        Pass(2);
        Assert.Equal(promised, OwnBar.HealPreview, .001f);
        Pass(3);
        Assert.Equal((promised, 0f), (OwnBar.GetFillAmount(), OwnBar.HealPreview));
    }

    [Fact]
    public void Hits_that_were_only_guessed_leave_bar_and_edges_as_they_were()
    {
        StartAtHome();
        Frame();
        // MyHealth isn't written, so it stays full while the event claims a loss of 90.
        SimulationEvents.Show(new EventDamaged { DamageInfo = new() { Target = Q.Me, Value = 90 } });
        Part<DamageVignetteController>().OnHit(isLow: true);
        Pass(2);
        Assert.Equal((1f, false), (OwnBar.GetFillAmount(), Part<DamageVignetteController>().IsPulsing));
    }

    [Fact]
    public void Steel_covers_the_share_that_armour_adds_and_goes_with_the_armour_only()
    {
        StartAtHome();
        Frame();
        var armor = Part<ArmorDisplayer>();
        // Steel begins where the health without armour ends: with 100 of 150, at about .67 of the
        // bar.
        Assert.Equal(MyHealth.MaxValue / (float)MyMaxHealth, ((UiRect)armor.Node).AnchorMin.X, .1f);

        Tell(new EventInventoryItemDroppedFromSlot { Owner = Q.Me, Slot = EquipmentSlotType.Weapon });
        Assert.Equal((1, false), (armor.Alpha, armor.AnimationPlaying));
        Tell(new EventInventoryItemDroppedFromSlot { Owner = Q.Me, Slot = EquipmentSlotType.Armor });
        Assert.True(armor.AnimationPlaying);
        Pass(1.1f);
        Assert.Equal((0, false), (armor.Alpha, armor.AnimationPlaying));

        Tell(new EventArmorEquipped { Owner = Q.Me });
        Pass(1);
        Assert.Equal((1, 1), (armor.Alpha, armor.Node.LocalScale.X));
    }

    [Theory]
    [InlineData(1, null, false)]
    [InlineData(0, null, true)]    // a third is low
    [InlineData(-10, 0, true)]
    [InlineData(-10, 1, false)]    // healed while the flash still runs
    public void The_edges_beat_while_a_third_or_less_is_left(int hurtTo, int? healedTo, bool beats)
    {
        StartAtHome();
        // Whole division rounds down: of 100, a third is 33, so 34 leaves the edges calm.
        var (edges, third) = (Part<DamageVignetteController>(), MyMaxHealth / 3);
        HurtTo(third + hurtTo);
        Assert.Equal(1, edges.CanvasGroup.Alpha);
        if (healedTo != null) HealTo(third + healedTo.Value);
        // Two seconds outlast the flash of the hit, so from then on only the beat can keep alpha
        // above 0.
        Pass(2);
        Assert.Equal((beats, beats), (edges.IsPulsing, edges.CanvasGroup.Alpha > 0));
    }
}
