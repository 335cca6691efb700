namespace Draskel.Client.Tests;

public sealed class DeviceViewTests : StagedTest
{
    private static bool Somewhere(EffectLook look) => Scenes.FindAll<ParticleEffect>().Any(effect => effect.Look == look && effect.IsPlaying);

    [Fact]
    public void A_barrel_flashes_swells_and_is_gone_in_a_blast_as_large_as_its_damage()
    {
        var barrel = Put("barrel", 0, 6);
        var view = NodeOf(barrel).Get<ExplosiveBarrelView>()!;
        Stage.Hurt(barrel, 1);
        Frame();
        Assert.True(Flashes(view.Node));

        Stage.Kill(barrel);
        Seconds(.9f);
        Assert.True(Plays(view.Node, EffectLooks.Fuse) && view.Model.Node.LocalScale.X > 1.2f && !Somewhere(EffectLooks.Explosion));
        Assert.True(view.Model.SharedMaterials[0]["_EmissionColor"].R > 200);
        Assert.Equal(2 * 3.2f, Assert.Single(Scenes.FindAll<ImpactZoneDisplayer>()).Node.Scale.X, .01f);
        Seconds(.3f);
        Assert.False(view.Node.Active);
        var blast = Assert.Single(Scenes.FindAll<ParticleEffect>(), effect => effect.Look == EffectLooks.Explosion);
        Assert.Equal(3.2f / 2.6f, blast.Node.Scale.X, .01f);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Mines_and_fires_show_one_side_only_that_of_their_maker(bool isMine)
    {
        var (mine, fire) = (Stage.Put("mine", 0, 5), Stage.Put("fire", 5, 0));
        Q.FV.Ref<Mine>(mine).Emitter = Q.FV.Ref<DamageArea>(fire).Emitter = isMine ? Q.Me : EntityHandle.None;
        Frame(3);
        var (mineView, fireView) = (NodeOf(mine).Get<MineView>()!, NodeOf(fire).Get<DamageAreaView>()!);
        Assert.Equal((isMine, !isMine), (mineView.AllyVersion.VersionObject.Active, mineView.OpponentVersion.VersionObject.Active));
        Assert.Equal((isMine, !isMine), (fireView.AllyVersion.VersionObject!.Active, fireView.OpponentVersion.VersionObject!.Active));

        Seconds(5);
        Assert.DoesNotContain(Scenes.FindAll<ParticleEffect>(), effect => effect.Look == EffectLooks.Fire);
    }

    [Fact]
    public void Barrels_and_mines_calm_down_when_it_was_only_guessed_that_they_go_off()
    {
        var (barrel, mine) = (Put("barrel", 0, 6), Put("mine", 4, 6));
        Seconds(1.5f);
        SimulationEvents.Show(new EventBarrelStartedExploding { Source = barrel });
        SimulationEvents.Show(new EventMineStartedExploding { Source = mine, Mine = Q.FV.Ref<Mine>(mine) });
        Seconds(.2f);
        Assert.True(Plays(NodeOf(barrel), EffectLooks.Fuse) && Plays(NodeOf(mine), EffectLooks.Fuse));

        Seconds(1.5f);
        Assert.False(Plays(NodeOf(barrel), EffectLooks.Fuse) || Plays(NodeOf(mine), EffectLooks.Fuse));
        Assert.Empty(Scenes.FindAll<ImpactZoneDisplayer>());
        var model = NodeOf(barrel).Get<ExplosiveBarrelView>()!.Model;
        Assert.Equal((1f, (byte)0), (model.Node.LocalScale.X, model.SharedMaterials[0]["_EmissionColor"].R));
        Assert.True(NodeOf(mine).Get<MineView>()!.RelevantVersion.IdleEffect.IsPlaying);
    }

    /// <summary>The fire burns before its view is created, as for a player who comes back to the raid.</summary>
    [Fact]
    public void A_fire_that_burnt_before_it_is_seen_is_seen()
    {
        var fire = Stage.Put("fire", 5, 0);
        Q.FV.Ref<DamageArea>(fire).LifeTime = 1;
        Frame(4);
        Assert.True(Somewhere(EffectLooks.Fire));
    }

    [Fact]
    public void A_station_is_offered_once_and_shows_its_field()
    {
        var station = Put("station", 0, 1.3f);
        Assert.Equal("Use Healing Station", Offer);

        // Uses the station by a command, without a press on the button that offers it.
        Stage.Use(station);
        Seconds(.1f);
        Assert.Equal("", Offer);
        foreach (var z in (float[])[-4, 0])
        {
            Stage.Walk(0, z);
            Seconds(.5f);
        }
        Assert.Equal(("", true), (Offer, Somewhere(AreaLooks.HealingField)));
    }

    [Fact]
    public void An_opponents_turret_marks_as_much_as_it_reaches()
    {
        var turret = Put("map_turret", 0, 4);
        var fan = NodeOf(turret).Get<AutomaticTurretView>()!.RangeIndicator;
        Assert.Equal(Q.FV.Ref<TargetProvider>(turret).Distance.ToFloat(), fan.Node.LocalScale.Z, .01f);
    }

    [Fact]
    public void A_hacked_turret_folds_up_comes_back_as_ours_and_lets_the_hacker_be()
    {
        var turret = Put("map_turret", 0, 1.3f);
        var view = NodeOf(turret).Get<AutomaticTurretView>()!;
        Q.FV.Ref<AutomaticTurret>(turret).StartDeploying(Q.FV, turret);
        Seconds(2);
        var standing = view.Pivot.Position.Y;
        Assert.Equal(("Hack Turret", true, new Color(255, 0, 0)), (Offer, view.Outline.Enabled, view.Laser.Start));
        Assert.Equal(Q.Me, Q.FV.Ref<TargetProvider>(turret).TargetEntity);

        Stage.Use(turret);
        Seconds(1.5f);
        Assert.True(view.Pivot.Position.Y < standing - .2f);
        Seconds(3);
        Assert.Equal((standing, false, new Color(0, 255, 0)), (view.Pivot.Position.Y, view.Outline.Enabled, view.Laser.Start));
        Assert.True(Q.FV.Ref<TargetProvider>(turret).TargetEntity.IsNone);
        Assert.Equal("", Offer);

        Stage.Kill(turret);
        Frame(2);
        Assert.Equal((false, true), (view.Model.Active, view.DestroyedModel.Active));
    }

    [Fact]
    public void Only_who_asks_for_a_cool_machine_does_without_shadows()
    {
        var sun = Assert.Single(Scenes.FindAll<Light>(), static light => light.Range == 0);
        Assert.True(sun.Shadows);
        foreach (var isCool in (bool[])[true, false])
        {
            PerformanceManager.Instance!.PerformanceModeEnabled = isCool;
            Assert.Equal(!isCool, sun.Shadows);
        }
    }

    [Fact]
    public void A_practice_target_falls_and_comes_back_to_life()
    {
        var (target, kills) = (Put("practice_target", 0, 4), Count(PracticeTargetView.OnKillTargetByLocalPlayer));
        var (body, health) = (NodeOf(target).Children[0], NodeOf(target).InChildren<HealthView>()!.HpText.Node);
        Stage.Kill(target);
        Seconds(1.2f);
        Assert.Equal((0, false), (MathF.Round(body.Up.Y, 2), health.Active));
        Seconds(6);
        Assert.Equal((1, true), (MathF.Round(body.Up.Y, 2), health.Active));
        Assert.Equal((1, false), (kills.Count, (bool)Q.FV.Ref<Health>(target).IsDead));
    }

    [Fact]
    public void A_dog_sits_down_when_nothing_happens_and_crouches_before_it_leaps()
    {
        MultiplayerManager.Send(new CollectPerkScoreStreakCommand { PlayerEntity = Q.Me, PerkScoreStreakRef = AssetGuid.Of("perk_dog") });
        Seconds(6);
        var dog = Scenes.Find<DogView>()!;
        Assert.Equal((Q.Me, "Sit"), (dog.Owner, dog.Animator.StateOf()));

        Put("enemy_big", 0, 5);
        foreach (var state in (string[])["Crouch", "Leap", "Locomotion"]) Until(() => dog.Animator.StateOf() == state, state);
    }
}
