using System.Numerics;

namespace Draskel.Client.Tests;

// This `using` stands inside the namespace, so that it takes precedence over `Draskel.Generation`, whose frames have members of the same names.
using Draskel.Simulation;

public sealed class EnemyViewTests : StagedTest
{
    private static Animator AnimatorOf(EntityHandle enemy) => NodeOf(enemy).InChildren<Animator>(inactive: true)!;
    private static ImpactZoneDisplayer[] Markers => Scenes.FindAll<ImpactZoneDisplayer>();

    [Fact]
    public void Everything_that_wants_a_view_has_one_and_every_enemy_knows_the_words_of_its_view()
    {
        string[] bases = ["character", "enemy_body"];
        var shown = GameAssets.All.All.OfType<EntityPrototype>()
            .Where(each => each.Find<ViewPrototype>() != null && !bases.Contains(each.Name));
        Assert.Empty(shown.Select(prototype => prototype.Name).Except(Content.Templates));

        var warnings = new List<string>();
        Log.Written.Subscribe(Q.Game, line => { if (line.Type == LogType.Warning) warnings.Add(line.Text); });
        foreach (var kind in shown.Where(prototype => prototype.Find<EnemyPrototype>() != null))
        {
            var enemy = Put(kind.Name, 0, 7);
            Q.FV.Events.OnPatternSpawned(enemy);
            Seconds(kind.Name == "enemy_swarm" ? .4f : 3);
            Stage.Kill(enemy);
            Seconds(.2f);
            Assert.True(EntityViews.Find(enemy)?.Node.Get<EnemyView>()!.IsDead ?? kind.Name == "enemy_swarm", kind.Name);
            Stage.Clear();
            Stage.Walk(0, 0);
        }
        Assert.Empty(warnings);
    }

    /// <summary>A boss is three metres tall. If he stands only two metres above the player in the picture, his head is already behind the HUD. His life bar
    /// must stay below the HUD all the same.</summary>
    [Theory]
    [InlineData("boss_brute", 2)]
    [InlineData("boss_brute", 5)]
    [InlineData("boss_juggernaut", 4)]
    public void The_life_bar_of_a_giant_stays_below_the_HUD(string kind, float ahead)
    {
        var giant = Put(kind, 0, ahead);
        Frame(2);
        var bar = CameraRig.Game.ToViewport(NodeOf(giant).InChildren<HealthDisplayer>(inactive: true)!.Node.Position).Y;
        Assert.InRange(bar, .7f, .82f);
    }

    [Theory]
    [InlineData("boss_brute", 6)]
    [InlineData("boss_juggernaut", 5)]
    public void A_giant_up_the_picture_is_seen_to_his_head_until_he_falls(string kind, float ahead)
    {
        var picture = CameraRig.Game;
        var before = picture.FieldOfView;
        var giant = Put(kind, 0, ahead);
        Seconds(1.5f);
        var head = Assert.Single(NodeOf(giant).Children, static part => part.Name == "Head");
        Assert.InRange(picture.ToViewport(head.Position).Y, .6f, .93f);

        // A giant below the player doesn't move the picture away from him.
        Stage.Move(giant, 0, -7);
        Seconds(.5f);
        Assert.InRange(picture.ToViewport(NodeOf(Q.Me).Position).Y, .35f, .65f);
        Stage.Kill(giant);
        Seconds(1.5f);
        Assert.Equal(before, picture.FieldOfView, .01f);
    }

    [Fact]
    public void A_hit_flashes_twice_for_three_frames_and_a_death_ends_the_flashing()
    {
        var enemy = Put("enemy_hard", 0, 12);
        Stage.Hurt(enemy, 1);
        var seen = string.Concat(Enumerable.Range(0, 14).Select(_ =>
        {
            Frame();
            return Flashes(NodeOf(enemy)) ? '#' : '.';
        }));
        Assert.Equal("###...###.....", seen);

        Stage.Hurt(enemy, 1);
        Frame();
        Stage.Kill(enemy);
        for (var i = 0; i < 12; i++)
        {
            Frame();
            Assert.False(Flashes(NodeOf(enemy)));
        }
        Assert.Equal("Dead", AnimatorOf(enemy).StateOf());
        Seconds(4);
        Assert.Null(EntityViews.Find(enemy));
    }

