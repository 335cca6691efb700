/*
 * Lets bots and enemies act by their whole behaviour in a small raid, the `Hunt`, instead of
 * running single actions. A test sets up the scene through the `Frame`, steps the raid tick by
 * tick, and checks what has come of it, in the components or in the raised events. Agents who must
 * stay where they are get put back before every tick. `StepUntil` waits for a result with a limit
 * in seconds. Every hunt gets the same fixed seed and shares the content, which is loaded once.
 */
using Draskel.Trials.Agents;

namespace Draskel.Simulation.Tests;

public sealed class SquadBotTests
{
    /// <summary>
    /// xUnit makes a new object of this class for every case; a static field spares reading the
    /// content each time.
    /// </summary>
    private static readonly AssetDatabase Content = GameContent.Read(GameContent.Folder, new DraskelGame()).Assets;

    [Fact]
    public void Bots_help_each_other_up_empty_boxes_and_leave_together()
    {
        using var yard = new Hunt(Content, default, 0, bots: 2, Content.Find<WeaponConfig>("rifle")!, seed: 1);
        var (frame, leader, mate) = (yard.Frame, yard.Squad[0], yard.Squad[1]);
        frame.Signals.OnDamage(new DamageInfo { Target = leader, Value = 1000, IsDirectDamage = true });
        // Without this check, the wait below could pass at once, because it also ends if the
        // leader never went down.
        Assert.True(frame.Ref<LastStand>(leader).IsActive);
        StepUntil(yard, 20, () => !frame.Ref<LastStand>(leader).IsActive);

        // The box comes only now, near the leader, so that helping and looting are tested one
        // after the other.
        var box = frame.SpawnAt(AssetGuid.Of("box_crate"), frame.Ref<Transform3D>(leader).Position + new FixedVector3(3, 0, 0), 0);
        foreach (var weapon in Content.All.OfType<WeaponConfig>().Where(weapon => weapon.IsDroppable).Take(3))
        {
            var item = InventoryItem.FromConfig(weapon.Id, ItemType.Weapon, frame.NextItemId(), 1);
            frame.Ref<Inventory>(box).TryAddItem(frame, ref item, out _, ignoreStackSize: true);
        }

        // Counted after the box has been filled, so a lower number later means that somebody has
        // taken something out.
        var items = frame.Heap.List(frame.Ref<Inventory>(box).InventoryItems).Count;
        StepUntil(yard, 60, () => frame.Heap.List(frame.Ref<Inventory>(box).InventoryItems).Count < items);

        var exit = frame.SpawnAt(AssetGuid.Of("extraction"), new FixedVector3(-15, 0, 15), 0);
        frame.Ref<Extraction>(exit).TeamId = frame.Ref<PlayerLink>(leader).TeamId;
        frame.Ref<Extraction>(exit).State = ExtractionState.Waiting;
        // Set by hand, because otherwise the bot would leave only when chance makes it willing to.
        // The mate isn't told and must come along by himself.
        frame.Ref<PlayerCharacter>(leader).WantToExtract = true;
        StepUntil(yard, 180, () => frame.Ref<PlayerCharacter>(leader).Extracted && frame.Ref<PlayerCharacter>(mate).Extracted);
    }

    /// <summary>
    /// In `rome`, the door lies between the two: a Z of 46 is inside the house and 53 is outside.
    /// The first two cases swap the places, so the mate has to pass in both directions.
    /// </summary>
    [Theory]
    [InlineData("rome", 47, 46, 47, 53)]
    [InlineData("rome", 47, 53, 47, 46)]   // and out of the house again
    [InlineData("desert", 0, 49, -15, 49)]
    public void A_mate_comes_through_the_door_to_help(string map, int x, int z, int mateX, int mateZ)
    {
        using var raid = new Hunt(Content, default, 0, bots: 2, Content.Find<WeaponConfig>("rifle")!, seed: 1, map);
        var (frame, fallen, mate) = (raid.Frame, raid.Squad[0], raid.Squad[1]);
        frame.Place(fallen, new FixedVector3(x, 0, z), FixedQuaternion.Identity);
        frame.Place(mate, new FixedVector3(mateX, 0, mateZ), FixedQuaternion.Identity);
        frame.Signals.OnDamage(new DamageInfo { Target = fallen, Value = 1000, IsDirectDamage = true });
        // A last stand that ends in death isn't active either, so the second condition is needed
        // to tell help from death.
        StepUntil(raid, 25, () => !frame.Ref<LastStand>(fallen).IsActive && !frame.Ref<Health>(fallen).IsDead);

        // Both members of the squad come out of the house again.
        var ground = frame.FindAsset<NavMesh>(frame.Global.CurrentNavMeshRef)!;
        // The members are awaited one after the other, each for up to 60 seconds; they needn't be
        // outside at the same moment.
        foreach (var one in raid.Squad) StepUntil(raid, 60, () => ground.Contains(frame.Ref<Transform3D>(one).Position, NavMesh.NoRegion));
    }

