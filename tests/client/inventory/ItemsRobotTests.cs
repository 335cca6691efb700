namespace Draskel.Client.Tests;

/// <summary>A robot loots a box, sorts and scraps items at home, loses its equipment in the next raid, and buys it back.</summary>
public sealed class ItemsRobotTests : InventoryTest
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_rifle_out_of_a_box_is_kept_worn_lost_and_bought_back(bool byTouch)
    {
        Robot.SkipLessons();
        StartAtHome();
        var weapons = NamesIn(Stash.WeaponInventory);
        var (errand, seen) = (new ItemsRobot(Input, byTouch), new List<string>());
        for (var i = 0; i < 64 * 300 && !errand.IsOver; i++)
        {
            errand.Step();
            Frame();
            if (errand.Doing != "" && !seen.Contains(errand.Doing)) seen.Add(errand.Doing);
        }
        Assert.True(errand.IsOver, $"It stopped after {string.Join(", ", seen)}.");
        Assert.Equal(("burst_rifle", string.Join(' ', weapons)), (Worn(EquipmentSlotType.Weapon), string.Join(' ', NamesIn(Stash.WeaponInventory))));
        Assert.True(ResourceManager.Instance!.Scraps.Amount > 0);
        Assert.True(ResourceManager.Instance.Gold.Amount >= 260);
    }
}
