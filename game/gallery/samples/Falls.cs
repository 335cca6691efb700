/*
 * Plays a scripted sequence on a raid stage: a mate and a rival go down, one is helped and the
 * other finished off, then the player goes down, gets a second chance and dies. Play is an
 * iterator, so each step runs only when the Wait before it is over. The steps build on the state
 * left by earlier ones, so their order matters.
 */
using Draskel.Engine;
using Draskel.Lockstep;
using Draskel.Simulation;
using static Draskel.Client.Gallery.Samples.Showground;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Shows how characters go down, are helped up, are finished off, and come back to life.</summary>
internal static class Falls
{
    [Scene("look/falls")]
    private static Node Build() => Of(Play);

    private static IEnumerable<Wait> Play(TestRaidSetup stage)
    {
        // The player gets a mate. Without a mate to help them up, players die at once.
        var mate = Sides.Mate(stage, -1.6f, 0);
        var rival = Sides.Rival(stage, 1.8f, 0);
        var other = Sides.Rival(stage, 5, 3);
        // LastStand is refilled for the three who go down in the script; other only deals damage.
        // The cast gives the collection expression the type that foreach needs.
        foreach (var fallen in (EntityHandle[])[mate, rival, Q.Me]) Q.FV.Ref<LastStand>(fallen).Refill();
        yield return Wait.Seconds(1);
        stage.Kill(rival);
        stage.Kill(mate, by: rival);
        yield return Wait.Seconds(1.2f);
        yield return Show("both are down");
        // The same Use call helps up a mate here and finishes off a rival further down.
        stage.Use(mate);
        yield return Wait.Seconds(1.5f);
        yield return Show("the mate is helped");
        // Waits for the state itself and not for a guessed time, so the next step can't come while
        // the mate is still down.
        yield return Wait.Until(() => !Q.FV.Ref<LastStand>(mate).IsActive);
        yield return Show("the mate is up again");
        stage.Use(rival);
        // Four steps .7 seconds apart follow the finishing move from .7 to 2.8 seconds after it
        // starts.
        for (var i = 1; i <= 4; i++)
        {
            yield return Wait.Seconds(.7f);
            yield return Show($"the rival is finished off {i}");
        }

        yield return Wait.Seconds(1);
        // With health cut to 10, the hit of 100 is sure to exceed what is left.
        Q.FV.Ref<Health>(Q.Me).CurrentValue = 10;
        stage.Hurt(Q.Me, 100, by: other);
        yield return Wait.Seconds(1.2f);
        yield return Show("the player is down");
        MultiplayerManager.Send(new EquipNewInventoryItemCommand
        {
            Owner = Q.Me, SlotType = EquipmentSlotType.Passive1, InventoryItem = ItemConfigs.Make(GameAssets.Find<ItemConfig>("defibrillator")),
        });
        // Leaves the command half a second to put the item in its slot before the next heavy hit.
        yield return Wait.Seconds(.5f);
        stage.Hurt(Q.Me, 1000, by: other);
        yield return Wait.Seconds(.15f);
        yield return Show("a second chance");
        yield return Wait.Seconds(4);
        stage.Kill(Q.Me, by: other);
        yield return Wait.Seconds(1);
        // Kill may leave the player down but not yet dead, so a further hit is dealt only in that
        // case.
        if (!Q.FV.IsDead(Q.Me)) stage.Hurt(Q.Me, 1000, by: other);
        yield return Wait.Seconds(1.2f);
        yield return Show("the player is dead");
    }
}
