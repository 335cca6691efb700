/*
 * Checks that an item's data holds one kind at a time: reaching for the fields of a kind selects
 * it and clears what another kind had stored. A prototype selects the kind by name instead.
 */
namespace Draskel.Simulation.Tests;

public sealed class ItemDataTests
{
    [Fact]
    public void Asking_for_another_kind_begins_it_afresh()
    {
        ItemData data = default;
        data.Weapon.Level = 4;
        data.Weapon.CurrentAmmo = 30;
        Assert.Equal(4, data.Weapon.Level);

        // Reading Armor is itself the switch, and the read of Weapon two lines below switches
        // again. So Kind has to be checked between them.
        Assert.Equal(default, data.Armor);
        Assert.Equal(ItemData.ArmorKind, data.Kind);
        Assert.Equal(0, data.Weapon.Level);
    }

    [Theory]
    [InlineData("Weapon", ItemData.WeaponKind, 0)]
    [InlineData("", 0, 0)]
    [InlineData("weapon", 0, 1)]
    public void Designers_name_the_kind(string name, int kind, int errors)
    {
        var lines = 0;
        // The log counts its lines: "weapon" in lower case leaves the kind at 0 and logs one.
        using var test = new TestFrame(new DraskelGame(), new RuntimeConfig(), systems: [], log: (_, _) => lines++);
        var slot = new WeaponSlotPrototype
        {
            WeaponInventoryItem = new() { Data = new() { Kind = name, Weapon = new() { Level = 2, Owner = new MapEntityId(1) } } },
        };
        var entity = new EntityPrototype { Name = "armed", Components = [slot] }.Create(test.Frame);

        var data = test.Frame.Ref<WeaponSlot>(entity).WeaponInventoryItem.Data;
        Assert.Equal((kind, errors), (data.Kind, lines));
        if (kind != 0) Assert.Equal((2, entity), (data.Weapon.Level, data.Weapon.Owner));
    }
}
