/*
 * Films a raid step by step: each scene is a script that puts entities on the stage or uses those
 * there, acts on them, waits and yields titled pictures. The scripts are iterators, so a step runs
 * only when the caller asks for it, and joined scripts such as Exit and Board follow each other on
 * the same stage. Duel and Giant clear the stage at their end for the next one. The pictures
 * depend on the waits, so changing one shifts those after it.
 */
using Draskel.Engine;
using Draskel.Lockstep;
using Draskel.Simulation;
using static Draskel.Client.Gallery.Samples.Showground;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Shows the enemies and objects of a raid, as the simulation moves them. The command "moments NAME FOLDER" saves their pictures.</summary>
internal static class WorldViews
{
    /// <summary>
    /// A row without a view type is dropped too, because the comparison is then null == false,
    /// which is not true.
    /// </summary>
    private static IEnumerable<string> Kinds => EnemyTemplates.Looks
        .Where(static row => EnemyTemplates.ViewOf(row.Value)?.IsAssignableTo(typeof(GiantView)) == false).Select(static row => row.Key);

    [Scene("look/enemies")]
    private static Node Enemies() => Of(static stage => Kinds.SelectMany(kind => Duel(stage, kind)));

    /// <summary>
    /// The number must not exceed the kinds of attack the giant really shows, since Giant waits
    /// without a time limit for the next new one.
    /// </summary>
    [Scene("look/giants")]
    private static Node Giants() => Of(static stage => Giant(stage, "boss_brute", 3).Concat(Giant(stage, "boss_juggernaut", 5)));

    [Scene("look/containers")]
    private static Node Containers() => Of(Boxes);

    [Scene("look/devices")]
    private static Node Devices() => Of(Machines);

    [Scene("look/areas")]
    private static Node Areas() => Of(Fields);

    [Scene("look/extraction")]
    private static Node Helicopter() => Of(static stage => Exit(stage, stage.Exit).Concat(Board(stage, stage.Exit)));

    /// <summary>
    /// Calls the helicopter but doesn't use the exit a second time, so the player stays behind.
    /// </summary>
    [Scene("look/extraction-missed")]
    private static Node Missed() => Of(static stage => Exit(stage, stage.Exit).Concat(Miss(stage.Exit)));

    [Scene("look/extraction-ropes")]
    private static Node Ropes() => Of(static stage =>
    {
        var exit = stage.Put("extraction_intro", 0, 0);
        // The placed exit gets the player's team before Exit opens and uses it.
        Q.FV.Ref<Extraction>(exit).TeamId = Q.FV.Ref<PlayerLink>(Q.Me).TeamId;
        return Exit(stage, exit).Concat(Board(stage, exit));
    });

    /// <summary>An enemy drops in, winds up, is hit and dies.</summary>
    private static IEnumerable<Wait> Duel(TestRaidSetup stage, string kind)
    {
        stage.Walk(-2, 0);
        var enemy = stage.Put(kind, 3, 1.5f);
        // Counts from before the 1.6 second wait below: the swarm's deadline has passed by then
        // and its picture follows at once, while others have up to 6.4 seconds left to wind up.
        var end = Clock.Time + (kind == "enemy_swarm" ? 1 : 8);
        Q.FV.Events.OnPatternSpawned(enemy);
        if (kind == "enemy_swarm") Q.FV.Ref<TargetProvider>(enemy).IsActive = false;

        // Waits until the dust of the enemy's landing has settled.
        yield return Wait.Seconds(1.6f);
        // The window catches the wind-up well under way. An enemy without one stays at 0, so only
        // the deadline ends its wait.
        yield return Wait.Until(() => Clock.Time > end || WoundUp(enemy) is > .62f and < .75f);
        yield return Show($"{kind} winds up");
        stage.Hurt(enemy, 5);
        yield return Wait.Frame;
        yield return Show($"{kind} is hit");
        stage.Kill(enemy, by: enemy);
        yield return Wait.Seconds(kind is "enemy_drone" or "enemy_swarm" ? .15f : .9f);
        yield return Show($"{kind} dies");
        yield return Wait.Seconds(1);
        stage.Clear();
    }

    /// <summary>
    /// Gives the wind-up timer as a share of its full length, such as .7 for 1.4 of 2 seconds. The
    /// pattern demands a length above zero, which keeps the division valid; without a weapon slot
    /// or a wind-up the result is 0.
    /// </summary>
    private static float WoundUp(EntityHandle enemy) =>
        Q.FV.TryGet(enemy, out WeaponSlot slot)
        && slot.WeaponInventoryItem.Config.Find(Q.FV) is WeaponConfig { Anticipation.Raw: > 0 } weapon
            ? (slot.WeaponInventoryItem.Data.Weapon.AnticipationTimer / weapon.Anticipation).ToFloat()
            : 0;

