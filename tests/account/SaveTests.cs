using System.Text;
using System.Text.Json;

namespace Draskel.Accounts.Tests;

public sealed class SaveTests
{
    /// <summary>Disks sometimes flip a bit. The game has to notice that, and then reads the save before this one.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_flipped_bit_is_never_taken_for_what_was_saved(bool legibly)
    {
        var save = new SaveObject { Save = { ["gold"] = 4096, ["story"] = "é" }, FloatData = { ["angle"] = float.NaN } };
        var bytes = Encoding.UTF8.GetBytes(save.Write(legibly));
        var whole = Content(bytes);
        Assert.NotNull(whole);
        for (var bit = 0; bit < bytes.Length * 8; bit++)
        {
            bytes[bit / 8] ^= (byte)(1 << bit % 8);
            Assert.True((Content(bytes) ?? whole) == whole, $"bit {bit} was overlooked");
            bytes[bit / 8] ^= (byte)(1 << bit % 8);
        }
    }

    [Fact]
    public void Older_saves_and_those_changed_by_hand_have_no_checksum_and_are_read()
    {
        var text = new SaveObject { Save = { ["gold"] = 4096 } }.Write();
        var changed = "{" + text[(text.IndexOf(',') + 1)..].Replace("4096", "5000");
        Assert.Equal(5000, (int)SaveObject.Read(changed).Save["gold"]!);
    }

    /// <summary>Saves hold these values by name. If one were renamed, no test that saves and reads again would notice, and players would lose what it
    /// stands for.</summary>
    [Theory]
    [InlineData(typeof(Mission.TypeMission), "Normal Story StarterBattlePass DailyBattlePass SeasonBattlePass")]
    [InlineData(typeof(Mission.MissionState), "NotStarted Started Completed Ended Failed")]
    [InlineData(typeof(BattlePass.StateBP), "noStarted onGoing pause end")]
    [InlineData(typeof(ShopCategory), "Weapon Gear Armor Items DailyDeal")]
    [InlineData(typeof(ItemSlotShop.StateSlot), "Available Lock SoldOut")]
    [InlineData(typeof(ClientInventory.TypeInventory), "Weapon Armor ActionItem PassiveItem Outfit All Utility")]
    [InlineData(typeof(UpgradeTree.TypeSkillTree), "Player StashPlayer Shop")]
    public void Names_in_older_saves_are_still_known(Type type, string names) =>
        Assert.All(names.Split(' '), name => Enum.Parse(type, name, ignoreCase: true));

    private static string? Content(byte[] bytes)
    {
        try
        {
            return SaveObject.Read(Encoding.UTF8.GetString(bytes)).Write();
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
