using System.Text.Json.Nodes;

namespace Draskel.Accounts.Tests;

public class LoadoutTests
{
    [Fact]
    public void An_outfit_alone_is_nothing_to_lose()
    {
        var loadout = new LoadoutInfo { [EquipmentSlotType.Outfit] = Home.Item("outfit_1") };
        Assert.True(loadout.IsEmpty());
        loadout[EquipmentSlotType.Action2] = Home.Item("bandage");
        Assert.False(loadout.IsEmpty());
        Assert.Equal([loadout.quickActionItem_2], loadout.Gear);
    }

    [Fact]
    public void A_save_keeps_every_slot_and_what_only_a_newer_game_can_read()
    {
        var loadout = new LoadoutInfo { [EquipmentSlotType.Weapon] = Home.Item("rifle"), [EquipmentSlotType.Passive2] = Home.Item("runner") };
        loadout[EquipmentSlotType.Armor] = Home.Item("vest");
        var saved = loadout.ToSave(Home.Rules());
        saved["armor"]!["id"] = "shell";

        var read = Read(saved);
        Assert.Equal((loadout.weapon.Config, loadout.passiveItem_2.Config, true), (read.weapon.Config, read.passiveItem_2.Config, read.armor.IsNull()));

        // The slot may be filled by then.
        var kept = read.ToSave(Home.Rules());
        kept["unread"]![0]!["id"] = "plate";
        Assert.Equal("plate", Home.Rules().ConfigOf(Assert.Single(Read(kept).backpack))!.ID);

        static LoadoutInfo Read(JsonObject saved)
        {
            var read = new LoadoutInfo();
            read.FromSave(Home.Rules(), JsonNode.Parse(saved.ToJsonString()));
            return read;
        }
    }
}
