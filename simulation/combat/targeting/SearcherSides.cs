namespace Draskel.Simulation;

/// Whom a searcher fights for, found once for a whole search.
internal readonly struct SearcherSides
{
    private const int None = int.MinValue;

    private readonly EntityHandle _searcher;

    /// The team whose enemies are wanted.
    private readonly int _side;

    /// The team that is never aimed at.
    private readonly int _spared;

    /// In a cease-fire no character aims at another.
    private readonly bool _isAtPeace;

    public SearcherSides(Frame frame, EntityHandle searcher)
    {
        _searcher = searcher;
        _isAtPeace = frame.Global.Friendly && frame.Has<PlayerCharacter>(searcher);
        _side = frame.TryGet(searcher, out PlayerLink link) ? link.TeamID
            : frame.TryGet(searcher, out Drone drone) ? drone.TeamID
            : frame.TryGet(searcher, out Dog dog) ? dog.TeamID
            : None;

        var fighter = frame.Has<Projectile>(searcher) ? frame.Ref<Projectile>(searcher).Emitter : searcher;
        _spared = frame.TryGetPlayerTeam(fighter, out var team) ? team
            : frame.TryGet(searcher, out AutomaticTurret turret) ? turret.TeamID
            : None;
    }

    public bool IsSpared(Frame frame, EntityHandle other) =>
        frame.TryGet(other, out PlayerLink link) && (link.TeamID == _spared || _isAtPeace);

    /// Characters of other teams, and whatever is after the searcher or his team.
    public bool IsHostile(Frame frame, EntityHandle other)
    {
        if (frame.TryGet(other, out PlayerLink link)) return link.TeamID != _side;
        if (!frame.TryGet(other, out TargetProvider provider)) return false;
        return provider.TargetEntity == _searcher
            || (frame.TryGet(provider.TargetEntity, out PlayerLink hunted) && hunted.TeamID == _side);
    }
}
