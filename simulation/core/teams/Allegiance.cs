namespace Draskel.Simulation;

/// Who fights for whom. Enemies fight for no team.
public static class Allegiance
{
    /// The team of a player's or bot's character.
    public static bool TryGetPlayerTeam(this Frame frame, EntityHandle entity, out int team)
    {
        var has = frame.Has<PlayerLink>(entity);
        team = has ? frame.Ref<PlayerLink>(entity).TeamID : 0;
        return has;
    }

    /// Characters and turrets of a team, which the weapons of that team spare.
    public static bool IsOfTeam(this Frame frame, EntityHandle entity, int team) =>
        (frame.Has<PlayerLink>(entity) && frame.Ref<PlayerLink>(entity).TeamID == team)
        || (frame.Has<AutomaticTurret>(entity) && frame.Ref<AutomaticTurret>(entity).TeamID == team);

    /// Whether what an entity does to others spares this one: characters and drones spare their team.
    public static bool Spares(this Frame frame, EntityHandle attacker, EntityHandle other) =>
        (frame.TryGetPlayerTeam(attacker, out var team) && frame.IsOfTeam(other, team))
        || (frame.Has<Drone>(attacker) && frame.IsOfTeam(other, frame.Ref<Drone>(attacker).TeamID));
}