    /// <summary>A giant attacks until it has shown <c>attacks</c> different kinds of attack. Then it is hit and dies.</summary>
    private static IEnumerable<Wait> Giant(TestRaidSetup stage, string kind, int attacks)
    {
        var giant = stage.Put(kind, 3, 3);
        var seen = new HashSet<AttackType>();
        // Holds new kinds of attack until their pictures are due, and is also the key under which
        // both subscriptions are removed later.
        var pending = new Queue<AttackType>();
        SimulationEvents.Subscribe<EventEnemyStartedAttackAnticipation>(pending, attack => Note(attack.AttackType));
        // The start counts as well, so an attack without anticipation is noted too; seen keeps a
        // kind from being queued twice.
        SimulationEvents.Subscribe<EventEnemyStartedAttack>(pending, attack => Note(attack.AttackType));
        for (var i = 0; i < attacks; i++)
        {
            // The giant stands near until it has slammed, then farther away, so that it charges.
            while (pending.Count == 0)
            {
                // A giant that is already winding up is left in place. Otherwise it is moved back
                // after each second without a new attack.
                if (!Q.FV.Ref<Enemy>(giant).CurrentAttackAnticipationHasStarted)
                    stage.Move(giant, seen.Contains(AttackType.SlamAttack) ? 6 : 2, seen.Contains(AttackType.SlamAttack) ? 3.5f : 1.5f);
                stage.Walk(0, 0);
                var end = Clock.Time + 1;
                yield return Wait.Until(() => pending.Count > 0 || Clock.Time > end);
            }

            // Pictures follow about .55, 1.45 and 2.35 seconds after this. Kinds first seen
            // meanwhile stay queued for the next round.
            var attack = pending.Dequeue();
            for (var step = 1; step <= 3; step++)
            {
                yield return Wait.Seconds(step == 1 ? .55f : .9f);
                yield return Show($"{kind} {attack} {step}");
            }
        }

        // Without this, the handlers would go on noting the attacks of the next giant in the old
        // queue.
        SimulationEvents.UnsubscribeAll(pending);
        stage.Hurt(giant, 300);
        yield return Wait.Frame;
        yield return Show($"{kind} hit");
        stage.Kill(giant);
        yield return Wait.Seconds(1);
        yield return Show($"{kind} dead");
        stage.Clear();

        void Note(AttackType type)
        {
            if (seen.Add(type)) pending.Enqueue(type);
        }
    }

    private static IEnumerable<Wait> Boxes(TestRaidSetup stage)
    {
        EntityHandle[] shared =
            [stage.Put("box_crate", -3, 3, "ring"), stage.Put("box_small", -.8f, 3, "bandage"), stage.Put("box_safe", 1.8f, 3, "knife")];
        string[] held = ["rifle", "vest", "dasher_boots", "grenade", "coin", "ring"];
        EntityHandle[] drops = [stage.Put("box_drop", -4.5f, .3f, "lmg"), stage.Put("box_keycard", 4.5f, .3f, "keycard")];
        // Six cases stand from x -4.5 to 4.5 in steps of 1.8.
        EntityHandle[] cases = [.. held.Select((item, i) => stage.Put("box_solo", (i - 2.5f) * 1.8f, -2.6f, item))];
        yield return Wait.Seconds(.95f);
        yield return Show("drops fall");
        yield return Wait.Seconds(1.5f);
        yield return Show("closed");
        foreach (var box in cases.Concat(shared))
        {
            stage.Use(box);
            yield return Wait.Seconds(.04f);
            // Hides the screen at once, so that it isn't in the way of the pictures or the next
            // box.
            UIManager.Instance!.GetScreen<InventoryScreen>()!.HideInstantly();
        }
        yield return Wait.Seconds(.2f);
        yield return Show("opening");
        foreach (var drop in drops)
        {
            stage.Use(drop);
            yield return Wait.Seconds(.04f);
        }
        // Brings the player within 1.2 of the left drop at x -4.5.
        stage.Walk(-3.3f, .3f);
        yield return Wait.Seconds(.9f);
        yield return Show("drop bursts");
        stage.Walk(0, 0);
        yield return Wait.Seconds(7.3f);

        // Removes the enemies that the noise of the safe has attracted.
        foreach (var enemy in TestRaidSetup.All<Enemy>()) Q.FV.Destroy(enemy);
        yield return Wait.Frame;
        yield return Show("opened");
        // Only the shared boxes are used a second time and emptied; the solo cases are left alone.
        foreach (var box in shared)
        {
            stage.Use(box);
            yield return Wait.Seconds(.1f);
            stage.Take(box);
            yield return Wait.Seconds(.4f);
        }
        yield return Show("empty");
    }