    /// <summary>The player sees less of the ground at the foot of the screen than at its sides. Nobody beyond its edge shoots at him.</summary>
    [Theory]
    [InlineData("bot", 0, -8, false)]
    [InlineData("bot", 0, -5, true)]
    [InlineData("bot", 12, 0, false)]
    [InlineData("bot", 8, 0, true)]
    [InlineData("enemy_burst", 0, -7.5, false)]
    [InlineData("enemy_burst", 0, -5, true)]
    public void Nobody_opens_fire_from_outside_the_picture(string kind, double x, double z, bool fires)
    {
        var isBot = kind == "bot";
        using var yard = new Hunt(
            Content, AssetGuid.Of(isBot ? "" : kind), isBot ? 0 : 1, bots: 0, Content.Find<WeaponConfig>("rifle")!, seed: 1);
        var (frame, player) = (yard.Frame, yard.Squad[0]);
        var shooter = isBot
            ? PlayerSpawnSystem.SpawnPlayer(frame, new PlayerLink { UserId = "Bot_0" }, AssetGuid.Of("bot_medium"))
            : yard.Enemies[0];
        if (isBot)
        {
            // The other team makes the bot a foe. Spawned in the same way but left in its team, it
            // serves as a mate in other tests.
            frame.Ref<PlayerLink>(shooter).TeamId = 5;
            var sniper = InventoryItem.FromConfig(Content.Find<WeaponConfig>("sniper")!.Id, ItemType.Weapon, 1, 1);
            frame.Ref<WeaponSlot>(shooter).Set(frame, ref sniper, sendEvent: false);
        }

        var hits = 0;
        // Both are put back every tick, so their distance stays that of the case for all six
        // seconds. The shooter keeps its own rotation, because it has to be able to turn and aim.
        for (var tick = 0; tick < 6 * Hunt.TicksPerSecond; tick++)
        {
            frame.Place(player, new FixedVector3(0, 0, 14), FixedQuaternion.Identity);
            frame.Place(shooter, new FixedVector3((Fixed)x, 0, 14 + (Fixed)z), frame.Ref<Transform3D>(shooter).Rotation);
            yard.Step(isEndless: true);
            // Hits on the player stand for shots, so a shooter that fires must also hit at least
            // once.
            hits += yard.Raised<EventDamaged>().Count(hit => hit.DamageInfo.Target == player);
        }

        Assert.Equal(fires, hits > 0);
    }

    /// <summary>A teammate helps a player who is down even while an enemy lives: there is always one around a landing site.</summary>
    [Theory]
    [InlineData(8, 8, 100, true)]
    [InlineData(8, 8, 30, true)]    // the mate is badly hurt himself
    [InlineData(8, 1, 100, true)]   // it comes when he is helping already
    [InlineData(2, 2, 100, false)]  // he deals with the enemy first
    public void A_mate_helps_also_while_an_enemy_lives_unless_it_is_upon_him(int before, int meanwhile, int health, bool helps)
    {
        using var yard = new Hunt(Content, AssetGuid.Of("enemy_fodder"), 1, bots: 2, Content.Find<WeaponConfig>("rifle")!, seed: 1);
        var (frame, fallen, mate, enemy) = (yard.Frame, yard.Squad[0], yard.Squad[1], yard.Enemies[0]);
        frame.Signals.OnDamage(new DamageInfo { Target = fallen, Value = 1000, IsDirectDamage = true });
        frame.Ref<Health>(mate).CurrentValue = health;
        for (var tick = 0; tick < 20 * Hunt.TicksPerSecond && frame.Ref<LastStand>(fallen).IsActive; tick++)
        {
            // Nobody assists at first, so the enemy stands at `before`; from the tick after
            // somebody has begun to help, it is at `meanwhile`. With 8 and 1, it jumps next to the
            // mate in the middle of the help.
            var distance = frame.Ref<LastStand>(fallen).AssistingEntity.IsNone ? before : meanwhile;
            // The place is taken from the mate's present position, so the enemy keeps its distance
            // however the mate moves.
            frame.Place(enemy, frame.Ref<Transform3D>(mate).Position + new FixedVector3(0, 0, distance), FixedQuaternion.Identity);
            // Refills the enemy every tick, so that lighter hits don't add up and remove it from
            // the test.
            frame.Ref<Health>(enemy).CurrentValue = 30;
            yard.Step(isEndless: false);
        }

        Assert.Equal(helps, !frame.Ref<LastStand>(fallen).IsActive);
    }