    [Fact]
    public void A_kill_that_was_only_guessed_neither_counts_nor_hides_the_enemy()
    {
        var enemy = Put("enemy_fodder", 0, 30);
        SimulationEvents.Show(new EventKilled { Character = enemy, Killer = Q.Me });
        Seconds(5);
        Assert.False(EntityViews.Find(enemy)?.Node.Get<EnemyView>()!.IsDead ?? true);
        Assert.Equal(0, GameManager.Instance!.NumberOfEnemiesKilled);
    }

    [Fact]
    public void Only_the_local_players_own_kills_count_and_each_of_them_once()
    {
        var (told, byBarrel) = (0, 0);
        EnemyView.OnEnemyKilledByLocalPlayer.Subscribe(Q.Game, _ => told++);
        EnemyView.OnEnemyKilledByLocalPlayerBarrel.Subscribe(Q.Game, _ => byBarrel++);
        var (fodder, swarm) = (Put("enemy_fodder", 0, 30), Put("enemy_swarm", 2, 30));
        var (other, brute) = (Put("enemy_medium", 4, 30), Put("enemy_brute", 8, 30));
        Stage.Kill(other, by: fodder);
        foreach (var enemy in (EntityHandle[])[fodder, swarm, brute]) Stage.Kill(enemy);
        Frame(2);

        // Raises the event of a kill a second time, as when the kill was predicted for one tick and has happened in another. It must not count twice.
        SimulationEvents.Show(new EventKilled { Character = fodder, Killer = Q.Me });
        Assert.Equal((2, 2, 3 + 1), (told, GameManager.Instance!.NumberOfEnemiesKilled, Xp("KillEnemy")));

        var victim = Put("enemy_zombie", 5, 0);
        Q.FV.Remove<HFSMAgent>(victim);
        Stage.Kill(Put("barrel", 6, 0));
        Seconds(1.5f);
        Assert.Equal((2, 1), (told, byBarrel));
    }

    [Theory]
    [InlineData("enemy_grenade", 6, "enemy_blast")]
    [InlineData("enemy_brute", 2.5f, "slam_area")]
    [InlineData("enemy_brute", 5, "jump_area")]
    [InlineData("enemy_grenade", 6, "enemy_blast", true)]
    [InlineData("enemy_brute", 2.5f, "slam_area", true)]
    public void A_marker_is_full_when_the_blow_falls_and_covers_just_what_it_hits(string kind, float distance, string blow, bool pauses = false)
    {
        var enemy = Put(kind, 0, distance);
        var area = EntityHandle.None;
        SimulationEvents.Subscribe<EventDamageAreaSpawned>(Q.Game, spawned =>
        {
            if (Q.FV.TryGet(spawned.DamageAreaEntity, out View view) && view.Template == AssetGuid.Of(blow))
                area = spawned.DamageAreaEntity;
        });

        // An enemy chooses his attacks at random, and by his distance from the player. So the test puts a brute back at this distance again and again, until he
        // has used the attack that is tested.
        for (var frame = 0; frame < 60 * 240 && area.IsNone; frame++)
        {
            if (!Q.FV.Ref<Enemy>(enemy).CurrentAttackAnticipationHasStarted && frame % 20 == 0 && kind == "enemy_brute")
            {
                Stage.Walk(0, 0);
                Stage.Move(enemy, 0, distance);
            }
            Frame(seconds: 1f / 60);
            if (!pauses || Markers is not [{ InnerZone.LocalScale.X: > .2f }]) continue;
            MultiplayerManager.Send(new SetPauseStatusCommand { IsPaused = true });
            Seconds(5);
            MultiplayerManager.Send(new SetPauseStatusCommand { IsPaused = false });
            pauses = false;
        }

        var (marker, place) = (Assert.Single(Markers), Q.FV.Ref<Transform3D>(area).Position.ToVector());
        Assert.InRange(marker.InnerZone.LocalScale.X, .93f, 1);
        Assert.InRange(marker.Node.Scale.X / (2 * Q.FV.Ref<DamageArea>(area).Radius.ToFloat()), .8f, 1.01f);
        Assert.InRange(Vector2.Distance(marker.Node.Position.XZ(), place.XZ()), 0, .3f);
    }

