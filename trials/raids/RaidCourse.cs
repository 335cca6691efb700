/*
 * Sends the commands that keep a running raid going: those of its modifier, waves, ambushes and
 * supply drops. Step has to be called once per tick, since it moves every clock on by a sixtieth
 * of a second. Hear turns noisy events into attacks that wait in a queue until Step finds them
 * due. RaidWaves decides on waits and contents, while this class keeps the time and picks most of
 * the places.
 */
using Draskel.Generation;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Raids;

/// What clients send while a raid goes on: the twist of this raid, waves, ambushes and supplies.
/// Every character stands for a player here, so each one's noise is answered as his own client would.
public sealed class RaidCourse : IModifiedRaid
{
    private const float Tick = 1f / 60;

    /// Nobody would reach supplies that fall later.
    private const int LastDropSeconds = 30;

    private readonly Game _game;
    private readonly GeneratedRaid _raid;
    private readonly RaidWaves _waves;
    private readonly GameModifier _modifier;
    /// <summary>
    /// Ordered by the time on the clock of _now at which each attack is due, so the earliest comes
    /// out first.
    /// </summary>
    private readonly PriorityQueue<FixedVector3, float> _attacks = new();
    /// <summary>
    /// The first two count down and _now counts up. An infinite _dropIn never runs out, which is
    /// how a missing DropWait turns supplies off.
    /// </summary>
    private float _ambushIn, _dropIn, _now;

    public RaidCourse(Game game, GeneratedRaid raid, ClientRandom random)
    {
        (_game, _raid, Random) = (game, raid, random);
        var assets = game.Context.Assets;
        EnemyTable = assets.Find<EnemyTable>(raid.Mode.enemyTables[raid.enemyTableIndex].Value.Id)!;
        BossSpawnPoints = [.. assets.Find<MapDrawing>(raid.Map.Id)!.bosses.Select(place => place.XOY)];
        _waves = new(raid.Mode, EnemyTable, raid.LootTable, raid.Items, assets, random);
        (_ambushIn, _dropIn) = (_waves.AmbushWait(), _waves.DropWait() ?? float.PositiveInfinity);
        _modifier = assets.Find<GameModifier>(raid.Mode.gameModifiers[raid.gameModifierIndex].Value.Id)!;
        // Has to come last, as the modifier receives this object and may use whatever is set
        // above.
        _modifier.OnStart(this);
    }

    public bool IsLeader => true;
    public ClientRandom Random { get; }
    public EnemyTable EnemyTable { get; }
    public IReadOnlyList<FixedVector3> BossSpawnPoints { get; }
    public float SinceLastPack { get; set; }

    public IEnumerable<(int Team, FixedVector3 Position)> Characters
    {
        get
        {
            var (frame, found) = (_game.Verified, new List<(int, FixedVector3)>());
            foreach (var player in frame.Each<PlayerLink, Transform3D>())
                found.Add((frame.Ref<PlayerLink>(player).TeamID, frame.Ref<Transform3D>(player).Position));
            return found;
        }
    }

    public void Send(Command command) => _game.Send(command);

    public void Hear(EventBase raised)
    {
        switch (raised)
        {
            case EventExtractionTriggered called when _waves.IsExtractionAttacked(): Attack(called.ExtractionEntity); break;
            case EventContainerStartOpening opening: Attack(opening.container); break;
        }
    }

    public void Step()
    {
        var frame = _game.Verified;
        _now += Tick;
        _modifier.OnUpdate(this, Tick);
        while (_attacks.TryPeek(out var noise, out var time) && time <= _now)
        {
            _attacks.Dequeue();
            Send(_waves.Ambush(noise));
        }

        // Without a navigation mesh the waves, ambushes and supplies stand still, their countdowns
        // included; the modifier and queued attacks have already had their turn.
        if (frame.FindAsset<NavMesh>(frame.Global.CurrentNavMeshRef) is not { } ground) return;
        // Raw has 16 fractional bits: 98304 / 65536 is 1.5 seconds.
        foreach (var wave in _waves.Step(frame.Global.TimeSpentInRaid.Raw / 65536f, Tick))
            Send(_waves.Wave(wave, PlaceOfSomebody(), ground, _raid.Map));

        if ((_ambushIn -= Tick) <= 0)
        {
            _ambushIn = _waves.AmbushWait();
            Send(_waves.Ambush(PlaceOfSomebody()));
        }

        if ((_dropIn -= Tick) > 0) return;
        _dropIn = _waves.DropWait() ?? float.PositiveInfinity;
        if (frame.Global.RaidTimer <= LastDropSeconds) return;
        var place = _waves.DropPlace(ground);
        // Even if there is nothing to drop, the ambush still goes to this place.
        if (_waves.Drop(place, _raid.Map) is { } drop) Send(drop);
        Send(_waves.Ambush(place));
    }

    private void Attack(EntityHandle noise)
    {
        if (!_game.Verified.TryGet(noise, out Transform3D place)) return;
        // The place is stored now, so attackers go where the noise was. With _now at 100, a delay
        // of 5 is due at 105.
        foreach (var delay in _waves.AttackDelays) _attacks.Enqueue(place.Position, _now + delay);
    }

    private FixedVector3 PlaceOfSomebody() => Random.Pick([.. Characters]).Position;
}
