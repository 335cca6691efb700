using Draskel.Trials.Agents;

namespace Draskel.Simulation.Tests;

public sealed class SquadBotTests
{
    private static readonly AssetDatabase Content = GameContent.Read(GameContent.Folder, new DraskelGame()).Assets;

    [Fact]
    public void Bots_help_each_other_up_empty_boxes_and_leave_together()
    {
        using var yard = new Hunt(Content, default, 0, bots: 2, Content.Find<WeaponConfig>("rifle")!, seed: 1);
        var (frame, leader, mate) = (yard.Frame, yard.Squad[0], yard.Squad[1]);
        frame.Signals.OnDamage(new DamageInfo { Target = leader, Value = 1000, IsDirectDamage = true });
        Assert.True(frame.Ref<LastStand>(leader).IsActive);
        StepUntil(yard, 20, () => !frame.Ref<LastStand>(leader).IsActive);

        var box = frame.SpawnAt(AssetGuid.Of("box_crate"), frame.Ref<Transform3D>(leader).Position + new FixedVector3(3, 0, 0), 0);
        foreach (var weapon in Content.All.OfType<WeaponConfig>().Where(weapon => weapon.IsDroppable).Take(3))
        {
            var item = InventoryItem.FromConfig(weapon.Id, ItemType.Weapon, frame.NextItemId(), 1);
            frame.Ref<Inventory>(box).TryAddItem(frame, ref item, out _, ignoreStackSize: true);
        }

        var items = frame.Heap.List(frame.Ref<Inventory>(box).InventoryItems).Count;
        StepUntil(yard, 60, () => frame.Heap.List(frame.Ref<Inventory>(box).InventoryItems).Count < items);

        var exit = frame.SpawnAt(AssetGuid.Of("extraction"), new FixedVector3(-15, 0, 15), 0);
        (frame.Ref<Extraction>(exit).TeamID, frame.Ref<Extraction>(exit).State) =
            (frame.Ref<PlayerLink>(leader).TeamID, ExtractionState.WAITING);
        frame.Ref<PlayerCharacter>(leader).WantToExtract = true;
        StepUntil(yard, 180, () => frame.Ref<PlayerCharacter>(leader).Extracted && frame.Ref<PlayerCharacter>(mate).Extracted);
    }

    private static void StepUntil(Hunt yard, int seconds, Func<bool> isDone)
    {
        for (var tick = 0; tick < seconds * Hunt.TicksPerSecond && !isDone(); tick++) yard.Step(isEndless: false);
        Assert.True(isDone());
    }
}