    /// <summary>Players watch the brute's fists, and run when they come down.</summary>
    [Theory]
    [InlineData(1.66f)]
    [InlineData(.6f)]
    [InlineData(4)]
    public void His_fists_come_down_when_the_slam_hits_however_long_designers_let_him_aim(float seconds)
    {
        var machine = GameAssets.Find<StateMachine>("machine_brute");
        var (slam, clock) = (machine.Find<SlamAttack>()!, machine.Find<UpdateAttackTimer>()!);
        var usual = slam.AnticipationDuration;
        slam.AnticipationDuration = clock.AnticipationDuration = seconds.ToFixed();
        try
        {
            var enemy = Put("enemy_brute", 0, 2.5f);
            var hasHit = false;
            var heights = new List<float>();

            // The brute may also jump, at random.
            SimulationEvents.Subscribe<EventDamageAreaSpawned>(Q.Game, spawned =>
                hasHit |= Q.FV.TryGet(spawned.DamageAreaEntity, out View view) && view.Template == AssetGuid.Of("slam_area"));
            for (var frame = 0; frame < 60 * 240 && !hasHit; frame++)
            {
                if (!Q.FV.Ref<Enemy>(enemy).CurrentAttackAnticipationHasStarted && frame % 20 == 0)
                {
                    Stage.Walk(0, 0);
                    Stage.Move(enemy, 0, 2.5f);
                }
                heights.Add(AnimatorOf(enemy).Skeleton!.End(IKGoal.RightHand).Position.Y);
                Frame(seconds: 1f / 60);
            }
            Assert.InRange(heights[^15], 2, 4);
            Seconds(.1f);
            Assert.InRange(AnimatorOf(enemy).Skeleton!.End(IKGoal.RightHand).Position.Y, 0, .5f);
        }
        finally
        {
            slam.AnticipationDuration = clock.AnticipationDuration = usual;
        }
    }

    [Fact]
    public void A_dog_crouches_for_as_long_as_designers_let_it_aim()
    {
        var dog = Put("dog", 0, 5);
        SimulationEvents.Show(new EventEnemyStartedAttackAnticipation { Entity = dog, AttackType = AttackType.JumpAttack });
        Seconds(.5f);
        Assert.True(AnimatorOf(dog).GetBool("AttackReady_b"));
        Seconds(.3f);
        Assert.False(AnimatorOf(dog).GetBool("AttackReady_b"));
    }

    [Fact]
    public void Who_was_only_guessed_to_be_thrown_down_aims_again()
    {
        var enemy = Put("enemy_pistol", 0, 20);
        var arms = NodeOf(enemy).InChildren<IKController>(inactive: true)!;
        SimulationEvents.Show(new EventKnockedDown { KnockDownInfo = new() { Target = enemy } });
        Assert.False(arms.Enabled);
        Seconds(1);
        Assert.True(arms.Enabled);
    }

    [Fact]
    public void The_lane_of_a_charge_lies_there_until_the_run_is_over()
    {
        var brute = Put("enemy_brute", 0, 20);
        var lane = NodeOf(brute).Children.First(static child => child.Name == "Lane");
        SimulationEvents.Show(new EventEnemyStartedAttackAnticipation { Entity = brute, AttackType = AttackType.ChargeAttack });
        Seconds(.25f);
        SimulationEvents.Show(new EventEnemyStartedAttack { Entity = brute, AttackType = AttackType.ChargeAttack });
        Seconds(.3f);
        Assert.True(lane is { Active: true, LocalScale.X: 1 });
        SimulationEvents.Show(new EventEnemyStartedAttackRemission { Entity = brute, AttackType = AttackType.ChargeAttack });
        Seconds(.4f);
        Assert.False(lane.Active);
    }

    [Theory]
    [InlineData("enemy_brute", AttackType.JumpAttack)]
    [InlineData("enemy_brute", AttackType.ChargeAttack)]
    [InlineData("enemy_grenade", null)]
    public void A_blow_that_was_only_guessed_is_not_announced_for_good(string kind, AttackType? type)
    {
        var enemy = Put(kind, 0, 20);
        Q.FV.Ref<TargetProvider>(enemy).TargetEntity = Q.Me;
        Frame(2);
        SimulationEvents.Show(type is { } blow
            ? new EventEnemyStartedAttackAnticipation { Entity = enemy, AttackType = blow }
            : new EventWeaponAnticipation { Source = enemy });
        Frame();
        Assert.True(Markers.Length == 1 || AnimatorOf(enemy).GetBool("isCharging"));
        Stage.Walk(0, -20);
        Seconds(2.5f);
        Assert.Equal((0, false), (Markers.Length, AnimatorOf(enemy).GetBool("isCharging")));
    }

