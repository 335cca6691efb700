/*
 * Gives the HUD tests short ways to reach the player's data and the parts of the HUD, to change
 * his health and to let time pass. Tests change the simulation's state, tell the HUD by an event
 * and run frames before they read the screen.
 */
namespace Draskel.Client.Tests;

/// <summary>The HUD during a real session. The tests raise the simulation's events themselves, so that luck in a fight doesn't matter.</summary>
public abstract class HudTest : PlayedTest
{
    protected static HUDManager Hud => HUDManager.Instance!;
    protected static ref Health MyHealth => ref Q.FP.Ref<Health>(Q.Me);
    protected static int MyMaxHealth => MyHealth.GetMaxHealth(Q.FP, Q.Me);
    protected static int MyTeam => Q.FP.Ref<PlayerLink>(Q.Me).TeamId;

    protected static T Part<T>() where T : Component => Hud.Node.InChildren<T>(inactive: true)!;
    protected static T Screen<T>() where T : UIScreen => UIManager.Instance!.GetScreen<T>()!;
    protected static void Tell(EventBase happened) => SimulationEvents.Raise(happened);
    protected static InventoryItem Item(string id) => ItemConfigs.Make(GameAssets.Find<ItemConfig>(id));

    protected static void HurtTo(int health)
    {
        // The difference is taken before the new health is written. The event follows last, so
        // that listeners already read the new value.
        var damage = new DamageInfo { Target = Q.Me, Value = MyHealth.CurrentValue - health };
        MyHealth.CurrentValue = health;
        Tell(new EventDamaged { DamageInfo = damage });
    }

    protected static void HealTo(int health)
    {
        var cure = new HealingInfo { Target = Q.Me, Value = health - MyHealth.CurrentValue };
        MyHealth.CurrentValue = health;
        Tell(new EventHealed { HealingInfo = cure });
    }

    protected static void Carry(params string[] ids)
    {
        foreach (var id in ids)
        {
            var item = Item(id);
            // AddWhole tells whether the item went in, so a full bag fails here and not later in
            // the test.
            Assert.True(Q.FP.Ref<Inventory>(Q.Me).AddWhole(Q.FP, ref item));
        }
    }

    /// <summary>Starts a raid in which no enemy aims at the player.</summary>
    protected void StartSafeRaid(string mode = "desert_FTUE")
    {
        StartRaid(mode);
        MultiplayerManager.Send(new CommandPlayerSetImmortal { Owner = Q.Me, Immortal = true });
        // The command takes effect only when the simulation runs, hence two frames before the test
        // goes on.
        Frame(2);
    }

    /// <summary>
    /// There are 64 frames to a second, and fractions are cut off: .1 s is 6 frames.
    /// </summary>
    protected void Pass(float seconds) => Frame((int)(seconds * 64));

    protected void Strike(Key key) => Press(key, framesAfter: 1);
}
