namespace Draskel.Client.Tests;

public sealed class HealthDisplayTests : HudTest
{
    [Fact]
    public void The_own_bar_follows_the_player_from_home_into_a_raid_and_trails_his_losses()
    {
        StartAtHome();
        HurtTo(10);
        StartSafeRaid();
        var bar = Part<HealthDisplayer>();
        Assert.Equal(($"{MyMaxHealth}", 1f, true), (bar.GetHealthValueString(), bar.GetDelayedFillAmount(), bar.IsShown));

        HurtTo(MyMaxHealth / 2);
        Pass(.5f);
        Assert.Equal(.5f, bar.GetFillAmount());
        Assert.Equal(.75f, bar.GetDelayedFillAmount(), .001f);
        Pass(.6f);
        Assert.Equal(.5f, bar.GetDelayedFillAmount());

        HurtTo(0);
        Assert.False(bar.IsShown);
    }

    [Fact]
    public void A_bar_over_somebody_shows_only_while_he_is_hurt_and_hears_nobody_else()
    {
        StartAtHome();
        var bar = HealthDisplayer.BuildAbove(2);
        GameManager.Instance!.LocalView!.Node.Add(bar.Node);
        MyHealth.CurrentValue--;
        Tell(new EventDamaged { damageInfo = new() { Value = 1 } });
        Assert.False(bar.IsShown);

        HurtTo(50);
        Assert.True(bar.IsShown);
        HealTo(MyMaxHealth);
        Assert.False(bar.IsShown);
    }

    [Theory]
    [InlineData(false, 40)]
    [InlineData(true, 30)]   // its first portion has come already
    public void A_cure_shows_what_it_will_still_bring(bool prewarm, int coming)
    {
        StartAtHome();
        HurtTo(20);
        var cure = new HealingOverTime { Duration = 4, TickRate = 1, ValuePerTick = 10, Prewarm = prewarm };
        Tell(new EventHealingOverTimeStarted { Entity = Q.Me, HealingOverTime = cure });
        Assert.Equal((20f + coming) / MyMaxHealth, Part<HealthDisplayer>().HealPreview, .001f);
        Tell(new EventHealingOverTimeEnded { Entity = Q.Me });
        Assert.Equal(0, Part<HealthDisplayer>().HealPreview);
    }

    [Fact]
    public void Steel_covers_the_share_that_armour_adds_and_goes_with_the_armour_only()
    {
        StartAtHome();
        Frame();
        var armor = Part<ArmorDisplayer>();
        Assert.Equal(MyHealth.MaxValue / (float)MyMaxHealth, ((UiRect)armor.Node).AnchorMin.X, .1f);

        Tell(new EventInventoryItemDroppedFromSlot { Owner = Q.Me, slot = EquipmentSlotType.Weapon });
        Assert.Equal((1, false), (armor.Alpha, armor.animationPlaying));
        Tell(new EventInventoryItemDroppedFromSlot { Owner = Q.Me, slot = EquipmentSlotType.Armor });
        Assert.True(armor.animationPlaying);
        Pass(1.1f);
        Assert.Equal((0, false), (armor.Alpha, armor.animationPlaying));

        Tell(new EventArmorEquipped { owner = Q.Me });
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
        var (edges, third) = (Part<DamageVignetteController>(), MyMaxHealth / 3);
        HurtTo(third + hurtTo);
        Assert.Equal(1, edges._canvasGroup.Alpha);
        if (healedTo != null) HealTo(third + healedTo.Value);
        Pass(2);
        Assert.Equal((beats, beats), (edges.IsPulsing, edges._canvasGroup.Alpha > 0));
    }

    [Fact]
    public void Who_is_down_sees_his_seconds_until_somebody_helps()
    {
        StartAtHome();
        var rings = LastStandTimerView.BuildBoth();
        GameManager.Instance!.LocalView!.Node.Add(rings);
        var (death, help) = (rings.InChildren<LastStandDeathCountdownView>()!, rings.InChildren<LastStandRecoveryTimerView>()!);
        ref var state = ref Q.FV.Ref<LastStand>(Q.Me);
        (state.DeathCountDown, state.DelayBeforeDeath, state.RecoveryTimer, state.RecoveryDuration) = (Fixed.Ratio(72, 10), 20, 1, 4);

        Tell(new EventLastStandStarted { Source = Q.Me });
        Frame();
        Assert.Equal(("8", .25f), (death._countdownText.Value, help.FillAmount));
        Assert.Equal(.36f, death.FillAmount, .001f);

        Tell(new EventStartedRecoveringFromLastStand { Source = Q.Me });
        Pass(.5f);
        Assert.Equal((false, true, true), (death.IsVisible, help.IsVisible, help._healEffect.IsPlaying));

        Tell(new EventRecoveredFromLastStand { Source = Q.Me });
        Assert.Equal((false, true), (help._healEffect.IsPlaying, help._recoverEffect.IsPlaying));
        Pass(.5f);
        Assert.False(help.IsVisible);
    }
}
