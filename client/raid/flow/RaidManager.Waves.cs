namespace Draskel.Client;

// Who and what still comes while the raid goes on.
public sealed partial class RaidManager
{
    /// Nobody would reach supplies that fall later.
    const float LastDropSeconds = 30;

    RaidWaves? waves;
    Routine? ambushes, drops;

    /// Alone, a player can stop the raid, and nobody may gather around him meanwhile.
    static bool IsPaused => !GlobalAccessor.TryGetDeltaTime(out var tick) || tick <= 0;

    static AssetRefMapAsset Map => Q.FP.MapAsset!.Id;
    static NavMesh? GroundMesh => Q.FP.FindAsset<NavMesh>(Q.FV.Global.CurrentNavMeshRef);

    public void SpawnRandomPattern(FixedVector3 position)
    {
        if (waves != null) Send(waves.Ambush(position));
    }

    public void SpawnDrop(FixedVector3 position)
    {
        if (waves?.Drop(position, Map) is { } drop) Send(drop);
    }

    public void SpawnDrop(FixedVector3 position, InventoryItem item) => Send(RaidWaves.Drop(position, item, Map));

    void StartWaves()
    {
        waves = new(Mode, enemyTable!, lootTable!, GameAssets.Only<ItemDatabase>(), GameAssets.All, Random);
        if (Mode.gameMode == GameMode.Raid) (ambushes, drops) = (Run(SpawnPatternsConstantly(waves)), Run(SpawnDropConstantly(waves)));
    }

    /// Nothing more comes for this player.
    void Rest()
    {
        Stop(ambushes);
        Stop(drops);
    }

    void SendWaves()
    {
        if (waves == null || !GlobalAccessor.TryGetTimeSpentInRaid(out var spent)) return;
        foreach (var wave in waves.Step(spent, Clock.Delta))
        {
            if (!IsLeader || GroundMesh is not { } ground || Q.Players is not { Length: > 0 } players) continue;
            if (Q.FP.TryGet(Random.Pick(players), out Transform3D centre)) Send(waves.Wave(wave, centre.Position, ground, Map));
        }
    }

    IEnumerator<Wait> SpawnPatternsConstantly(RaidWaves coming)
    {
        while (true)
        {
            yield return RaidSeconds(coming.AmbushWait());
            if (IsLeader && Q.FP.TryGet(Q.Me, out Transform3D place)) SpawnRandomPattern(place.Position);
        }
    }

    static Wait RaidSeconds(float seconds)
    {
        GlobalAccessor.TryGetTimeSpentInRaid(out var now);
        return Wait.Until(() => GlobalAccessor.TryGetTimeSpentInRaid(out var spent) && spent >= now + seconds);
    }

    /// Whoever comes for the supplies meets somebody.
    IEnumerator<Wait> SpawnDropConstantly(RaidWaves coming)
    {
        while (coming.DropWait() is { } seconds)
        {
            yield return RaidSeconds(seconds);
            if (!IsLeader || !GlobalAccessor.TryGetRaidTimer(out var left) || left <= LastDropSeconds) continue;
            if (GroundMesh is not { } ground) continue;
            var place = coming.DropPlace(ground);
            SpawnDrop(place);
            SpawnRandomPattern(place);
        }
    }

    /// Whoever of the players has made the noise: only the leader's orders count.
    void AttackContainer(EventContainerStartOpening opening)
    {
        if (IsLeader && IsPerson(opening.opener)) Attack(opening.container);
    }

    void AttackExtraction(EventExtractionTriggered called)
    {
        if (IsLeader && IsPerson(called.PlayerEntity) && Mode.gameMode == GameMode.Raid && waves?.IsExtractionAttacked() == true)
            Attack(called.ExtractionEntity);
    }

    static bool IsPerson(EntityHandle character) => Q.FV.TryGet(character, out PlayerLink link) && !link.Player.IsNone;

    void Attack(EntityHandle noise)
    {
        if (waves == null || !Q.FP.TryGet(noise, out Transform3D place)) return;
        foreach (var delay in waves.AttackDelays) Run(SendGroup(waves, place.Position, delay));
    }

    IEnumerator<Wait> SendGroup(RaidWaves coming, FixedVector3 place, float delay)
    {
        yield return RaidSeconds(delay);

        // The next raid has others.
        if (waves == coming) SpawnRandomPattern(place);
    }
}
