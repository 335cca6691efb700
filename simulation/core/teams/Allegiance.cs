namespace Draskel.Simulation;

/// Who fights for whom. Enemies fight for no team.
public static class Allegiance
{
    /// Turrets of the map shoot at everybody.
    private const int Nobody = -1;

    /// The team of a player's or bot's character.
    public static bool TryGetPlayerTeam(this Frame frame, EntityHandle entity, out int team)
    {
        var has = frame.Has<PlayerLink>(entity);
        team = has ? frame.Ref<PlayerLink>(entity).TeamID : 0;
        return has;
    }

    /// The team that something fights for: a character, or a turret, drone or dog that serves one. Whoever has left did so for his.
    public static bool TryGetSide(this Frame frame, EntityHandle entity, out int team)
    {
        team = frame.TryGet(entity, out PlayerLink link) ? link.TeamID
            : frame.TryGet(entity, out AutomaticTurret turret) ? turret.TeamID
            : frame.TryGet(entity, out Drone drone) ? drone.TeamID
            : frame.TryGet(entity, out Dog dog) ? dog.TeamID
            : FormerTeamOf(frame, entity);
        return team != Nobody;
    }

    public static bool IsOfTeam(this Frame frame, EntityHandle entity, int team) => frame.TryGetSide(entity, out var own) && own == team;

    /// No friendly fire: whatever a player does, also his own grenade, spares himself, his mates and all that serves them. Barrels and the
    /// mines of a map are of no team.
    /// In a cease-fire it spares all characters, who aren't even stunned or pushed.
    public static bool Spares(this Frame frame, EntityHandle attacker, EntityHandle other) =>
        (frame.TryGetSide(attacker, out var team) && frame.IsOfTeam(other, team))
        || (frame.Has<PlayerCharacter>(other) && frame.IsBoundByTruce(attacker));

    private static int FormerTeamOf(Frame frame, EntityHandle gone)
    {
        if (gone.IsNone || frame.Exists(gone)) return Nobody;
        foreach (ref var team in frame.Heap.List(frame.Global.Teams))
        {
            if (team.Gone == gone || team.GoneBefore == gone) return team.ID;
        }

        return Nobody;
    }

    /// In a cease-fire whoever fights for a team harms no player's or bot's character, nor does a barrel, which somebody may have shot
    /// for that. Enemies and turrets of the map do.
    public static bool IsBoundByTruce(this Frame frame, EntityHandle attacker) =>
        frame.Global.Friendly && (frame.Has<PlayerCharacter>(attacker) || frame.Has<ExplosiveBarrel>(attacker) || frame.TryGetSide(attacker, out _));
}
