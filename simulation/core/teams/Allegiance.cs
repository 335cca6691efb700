namespace Draskel.Simulation;

/// <summary>Says for which team an entity fights. Enemies fight for none.</summary>
public static class Allegiance
{
    /// <summary>Stands for no team. The turrets of a map have this <c>TeamId</c>, too.</summary>
    private const int Nobody = -1;

    /// <summary>The team of a player's or bot's character, or of a wall that such a character has set up. False: it is neither.</summary>
    public static bool TryGetPlayerTeam(this Frame frame, EntityHandle entity, out int team)
    {
        var has = frame.Has<PlayerLink>(entity);
        team = has ? frame.Ref<PlayerLink>(entity).TeamId : 0;
        return has;
    }

    /// <summary>The team for which an entity fights. The entity is a character, or a wall, turret, drone or dog that serves one. A character that was removed
    /// from the raid still has its team if it is one of the last two that the team has lost. False: the entity fights for no team.</summary>
    public static bool TryGetSide(this Frame frame, EntityHandle entity, out int team)
    {
        team = frame.TryGet(entity, out PlayerLink link) ? link.TeamId
            : frame.TryGet(entity, out AutomaticTurret turret) ? turret.TeamId
            : frame.TryGet(entity, out Drone drone) ? drone.TeamId
            : frame.TryGet(entity, out Dog dog) ? dog.TeamId
            : FormerTeamOf(frame, entity);
        return team != Nobody;
    }

    public static bool IsOfTeam(this Frame frame, EntityHandle entity, int team) => frame.TryGetSide(entity, out var own) && own == team;

    /// <summary>Whether an attack spares its target. There is no friendly fire: the attacks of a player, also his own grenades, spare himself, his mates and
    /// all that serves them. Barrels and the mines of a map belong to no team. In a cease-fire, attackers for which <c>IsBoundByTruce</c> is true also spare
    /// the characters of all other players and bots, which aren't even stunned or pushed.</summary>
    public static bool Spares(this Frame frame, EntityHandle attacker, EntityHandle other) =>
        (frame.TryGetSide(attacker, out var team) && frame.IsOfTeam(other, team))
        || (frame.Has<PlayerCharacter>(other) && frame.IsBoundByTruce(attacker));

    private static int FormerTeamOf(Frame frame, EntityHandle gone)
    {
        if (gone.IsNone || frame.Exists(gone)) return Nobody;
        foreach (ref var team in frame.Heap.List(frame.Global.Teams))
        {
            if (team.Gone == gone || team.GoneBefore == gone) return team.Id;
        }

        return Nobody;
    }

    /// <summary>Whether a cease-fire keeps the attacker from harming characters of players and bots. It binds all that fight for a team, and barrels, which a player
    /// may have shot on purpose. Enemies and a map's own turrets aren't bound.</summary>
    public static bool IsBoundByTruce(this Frame frame, EntityHandle attacker) =>
        frame.Global.Friendly
        && (frame.Has<PlayerCharacter>(attacker) || frame.Has<ExplosiveBarrel>(attacker) || frame.TryGetSide(attacker, out _));
}