    /// <summary>The mate strolls around the player, and doesn't set out again and again for places that are too far away.</summary>
    [Fact]
    public void A_mate_stays_with_a_player_who_stands_still()
    {
        using var yard = new Hunt(Content, default, 0, bots: 0, Content.Find<WeaponConfig>("rifle")!, seed: 1);
        var (frame, player) = (yard.Frame, yard.Squad[0]);
        var mate = PlayerSpawnSystem.SpawnPlayer(frame, new PlayerLink { UserId = "Bot_0" }, AssetGuid.Of("bot_medium"));
        var ways = 0;
        var isFar = false;
        for (var tick = 0; tick < 90 * Hunt.TicksPerSecond; tick++)
        {
            frame.Place(player, new FixedVector3(0, 0, 14), FixedQuaternion.Identity);
            yard.Step(isEndless: true);
            var wasFar = isFar;
            isFar = FixedVector3.Distance(frame.Ref<Transform3D>(mate).Position, frame.Ref<Transform3D>(player).Position) > 6;
            // Counts only the change from near to far, and not each tick spent far away. As
            // `isFar` starts as false, landing more than six units off already counts as one.
            if (isFar && !wasFar) ways++;
        }

        // `ways` counts how often the mate got far from the player. That was only once: at the place where it had landed.
        Assert.Equal(1, ways);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_mate_follows_its_player_into_a_house_and_stays_there(bool isPushed)
    {
        // The mate is spawned by hand and starts outside, with the player behind the door. The
        // hunt itself brings no bots.
        using var raid = new Hunt(Content, default, 0, bots: 0, Content.Find<WeaponConfig>("rifle")!, seed: 1, "rome");
        var (frame, player) = (raid.Frame, raid.Squad[0]);
        var mate = PlayerSpawnSystem.SpawnPlayer(frame, new PlayerLink { UserId = "Bot_0" }, AssetGuid.Of("bot_medium"));
        frame.Place(mate, new FixedVector3(47, 0, 53), FixedQuaternion.Identity);
        var passages = 0;
        for (var tick = 0; tick < 60 * Hunt.TicksPerSecond; tick++)
        {
            frame.Place(player, new FixedVector3(47, 0, 46), FixedQuaternion.Identity);
            // The push points along positive Z, back toward the door and the outside, and comes
            // every 40 ticks, beginning with the first.
            if (isPushed && tick % 40 == 0)
                frame.Signals.OnKnockedBack(new KnockBackInfo { Target = mate, Direction = new(0, 0, Fixed.Half) });
            raid.Step(isEndless: false);
            if (!raid.Raised<EventPlayerEnterDoor>().Any()) continue;
            passages++;
            Assert.False(frame.TryGet(mate, out KnockBack push) && push.IsActive); // a push would throw him out again
        }

        // One passage is the way in. Going out and coming back would make it three.
        Assert.Equal(1, passages);
        // At the start they are seven units apart, so the mate must really have come closer.
        Assert.True(FixedVector3.Distance(frame.Ref<Transform3D>(mate).Position, frame.Ref<Transform3D>(player).Position) < 6);
    }

    [Fact]
    public void An_enemy_forgets_whoever_has_closed_a_door_behind_him()
    {
        using var raid = new Hunt(Content, AssetGuid.Of("enemy_fodder"), 1, bots: 0, Content.Find<WeaponConfig>("rifle")!, seed: 1, "rome");
        var (frame, player, enemy) = (raid.Frame, raid.Squad[0], raid.Enemies[0]);
        frame.Place(enemy, new FixedVector3(47, 0, 53), FixedQuaternion.Identity);
        // The order counts: the enemy must first be roused by a player two units away outside, or
        // its calm in the second round would prove nothing.
        foreach (var (z, isCalm) in new[] { (55, false), (46, true) })
        {
            for (var tick = 0; tick < 3 * Hunt.TicksPerSecond; tick++)
            {
                frame.Place(player, new FixedVector3(47, 0, z), FixedQuaternion.Identity);
                // Keeps the player alive, so that it is the door and not his death that calms the
                // enemy.
                frame.Ref<Health>(player).CurrentValue = 100;
                raid.Step(isEndless: false);
            }

            Assert.Equal(isCalm, Behaviour<HFSMAgent>.IsInInitialState(frame, enemy));
        }
    }

    /// <summary>
    /// Asks before each tick and once more after the last, so `isDone` must not change anything. If
    /// it is true from the start, no tick runs; callers therefore make sure that the state they
    /// wait for isn't there yet.
    /// </summary>
    private static void StepUntil(Hunt yard, int seconds, Func<bool> isDone)
    {
        for (var tick = 0; tick < seconds * Hunt.TicksPerSecond && !isDone(); tick++) yard.Step(isEndless: false);
        Assert.True(isDone());
    }
}
