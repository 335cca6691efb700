namespace Draskel.Client;

/// <summary>How players see a perk. The file <c>perks.json</c> has a row for each <c>PerkConfig</c>, under the config's name.</summary>
public sealed record PerkLook
{
    public required string Name { get; init; }
    public required Sprite Icon { get; init; }
}

/// <summary>Lets players choose a perk when their team has earned one. Each player of the team gets two crates of his own, and takes the perk from one of
/// them.</summary>
public sealed class PerksManager : Manager<PerksManager>
{
    private const int Choices = 2;
    private const float Distance = 2;

    /// <summary>How many ticks the raid gets to answer a press. After that, the player is offered the perks again if he hasn't got one.</summary>
    private const int TicksUntilAnswered = 90;

    private readonly List<PerkScoreStreakPickable[]> _offers = [];

    /// <summary>Offers from which the player has taken a perk, but the raid hasn't answered yet.</summary>
    private readonly List<PerkConfig[]> _asked = [];

    /// <summary>What was offered when the connection broke. It is offered again when the player comes back.</summary>
    private PerkConfig[][] _missed = [];

    private static Dictionary<string, PerkLook> Views => Content.Asset<Dictionary<string, PerkLook>>("perks");

    /// <summary>All perks of this tier. If they are too few for a choice, those of the next lower tier that has enough.</summary>
    public static PerkConfig[] Of(TierPerk tier)
    {
        for (; tier >= 0; tier--)
        {
            PerkConfig[] perks = [.. GameAssets.All.All.OfType<PerkConfig>().Where(perk => perk.Tier == tier)];
            if (perks.Length >= Choices) return perks;
        }
        return [];
    }

    /// <summary>Puts the crates to the left and right of the player. If he can't walk there, a crate stands at the nearest place where he can.</summary>
    public void SpawnPerksOnPlayer(PerkConfig[] perks)
    {
        if (GameManager.Instance?.LocalView.OrNone() is not { } player) return;
        var crates = new PerkScoreStreakPickable[perks.Length];
        for (var i = 0; i < perks.Length; i++)
        {
            crates[i] = PerkScoreStreakPickable.Build(perks[i], Views[perks[i].Name]);
            crates[i].Node.LocalPosition = Reachable(player.Node.Position + Vector3.UnitX * (i % 2 == 0 ? Distance : -Distance));
            Scenes.Add(crates[i].Node);
        }
        _offers.Add(crates);
    }

    /// <summary>Takes a perk, and removes the offer's other crate, too. Both come back if the raid refuses: the player may have been struck down in that moment.</summary>
    public void CollectPerk(PerkScoreStreakPickable taken)
    {
        if (_offers.Find(each => each.Contains(taken)) is not { } offer) return;
        _offers.Remove(offer);
        MultiplayerManager.Send(new CollectPerkScoreStreakCommand { PlayerEntity = Q.Me, PerkScoreStreakRef = taken.Perk.Id });
        Remove(offer);

        var perks = PerksOf(offer);
        _asked.Add(perks);
        Q.Game.WhenVerified(Q.FP.Number + TicksUntilAnswered, verified =>
        {
            if (_asked.Remove(perks) && CountOwed(verified) > 0) SpawnPerksOnPlayer(perks);
        });

        // Looks for other offers a frame later, when the taken crate's offer has ended: another crate may stand at the same place.
        Invoke(static () => GameManager.Instance?.GetPlayerView(Q.Me)?.OfferAgain(), 0);
    }

    /// <summary>Offers the player again what he was offered when his connection broke. He also gets an offer for each perk that his squad has earned without
    /// him. The tier of these perks isn't known any more, so they are of the lowest one.</summary>
    public void OfferAgain(Frame verified)
    {
        Array.ForEach(_missed, SpawnPerksOnPlayer);
        for (var owed = CountOwed(verified); owed > 0; owed--) Offer(TierPerk.Tier1);
    }

    protected override void OnCreated()
    {
        base.OnCreated();

        SimulationEvents.SubscribeTrue<EventScorePerkReach>(this, reached =>
        {
            if (GameManager.Instance!.IsInSameTeamAsLocal(reached.TeamId)) Offer(reached.SelectTierPeak);
        });
        SimulationEvents.SubscribeTrue<EventOnGameStart>(this, _ =>
        {
            if (RaidEndManager.Instance is { HasReturned: true }) OfferAgain(Q.FV);
            _missed = [];
        });
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, () =>
        {
            // The connection may break again before the player is back in the raid. Then there are no offers, and `_missed` must stay as it is.
            if (_offers.Count > 0) _missed = [.. _offers.Select(PerksOf)];
            _offers.ForEach(Remove);
            _offers.Clear();
            _asked.Clear();
        });
    }

    /// <summary>How many perks the squad has earned that the player has neither taken nor is offered now.</summary>
    private int CountOwed(Frame verified)
    {
        if (!verified.TryGetTeam(Q.Me, out var team) || !verified.TryGet(Q.Me, out PlayerLink link)) return 0;
        var earned = ScoreSystem.CountRewards<ScoreStreakConfigRandomPerks>(verified, team);
        var taken = verified.Heap.List(link.ListPerks).Count;
        return earned - taken - _offers.Count - _asked.Count;
    }

    private static PerkConfig[] PerksOf(PerkScoreStreakPickable[] offer) => Array.ConvertAll(offer, static crate => crate.Perk);

    private static void Remove(PerkScoreStreakPickable[] offer)
    {
        foreach (var crate in offer)
            if (crate.Alive()) crate.Node.Destroy();
    }

    private static Vector3 Reachable(Vector3 place) =>
        Q.FP.FindAsset<NavMesh>(Q.FV.Global.CurrentNavMeshRef)?.TryFindNearest(place.ToFixed(), out var nearest) == true
            ? nearest.ToVector()
            : place;

    private void Offer(TierPerk tier)
    {
        var perks = Of(tier);
        if (perks.Length == 0)
        {
            Log.Error($"No Perks available for this tier => {tier}");
            return;
        }
        SpawnPerksOnPlayer(perks.Shuffle()[..Choices]);
        HUDManager.Instance?.AnnouncementDisplayer.ShowNotification("Your squad has earned a perk", "Take one of the two beside you");
    }
}