    private static IEnumerable<Wait> Machines(TestRaidSetup stage)
    {
        var barrel = stage.Put("barrel", -5, 3);
        var station = stage.Put("station", -2, -1);
        var turret = stage.Put("map_turret", 5, 4);
        EntityHandle[] breakable = [stage.Put("cash_machine", 0, 4), stage.Put("pot", 2, 3), stage.Put("practice_target", 3, -2), turret];
        stage.Put("mine", 3, 0);
        Q.FV.Ref<AutomaticTurret>(turret).StartDeploying(Q.FV, turret);
        yield return Wait.Seconds(3);
        yield return Show("at rest");
        // The barrel's pictures come about .8 and 1.15 seconds after this.
        stage.Kill(barrel);
        stage.Use(station);
        yield return Wait.Seconds(.8f);
        yield return Show("barrel swells");
        yield return Wait.Seconds(.35f);
        yield return Show("barrel bursts");
        // Stops .8 from the mine at x 3, near enough to set it off for the next picture.
        stage.Walk(2.2f, 0);
        yield return Wait.Seconds(.33f);
        yield return Show("mine beeps");

        // The player has to stay beside a turret while he hacks it.
        stage.Use(turret);
        yield return Wait.Seconds(1);
        yield return Show("turret is hacked");
        yield return Wait.Seconds(3);
        yield return Show("turret is ours");
        stage.Walk(2.2f, 1);
        // The turret is in this list as well, so it can be destroyed only after the hacking has
        // been shown.
        foreach (var thing in breakable) stage.Kill(thing);
        yield return Wait.Seconds(.25f);
        yield return Show("breaking");
        yield return Wait.Seconds(1);
        yield return Show("broken");
    }

    /// <summary>Shows companions, fire, smoke, and a shock that stuns enemies.</summary>
    private static IEnumerable<Wait> Fields(TestRaidSetup stage)
    {
        foreach (var perk in (string[])["perk_dog", "perk_drone", "perk_magnet"])
            MultiplayerManager.Send(new CollectPerkScoreStreakCommand { PlayerEntity = Q.Me, PerkScoreStreakRef = AssetGuid.Of(perk) });
        yield return Wait.Seconds(1);
        stage.Walk(0, 2);
        yield return Wait.Seconds(5);
        yield return Show("companions");
        stage.Put("fire", -5, 3);
        stage.Put("smoke_cloud", 5.5f, -1.5f);
        // Placed on the very spot of the fire, just as the shock below lands half a unit from the
        // other enemy.
        stage.Put("enemy_big", -5, 3);
        stage.Put("enemy_hard", 2, 4.5f);
        yield return Wait.Seconds(.6f);
        stage.Put("shock", 2, 4);
        yield return Wait.Seconds(.2f);
        yield return Show("fire, shock and smoke");
        yield return Wait.Seconds(.7f);
        yield return Show("companions fight");
    }

    private static IEnumerable<Wait> Exit(TestRaidSetup stage, EntityHandle exit)
    {
        // Walk counts from the middle of the stage, while the transform holds a world position, so
        // the middle is taken off.
        var way = Q.FV.Ref<Transform3D>(exit).Position.ToVector() - stage.Middle;
        stage.Walk(way.X - 1, way.Z - 1.5f);
        yield return Wait.Seconds(.5f);
        stage.Open(exit);
        yield return Wait.Seconds(2);
        yield return Show("waiting");
        // The first use calls the helicopter, and the exit has to be open for it. Board uses the
        // exit again to get in.
        stage.UseExit(exit);
        yield return Wait.Seconds(2);
        yield return Show("called");
        // Less than two seconds remain after this, so the picture 3.5 seconds later comes at least
        // about 1.5 seconds after the helicopter is ready.
        yield return Wait.Until(() => Q.FV.Ref<Extraction>(exit) is var zone && zone.DelayBeforeReady - zone.ElapsedTimeSinceTriggered < 2);
        yield return Show("coming");
        yield return Wait.Seconds(3.5f);
        yield return Show("landed");
    }

    private static IEnumerable<Wait> Miss(EntityHandle exit)
    {
        // Has no time limit: it relies on the exit closing by itself.
        yield return Wait.Until(() => Q.FV.Ref<Extraction>(exit).State == ExtractionState.Closed);
        yield return Wait.Seconds(3);
        yield return Show("leaving");
        yield return Wait.Seconds(5.5f);
        yield return Show("gone");
    }

    private static IEnumerable<Wait> Board(TestRaidSetup stage, EntityHandle exit)
    {
        stage.UseExit(exit);
        // The pictures fall about .75, 1.5 and 2.25 seconds after the exit is used.
        foreach (var moment in (string[])["boarding", "climbing", "aboard"])
        {
            yield return Wait.Seconds(.75f);
            yield return Show(moment);
        }
    }
}
