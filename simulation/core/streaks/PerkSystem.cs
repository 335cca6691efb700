namespace Draskel.Simulation;

/// <summary>Gives players the perks that they chose.</summary>
public sealed class PerkSystem : TickSystem
{
    public override void Update(Frame frame)
    {
        foreach (var player in frame.Each<PlayerLink>())
        {
            ref var link = ref frame.Ref<PlayerLink>(player);
            if (frame.GetPlayerCommand<CollectPerkScoreStreakCommand>(link.Player) is not { } command) continue;
            if (command.PlayerEntity != player || !frame.CanAct(player) || command.PerkScoreStreakRef.Find(frame) is not { } perk) continue;
            if (!frame.IsForOne && !HasEarned(frame, player, perk, frame.Heap.List(link.ListPerks).Count)) continue;

            frame.Heap.List(link.ListPerks).Add(perk.Id);
            if (perk.ActivateOnCollect) perk.Activate(frame, player);
        }
    }

    /// <summary>Whether the player's team has earned more perks than he owns, and was offered this tier or a higher one.</summary>
    private static bool HasEarned(Frame frame, EntityHandle player, PerkConfig perk, int owned) =>
        frame.TryGetTeam(player, out var team) && owned < ScoreSystem.CountRewards<ScoreStreakConfigRandomPerks>(frame, team)
        && perk.Tier <= frame.Heap.List(frame.Global.Teams)[team].BestPerk;
}
