namespace Draskel.Simulation;

/// <summary>Which teams an entity attacks and spares when it looks for a target. Computed once for a whole search.</summary>
internal readonly struct SearcherSides
{
    private const int None = int.MinValue;

    private readonly EntityHandle _searcher;

    /// <summary>The searcher's own team, whose enemies it looks for.</summary>
    private readonly int _side;

    /// <summary>The team that the searcher never aims at. For a projectile this is its shooter's team.</summary>
    private readonly int _spared;

    /// <summary>True: a truce keeps the searcher from aiming at any character.</summary>
    private readonly bool _isAtPeace;

    public SearcherSides(Frame frame, EntityHandle searcher)
    {
        _searcher = searcher;
        _side = !frame.Has<AutomaticTurret>(searcher) && frame.TryGetSide(searcher, out var side) ? side : None;
        var fighter = frame.Has<Projectile>(searcher) ? frame.Ref<Projectile>(searcher).Emitter : searcher;
        _isAtPeace = frame.IsBoundByTruce(fighter);
        _spared = frame.TryGetSide(fighter, out var team) ? team : None;
    }

    public bool IsSpared(Frame frame, EntityHandle other) =>
        (_spared != None && frame.IsOfTeam(other, _spared)) || (_isAtPeace && frame.Has<PlayerLink>(other));

    /// <summary>Whether <c>other</c> is a character of another team, or an agent that has the searcher or a member of its team as its target.</summary>
    public bool IsHostile(Frame frame, EntityHandle other)
    {
        if (frame.TryGet(other, out PlayerLink link)) return link.TeamId != _side;
        if (!frame.TryGet(other, out TargetProvider provider)) return false;
        return provider.TargetEntity == _searcher
            || (frame.TryGet(provider.TargetEntity, out PlayerLink hunted) && hunted.TeamId == _side);
    }
}
