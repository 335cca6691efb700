namespace Draskel.Simulation;

// Where enemies fall from the sky: around a character, on ground outdoors, and on nobody's head.
internal static partial class RaidSpawner
{
    /// <summary>How far an enemy can land from the place that was drawn for it.</summary>
    private static readonly Fixed Reach = 13;

    /// <summary>How many directions are tried. At the map's edge, most lead nowhere.</summary>
    private const int MostDirections = 9;

    /// <summary>Drops a wave of enemies around a character. They land too far away to see it, so it is set as their target.</summary>
    private static void SendWave(Frame frame, NavMesh ground, EnemyWave wave, EntityHandle target, FixedVector3 centre)
    {
        Fixed radius = Math.Clamp(frame.RNG.Next(wave.DistanceFrom, wave.DistanceTo), 0, MostDistance);
        if (wave.IsClump) centre += FPVector2Helper.RandomInsideCircle(frame, default, radius, 0).XOY;
        IEnumerable<AssetRefEntityPrototype> enemies = wave.Always;
        if (wave is { Always: [], Enemies: [_, ..] })
        {
            var count = Math.Max(0, frame.RNG.Next(wave.CountFrom, wave.CountTo));
            enemies = Enumerable.Range(0, count).Select(_ => wave.Enemies.WeightedRandom(frame));
        }

        foreach (var enemy in enemies.Take(MostInWave))
        {
            using var random = frame.DrawApart();
            if (!TryFindPlace(frame, ground, centre, radius, (Fixed)wave.DistanceFrom / 2, out var place)) continue;
            var sent = Enemy.Spawn(frame, enemy, place, []);
            if (frame.Has<TargetProvider>(sent))
            {
                ref var provider = ref frame.Ref<TargetProvider>(sent);
                provider.TargetEntity = target;
                provider.IsSent = true;
            }

            frame.Events.OnPatternSpawned(sent);
        }
    }

    /// <summary>Finds ground at about this distance from the centre, in a random direction. If no direction has free ground, it is the ground nearest to the
    /// centre. False: that isn't free either. <c>least</c>: ground is free if no character is nearer than this.</summary>
    private static bool TryFindPlace(Frame frame, NavMesh ground, FixedVector3 centre, Fixed radius, Fixed least, out FixedVector3 place)
    {
        using var random = frame.DrawApart();
        for (var direction = 0; direction < MostDirections; direction++)
        {
            var angle = frame.RNG.Next(0, 2 * Fixed.Pi);
            var wanted = centre + (new FixedVector3(FixedMath.Sin(angle), 0, FixedMath.Cos(angle)) * radius);
            if (ground.TryFindNearest(wanted, out place, NavMesh.NoRegion)
                && FixedVector3.Distance(place, wanted) <= Reach
                && IsFree(frame, place, least)) return true;
        }

        return ground.TryFindNearest(centre, out place, NavMesh.NoRegion) && IsFree(frame, place, least);
    }

    private static bool IsFree(Frame frame, FixedVector3 place, Fixed least)
    {
        foreach (var (_, _, character) in Characters(frame, onlyPlayers: false))
        {
            if (FixedVector3.Distance(character.XOZ, place) < least) return false;
        }

        return true;
    }

    private static bool TryPick(Frame frame, bool onlyPlayers, out (EntityHandle Entity, int Team, FixedVector3 Place) target)
    {
        var characters = Characters(frame, onlyPlayers);
        target = characters.Count == 0 ? default : characters[frame.RNG.Next(0, characters.Count)];
        return characters.Count > 0;
    }

    /// <summary>All characters that are alive and still in the raid. <c>onlyPlayers</c>: without bots. Walls that players have set up have a <c>PlayerLink</c>,
    /// too, but are no characters: no enemies are sent to them.</summary>
    private static List<(EntityHandle Entity, int Team, FixedVector3 Place)> Characters(Frame frame, bool onlyPlayers)
    {
        var found = new List<(EntityHandle, int, FixedVector3)>();
        foreach (var character in frame.Each<PlayerLink, PlayerCharacter, Transform3D>())
        {
            if (frame.IsOutOfRaid(character)) continue;
            var link = frame.Ref<PlayerLink>(character);
            if (!onlyPlayers || !link.Player.IsNone) found.Add((character, link.TeamId, frame.Ref<Transform3D>(character).Position));
        }

        return found;
    }
}
