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

    /// One for each mark with a perk that the team's score has passed.
    private static int CountEarned(Frame frame, EntityHandle player)
    {
        if (!frame.TryGetTeam(player, out var team)) return 0;
        var score = frame.Heap.List(frame.Global.Teams)[team].Score;
        var earned = 0;
        foreach (var mark in frame.RuntimeConfig.KillStreakConfigs)
            earned += mark.Score <= score && mark.Action.Find(frame) is ScoreStreakConfig_RandomPerks ? 1 : 0;
        return earned;
    }
}
