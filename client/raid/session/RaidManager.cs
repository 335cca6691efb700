namespace Draskel.Client;

/// The leader's client fills the raid, and every client carries out what makes it special.
public sealed class RaidManager : Manager<RaidManager>, IModifiedRaid
{
    readonly RaidGenerator generator = new(GameAssets.All, GameAssets.Only<ItemDatabase>(), GameAssets.Only<BalancingSettings>(), new ClientRandom());
    GeneratedRaid? raid;
    GameModifier? modifier;

    public ClientRandom Random { get; } = new();
    public EnemyTable EnemyTable => Table(GameManager.Instance!.PlayData.enemyTables[Q.FV.Global.enemyTableIndex].Value.Id);
    public IReadOnlyList<FixedVector3> BossSpawnPoints => MapManager.Instance?.BossSpawnPoints ?? [];
    public bool IsLeader => Q.IsLeader();

    public IEnumerable<(int Team, FixedVector3 Position)> Characters
    {
        get
        {
            foreach (var link in Q.Players)
                if (Q.FP.TryGet(link.Character, out Transform3D place)) yield return (link.TeamID, place.Position);
        }
    }

    public void Send(Command command) => Q.Game.Send(command);

    protected override void OnCreated()
    {
        base.OnCreated();
        SimulationEvents.Subscribe<EventRequestGenerationCommandRequired>(this, Generate);
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => Begin());
    }

    protected override void OnGameStarted(Game game) => (raid, modifier) = (null, null);

    protected override void OnFrame()
    {
        if (Q.IsPlaying) modifier?.OnUpdate(this, Clock.Delta);
    }

    /// The request may be told twice, and everything would stand there twice.
    void Generate(EventRequestGenerationCommandRequired request)
    {
        if (raid != null || !Q.Game.IsLocal(request.Leader)) return;
        raid = generator.GenerateRaid(GameManager.Instance!.PlayData);
        foreach (var command in raid.ToCommands()) Send(command);
    }

    void Begin()
    {
        if (modifier != null) return;
        var chosen = Q.FV.Heap.List(Q.FV.Global.gameModeIndexes);
        if (chosen.Count == 0) return;
        modifier = GameAssets.All.Find<GameModifier>(GameManager.Instance!.PlayData.gameModifiers[chosen[0]].Value.Id);
        modifier?.OnStart(this);
    }

    static EnemyTable Table(AssetGuid id) => GameAssets.All.Find<EnemyTable>(id)!;
}
