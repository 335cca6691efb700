namespace Draskel.Simulation;

/// Gives players the perks that they chose.
public sealed class PerkSystem : FreeSystem
{
    public override void Update(Frame frame)
    {
        foreach (var player in frame.Each<PlayerLink>())
        {
            ref var link = ref frame.Ref<PlayerLink>(player);
            if (frame.GetPlayerCommand<CollectPerkScoreStreakCommand>(link.Player) is not { } command) continue;
            if (command.perkScoreStreakRef.Find(frame) is not { } perk) continue;

            frame.Heap.List(link.listPerks).Add(perk.Id);
            if (perk.ActivateOnCollect) perk.Activate(frame, command.playerEntity);
        }
    }
}