    /// <summary>The enemy has died before its view is created, as for a player who comes back to the raid.</summary>
    [Theory]
    [InlineData("enemy_grenade")]
    [InlineData("enemy_brute")]
    [InlineData("enemy_drone")]
    public void Who_was_dead_before_is_seen_by_nobody_who_comes_later_and_counts_for_nobody(string kind)
    {
        var enemy = Stage.Put(kind, 0, 12);
        Q.FV.Ref<Health>(enemy).IsDead = true;
        Frame(3);
        Assert.Null(EntityViews.Find(enemy));
        Assert.Equal(0, GameManager.Instance!.NumberOfEnemiesKilled);
    }

    [Theory]
    [InlineData("enemy_grenade")]
    [InlineData("enemy_brute")]
    public void A_stun_takes_the_marker_of_a_blow_that_will_never_fall(string kind)
    {
        var enemy = Put(kind, 0, 5);
        Until(() => Markers.Length > 0, "A marker");
        Stage.Put("shock", NodeOf(enemy).Position.X - Stage.Middle.X, NodeOf(enemy).Position.Z - Stage.Middle.Z);
        Seconds(.2f);
        Assert.Equal(("Electrified", true), (AnimatorOf(enemy).StateOf(), Plays(NodeOf(enemy), EffectLooks.Electrified)));
        Assert.Empty(Markers);
        Seconds(1);
        Assert.False(Plays(NodeOf(enemy), EffectLooks.Electrified));
    }

    [Theory]
    [InlineData("enemy_fodder", "Attack")]
    [InlineData("enemy_big", "Attack")]
    [InlineData("enemy_pistol", "laser")]
    [InlineData("enemy_sniper", "laser")]
    [InlineData("enemy_drone", "laser")]
    public void An_attack_is_seen_coming_for_a_quarter_of_a_second(string kind, string sign)
    {
        var enemy = Put(kind, 0, 6);
        var frames = 0;
        var hasStruck = false;
        SimulationEvents.Subscribe<EventWeaponAction>(Q.Game, action => hasStruck |= action.Source == enemy);
        var laser = NodeOf(enemy).InChildren<WeaponView>()!.Laser;
        Until(() =>
        {
            if (sign == "laser" ? laser is { Enabled: true, Node.ActiveInTree: true } : AnimatorOf(enemy).StateOf(1) == sign) frames++;
            return hasStruck;
        }, "The attack");
        Assert.InRange(frames, 16, 200);

        Stage.Kill(enemy);
        Frame(2);
        Assert.False(laser?.Node.ActiveInTree ?? false);
    }

    [Fact]
    public void Who_attacks_from_behind_a_house_is_known_by_his_bar_over_its_roof()
    {
        var house = Q.FP.MapAsset!.StaticColliders.First(static wall =>
            wall.Layer == Layers.Walls && wall.Rotation == FixedQuaternion.Identity && wall.Extents.X > 2 && wall.Extents.Z > 2);
        var (x, z) = (house.Position.X.ToFloat() - Stage.Middle.X, (house.Position.Z + house.Extents.Z).ToFloat() - Stage.Middle.Z);
        foreach (var (away, isHidden) in ((float, bool)[])[(.45f, true), (5, false)])
        {
            Stage.Clear();
            Stage.Walk(x, z + away + 1);
            var enemy = Put("enemy_fodder", x, z + away);
            var bar = NodeOf(enemy).InChildren<HealthDisplayer>()!;
            var hasBeenShown = false;
            for (var frame = 0; frame < 120; frame++)
            {
                Stage.Move(enemy, x, z + away);
                Frame(seconds: 1f / 60);
                hasBeenShown |= bar.IsShown;
            }
            Assert.Equal(isHidden, hasBeenShown);
        }
    }

