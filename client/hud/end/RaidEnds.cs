namespace Draskel.Client;

/// Opens the end screens for the local player, once his end is true.
public sealed class RaidEnds : Component
{
    const float SecondsUntilOver = 2;

    protected override void OnCreated()
    {
        SimulationEvents.Subscribe<EventInventoryBeforeKill>(this, lost =>
        {
            if (!Q.IsMe(lost.Source) || UIManager.Instance?.GetScreen<HUDGameOver>() is not { } over) return;
            List<InventoryItem> items = [];
            foreach (ref var item in Q.FP.Heap.List(lost.inventory.InventoryItems)) items.Add(item);
            over.SetInventoryItems(items);
            over.SetGold(lost.gold);
            Q.Game.WhenVerified(lost.Tick, verified =>
            {
                if (verified.TryGet(Q.Me, out Health health) && health.IsDead) Tweens.Call(SecondsUntilOver, over.Show);
            });
        });
        SimulationEvents.Subscribe<EventPlayerCommittedExtraction>(this, left =>
        {
            if (!Q.IsMe(left.PlayerEntity) || UIManager.Instance?.GetScreen<ExploreSuccessPopup>() is not { } success) return;
            Q.Game.WhenVerified(left.Tick, verified =>
            {
                if (verified.TryGet(Q.Me, out PlayerCharacter me) && me.Extracted) Tweens.Call(SecondsUntilOver, success.Show);
            });
        });
    }
}
