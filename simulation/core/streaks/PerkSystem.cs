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
            if (command.playerEntity != player || command.perkScoreStreakRef.Find(frame) is not { } perk) continue;
            if (!frame.IsForOne && frame.Heap.List(link.listPerks).Count >= CountEarned(frame, player)) continue;

            frame.Heap.List(link.listPerks).Add(perk.Id);
            if (perk.ActivateOnCollect) perk.Activate(frame, player);
        }
    }

    private static int CountEarned(Frame frame, EntityHandle player) =>
        frame.TryGetTeam(player, out var team) ? ScoreSystem.CountRewards<ScoreStreakConfig_RandomPerks>(frame, team) : 0;
}