    [Fact]
    public void A_swarm_drone_flashes_ever_faster_on_its_way_to_whom_it_bursts_on()
    {
        var drone = Put("enemy_swarm", 0, 9);
        var flashes = new List<bool>();
        Until(() =>
        {
            if (EntityViews.Find(drone) is not { } view) return true;
            flashes.Add(Flashes(view.Node));
            return false;
        }, "The blast");
        var dive = flashes.SkipWhile(static isLit => !isLit).ToArray();
        var (early, late) = (dive[..(dive.Length / 2)], dive[(dive.Length / 2)..]);
        Assert.InRange(early.Count(static isLit => isLit), 6, late.Count(static isLit => isLit) - 1);
    }

    [Fact]
    public void Effects_of_states_come_from_the_pool_once_and_go_back_to_it()
    {
        var (first, second) = (Put("enemy_hard", 0, 12), Put("enemy_hard", 3, 12));
        for (var i = 0; i < 2; i++) SimulationEvents.Raise(new EventDamageOverTimeStarted { Entity = first, Element = Element.Poison });
        var bubbles = Assert.Single(NodeOf(first).AllInChildren<ParticleEffect>(), effect => effect.Look == EffectLooks.Poisoned);
        SimulationEvents.Raise(new EventDamageOverTimeEnded { Entity = first, Element = Element.Poison });
        Seconds(1.2f);

        SimulationEvents.Raise(new EventDamageOverTimeStarted { Entity = second, Element = Element.Poison });
        Assert.Same(NodeOf(second).Get<EntityView>(), bubbles.Node.InParents<EntityView>());
        Assert.True(bubbles.IsPlaying);

        // The test has only raised the event that the second enemy is poisoned. The enemy isn't, so the effect has to end, although no event says so.
        Seconds(1);
        Assert.False(bubbles.IsPlaying);
    }

    [Fact]
    public void Sleepers_do_not_animate_until_they_wake_or_die()
    {
        var (sleeper, victim) = (Put("enemy_fodder", 0, 0), Put("enemy_fodder", 2, 0));
        Stage.Walk(0, 45);
        Until(() => Q.FV.Ref<Enemy>(sleeper).IsAsleep && Q.FV.Ref<Enemy>(victim).IsAsleep, "Sleep");
        Assert.False(AnimatorOf(sleeper).Enabled);

        Stage.Kill(victim, by: sleeper);
        Frame(2);
        Assert.Equal("Dead", AnimatorOf(victim).StateOf());
        Stage.Walk(0, 0);
        Until(() => !Q.FV.Ref<Enemy>(sleeper).IsAsleep, "Waking");
        Assert.True(AnimatorOf(sleeper).Enabled);
    }

    [Fact]
    public void A_crowd_of_150_walks_and_hears_the_events_of_others_without_garbage()
    {
        // Events about no entity, so that only their handling is measured.
        object[] events =
        [
            new EventDamaged(), new EventKilled(), new EventWeaponEquipped(), new EventWeaponAnticipation(), new EventWeaponAction(),
            new EventEnemyStartedAttackAnticipation(), new EventEnemyStartedAttack(), new EventEnemyStartedAttackRemission(),
            new EventDamageOverTimeStarted(), new EventDamageOverTimeEnded(), new EventOnPatternSpawned(), new EventKnockedDown(),
            new EventRecoveredFromKnockDown(), new EventStunned(), new EventRecoveredFromStun(), new EventInventoryItemDropped(),
        ];
        var withoutCrowd = Garbage.Of(TellAll);

        string[] kinds = ["enemy_fodder", "enemy_big", "enemy_pistol", "enemy_sniper", "enemy_grenade", "enemy_drone", "enemy_brute",
            "boss_juggernaut"];
        Q.FV.Ref<Target>(Q.Me).IsActive = false;
        var crowd = Enumerable.Range(0, 150).Select(i => Stage.Put(kinds[i % kinds.Length], i % 15 - 7, i / 15 - 4)).ToArray();
        Seconds(3);
        Assert.All(crowd, enemy => Assert.True(AnimatorOf(enemy).Enabled));

        // Once a second the raid's clock gets a new text. `Garbage.Of` takes the best of several frames, so that doesn't count.
        for (var i = 0; i < 20; i++) Assert.Equal(0, Garbage.Of(() => Frame()));
        Assert.Equal(withoutCrowd, Garbage.Of(TellAll));

        var flickerer = NodeOf(crowd[0]).Get<Flickerer>()!;
        Assert.Equal(0, Garbage.Of(() => flickerer.Flicker()));

        void TellAll() => Array.ForEach(events, SimulationEvents.Raise);
    }
}
