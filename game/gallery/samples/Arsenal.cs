using System.Numerics;
using Draskel.Engine;
using Draskel.Simulation;
using static Draskel.Client.Gallery.Samples.Showground;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Weapons and gadgets in a real raid: the player uses one after the other, and then stands still for the enemies' weapons.</summary>
internal sealed class Arsenal
{
    /// <summary>The weapons. <c>Seconds</c>: how long after the pull of the trigger the picture is taken.</summary>
    private static readonly (string Id, float Seconds)[] Weapons =
    [
        ("pistol", .27f), ("smg", .4f), ("shotgun", .1f), ("launcher", .35f), ("sniper", .03f), ("rail_sniper", .03f), ("laser", .5f),
        ("laser", 3.62f), ("laser", 5.4f), ("arc_gun", .4f), ("machete", .08f),
        ("boomerang", .25f), ("shurikens", .2f), ("harpoon", .15f), ("harpoon", .6f), ("charge_gun", .9f), ("charge_gun", 1.3f),
    ];

    /// <summary>The gadgets. <c>First</c>: how many seconds after the press the first picture is taken. <c>Second</c>: how many seconds later the second one
    /// follows.</summary>
    private static readonly (string Id, float First, float Second)[] Gadgets =
    [
        ("grenade", .25f, .5f), ("knife", .25f, .25f), ("smoke", .3f, 1), ("turret_kit", .3f, 2.5f), ("airstrike", 1, .9f),
        ("detonator", .2f, .3f), ("cloak", .45f, 1), ("bandage", 1.7f, 1.1f), ("heal_kit", .8f, 1), ("pills", .3f, 1.5f),
        ("healing_beacon", .3f, 1.6f), ("healing_shot", .2f, .5f), ("lightning_ring", .45f, .2f), ("wall_shield", .45f, 1.2f),
    ];

    private static readonly string[] Enemies = ["enemy_fodder", "enemy_pistol", "enemy_shotgun", "enemy_sniper", "enemy_missile", "enemy_drone"];

    private readonly TestRaidSetup _stage;
    private Input _input;

    private Arsenal(TestRaidSetup stage)
    {
        _stage = stage;
        Sessions.PollInput = (_, _) => _input.Pack();
    }

    [Scene("look/arsenal")]
    private static Node Build() => Of(stage => new Arsenal(stage).Play());

    private IEnumerable<Wait> Play() =>
        Weapons.SelectMany(Fire)
            .Concat(Gadgets.SelectMany(Use))
            .Concat(AwaitMissile())
            .Concat(Enemies.SelectMany(Face));

    private IEnumerable<Wait> Fire((string Id, float Seconds) weapon)
    {
        yield return Equip(weapon.Id, EquipmentSlotType.Weapon);
        Target(weapon.Id == "machete" ? 1.9f : 6);
        _input.AimDirection = Vector2.UnitX.ToFixed();
        yield return Wait.Seconds(.4f);
        _input.FireButton = new(true);
        yield return Wait.Seconds(weapon.Seconds);
        yield return Show(weapon.Id);
        _input = default;
    }

    private IEnumerable<Wait> Use((string Id, float First, float Second) gadget)
    {
        yield return Equip(gadget.Id, EquipmentSlotType.Action1);
        Target(6);
        _stage.Put("barrel", -6, 3);
        Q.FV.Ref<Health>(Q.Me).CurrentValue = 20_000;
        _input.QuickActionButton1 = new(true);
        yield return Wait.Frame;
        yield return Wait.Frame;
        _input = default;
        yield return Wait.Seconds(gadget.First);
        yield return Show($"{gadget.Id} begins");
        yield return Wait.Seconds(gadget.Second);
        yield return Show($"{gadget.Id} works");

        // Lets the player walk and shoot, which ends effects that would still go on, such as the cloak's.
        _input.MoveDirection = Vector2.UnitX.ToFixed();
        _input.AimDirection = Vector2.UnitX.ToFixed();
        _input.FireButton = new(true);
        yield return Wait.Seconds(.3f);
        _input = default;
    }

    /// <summary>Shows the missile of the <c>spawner</c>, an item that calls missiles by itself.</summary>
    private IEnumerable<Wait> AwaitMissile()
    {
        yield return Equip("spawner", EquipmentSlotType.Passive1);
        Target(6);
        var isOnItsWay = false;
        SimulationEvents.Subscribe<EventPassiveItemSubEntitySpawned>(this, _ => isOnItsWay = true);
        yield return Wait.Until(() => isOnItsWay);
        yield return Wait.Seconds(.5f);
        yield return Show("spawner aims");
        yield return Wait.Seconds(.15f);
        yield return Show("spawner strikes");
    }

    private IEnumerable<Wait> Face(string prototype)
    {
        _stage.Clear();
        _stage.Walk(0, 0);
        var enemy = _stage.Put(prototype, 6, 1);
        var hasFired = false;
        SimulationEvents.Subscribe<EventWeaponAction>(this, fired => hasFired |= fired.Source == enemy);
        yield return Wait.Until(() => Q.FP.Ref<Enemy>(enemy).IsUsingWeapon);
        yield return Wait.Seconds(.22f);
        yield return Show($"{prototype} winds up");
        yield return Wait.Until(() => hasFired);
        yield return Wait.Seconds(prototype is "enemy_sniper" or "enemy_fodder" ? 0 : .12f);
        yield return Show($"{prototype} fires");
    }

    /// <summary>Gives the player an item, and waits until its name has faded.</summary>
    private Wait Equip(string id, EquipmentSlotType slot)
    {
        _stage.Clear();
        _stage.Walk(0, 0);

        // Resets the times at which the player last used an item. Otherwise, he would have to wait before he can use the next one.
        ref var character = ref Q.FV.Ref<PlayerCharacter>(Q.Me);
        character.LastHeal = 0;
        character.LastGrenade = 0;
        character.LastGadget = 0;
        Q.Game.Send(new RemoveEquippedItemCommand { Owner = Q.Me, SlotType = slot });
        var item = ItemConfigs.Make(GameAssets.Find<ItemConfig>(id));
        Q.Game.Send(new EquipNewInventoryItemCommand { Owner = Q.Me, SlotType = slot, InventoryItem = item });
        return Wait.Seconds(2);
    }

    /// <summary>Places an enemy that neither moves nor dies.</summary>
    private void Target(float distance)
    {
        var target = _stage.Put("enemy_fodder", distance, 0);
        Q.FV.Remove<HFSMAgent>(target);
        ref var health = ref Q.FV.Ref<Health>(target);
        health.MaxValue = health.CurrentValue = 5000;
    }
}
