namespace Draskel.Client;

/// Follows each raid from its start to the player's end of it. The leader's client also fills the raid, and keeps it busy.
public sealed class RaidManager : Manager<RaidManager>, IModifiedRaid
{
    /// Enemies who were called by a noise come twice.
    const float AttackDelay = .5f, SecondAttackDelay = 5.5f, LastDropSeconds = 30;

    readonly RaidGenerator generator = new(GameAssets.All, GameAssets.Only<ItemDatabase>(), GameAssets.Only<BalancingSettings>(), Chance());
    readonly HashSet<EntityHandle> opened = [];
    GeneratedRaid? raid;
    GameModifier? modifier;
    RaidWaves? waves;
    Routine? ambushes, drops;

    public ClientRandom Random { get; } = Chance();
    public EnemyTable EnemyTable => Table(Mode.enemyTables[Q.FV.Global.enemyTableIndex].Value.Id);
    public IReadOnlyList<FixedVector3> BossSpawnPoints => MapManager.Instance?.BossSpawnPoints ?? [];
    public bool IsLeader => Q.IsLeader();

    /// What the player had in the frame before this one: the dead have nothing any more when their death is told.
    public List<InventoryItem> LastCarried { get; } = [];
    public List<InventoryItem> LastWorn { get; } = [];
    public int LastGold { get; private set; }

    public IEnumerable<(int Team, FixedVector3 Position)> Characters
    {
        get
        {
            foreach (var link in Q.Players)
                if (Q.FP.TryGet(link.Character, out Transform3D place)) yield return (link.TeamID, place.Position);
        }
    }

    static ClientRandom Chance() => new(Engine.ClientRandom.Next(0, int.MaxValue));
    static PlayData Mode => GameManager.Instance!.PlayData;

    public void Send(Command command) => MultiplayerManager.Send(command);

    public void SpawnRandomPattern(FixedVector3 position)
    {
        if (waves != null) Send(waves.Ambush(position));
    }

    public void SpawnDrop(FixedVector3 position)
    {
        if (waves?.Drop(position, Map) is { } drop) Send(drop);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        SimulationEvents.Subscribe<EventRequestGenerationCommandRequired>(this, Generate);
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => Begin());
        SimulationEvents.Subscribe<EventContainerStartOpening>(this, opened =>
        {
            if (Q.IsMe(opened.opener)) Attack(opened.container);
        });
        SimulationEvents.Subscribe<EventInteraction>(this, used =>
        {
            if (Q.IsMe(used.Actor) && Q.FP.Has<Container>(used.Entity) && opened.Add(used.Entity)) LevelManager.Instance!.AddXpBonus("OpenContainer", XPType.Container);
        });
        SimulationEvents.Subscribe<EventExtractionTriggered>(this, called =>
        {
            if (Q.IsMe(called.PlayerEntity) && Mode.gameMode == GameMode.Raid && waves?.IsExtractionAttacked() == true) Attack(called.ExtractionEntity);
        });
        SimulationEvents.Subscribe<EventPlayerCommittedExtraction>(this, OnExtracted);
        SimulationEvents.Subscribe<EventKilled>(this, OnKilled);
        SimulationEvents.Subscribe<EventOnPickablePickedUp>(this, taken =>
        {
            if (Q.IsMe(taken.Picker)) GameManager.Instance!.numberOfItemsLooted++;
        });
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, Rest);
        LogTolvanhex.Game.Log("[Raid Manager] - Register");
    }

    protected override void OnGameStarted(Game game)
    {
        (raid, modifier, waves) = (null, null, null);
        opened.Clear();
    }

    protected override void OnFrame()
    {
        if (!Q.IsPlaying || waves == null || Mode.gameMode != GameMode.Raid) return;
        modifier?.OnUpdate(this, Clock.Delta);
        SendWaves();
    }

    /// After the events of this frame: what is noted now is what the next frame's dead had.
    protected override void OnLateFrame()
    {
        if (!Q.IsPlaying || !Q.FP.Has<Inventory>(Q.Me) || !Q.FP.TryGet(Q.Me, out Health health) || health.IsDead) return;
        LastCarried.Clear();
        foreach (ref var item in Q.FP.Heap.List(Q.FP.Ref<Inventory>(Q.Me).InventoryItems)) LastCarried.Add(item);
        LastWorn.Clear();
        NoteWorn<WeaponSlot>();
        NoteWorn<ArmorSlot>();
        NoteWorn<QuickActionItemSlot_1>();
        NoteWorn<QuickActionItemSlot_2>();
        NoteWorn<PassiveItemSlot_1>();
        NoteWorn<PassiveItemSlot_2>();
        if (Q.FP.TryGet(Q.Me, out PlayerLink link)) LastGold = link.Gold;
    }

    void NoteWorn<T>() where T : unmanaged, IEquipmentSlot<T>
    {
        if (Q.FP.Has<T>(Q.Me) && T.ItemOf(ref Q.FP.Ref<T>(Q.Me)) is var item && item.Config.Find(Q.FP) is { isFree: false }) LastWorn.Add(item);
    }

    /// The request may be told twice, and everything would stand there twice.
    void Generate(EventRequestGenerationCommandRequired request)
    {
        if (raid != null || !Q.Game.IsLocal(request.Leader)) return;
        raid = generator.GenerateRaid(Mode);
        foreach (var command in raid.ToCommands()) Send(command);
    }

    void Begin()
    {
        if (waves != null) return;
        var global = Q.FV.Global;
        waves = new(Mode, EnemyTable, GameAssets.All.Find<Generation.LootTable>(Mode.lootTables[global.lootTableIndex].Value.Id)!, GameAssets.Only<ItemDatabase>(), GameAssets.All, Random);

        var manager = GameManager.Instance!;
        (manager.numberOfEnnemiesKilled, manager.numberOfItemsLooted) = (0, 0);
        manager.goal_1_unlocked = manager.goal_2_unlocked = manager.draskel_unlocked = false;
        if (Mode.id != "Intro")
        {
            Tracking.TrackEvent("Raid_Started", Describe());
            Tracking.AddUserProperty("RAID_Started_nb", 1);
        }
        Tracking.SetUserProperty("INGAME_kills_current", 0);
        Tracking.SetUserProperty("INGAME_raid_current", Mode.id);
        if (Mode.gameMode == GameMode.Raid) (ambushes, drops) = (Run(SpawnPatternsConstantly()), Run(SpawnDropConstantly()));

        var chosen = Q.FV.Heap.List(global.gameModeIndexes);
        modifier = chosen.Count == 0 ? null : GameAssets.All.Find<GameModifier>(Mode.gameModifiers[chosen[0]].Value.Id);
        modifier?.OnStart(this);
    }

    void SendWaves()
    {
        if (!GlobalAccessor.TryGetTimeSpentInRaid(out var spent)) return;
        foreach (var wave in waves!.Step(spent, Clock.Delta))
        {
            var players = Q.Players;
            if (players.Count == 0 || !IsLeader || GroundMesh is not { } ground) continue;
            if (Q.FP.TryGet(players[Random.Next(0, players.Count)].Character, out Transform3D centre))
                Send(waves.Wave(wave, centre.Position, ground, Map));
        }
    }

    IEnumerator<Wait> SpawnPatternsConstantly()
    {
        while (true)
        {
            yield return Wait.Seconds(waves!.AmbushWait());
            if (IsLeader && Q.FP.TryGet(Q.Me, out Transform3D place)) Send(waves.Ambush(place.Position));
        }
    }

    /// Whoever comes for the supplies meets somebody.
    IEnumerator<Wait> SpawnDropConstantly()
    {
        while (waves!.DropWait() is { } seconds)
        {
            yield return Wait.Seconds(seconds);
            if (!IsLeader || !GlobalAccessor.TryGetRaidTimer(out var left) || left <= LastDropSeconds || GroundMesh is not { } ground) continue;
            var (a, b, c, _, _) = ground.Triangle(Random.Next(0, ground.TriangleCount));
            var place = (a + b + c) / 3;
            if (waves.Drop(place, Map) is { } drop) Send(drop);
            Send(waves.Ambush(place));
        }
    }

    void Attack(EntityHandle noise)
    {
        if (waves == null || !Q.FP.TryGet(noise, out Transform3D place)) return;
        Tweens.Call(AttackDelay, () => Send(waves.Ambush(place.Position)));
        Tweens.Call(SecondAttackDelay, () => Send(waves.Ambush(place.Position)));
    }

    void OnExtracted(EventPlayerCommittedExtraction left)
    {
        if (!Q.IsMe(left.PlayerEntity)) return;
        if (Q.FV.TryGet(left.PlayerEntity, out PlayerLink link)) ResourceManager.Instance!.gold.Add(link.Gold);
        LevelManager.Instance!.AddXpBonus("Extract", XPType.Extract);
        PlayerDataManager.Instance!.PlayedFTUE = true;
        if (LastCarried.Exists(static item => ItemRecord.ConfigOf(item) is KeyCardConfig)) GameManager.Instance!.TryUnlockNextWorld();
        if (Mode.gameMode != GameMode.Raid) return;
        Rest();
        Tracking.TrackEvent("Raid_Succeed", Describe());
        Tracking.AddUserProperty("RAID_Succed_nb", 1);
        SocialManager.Instance!.AddOrRemoveELO(Mode.winScore);
    }

    void OnKilled(EventKilled killed)
    {
        if (Q.IsMe(killed.killer)) OnWon(killed.character);
        if (!Q.IsMe(killed.character) || killed.HasActiveDefibrillator) return;
        Rest();
        Tracking.TrackEvent("Raid_Failed", Describe());
        Tracking.AddUserProperty("RAID_Failed_nb", 1);
        if (Q.FP.Has<PlayerLink>(killed.killer)) SocialManager.Instance!.AddOrRemoveELO(Mode.loseScore);
    }

    void OnWon(EntityHandle victim)
    {
        if (Q.FP.TryGet(victim, out Enemy enemy))
        {
            GameManager.Instance!.numberOfEnnemiesKilled++;
            LevelManager.Instance!.AddXpBonus("KillEnemy", XPType.Kills, enemy.Config.Find(Q.FP)?.xp);
        }
        else if (Q.FP.Has<PlayerLink>(victim)) LevelManager.Instance!.AddXpBonus("playerKill", XPType.KillPlayer);
    }

    /// Nothing more comes for this player.
    void Rest()
    {
        Stop(ambushes);
        Stop(drops);
    }

    Dictionary<string, object> Describe()
    {
        GlobalAccessor.TryGetTimeSpentInRaid(out var seconds);
        var manager = GameManager.Instance!;
        return new()
        {
            ["id_raid"] = Mode.id, ["raid_map"] = Q.FP.MapAsset?.Name ?? "", ["raid_difficulty"] = $"{Mode.difficulty}", ["gold_collected"] = LastGold,
            ["goal_1_unlocked"] = manager.goal_1_unlocked, ["goal_2_unlocked"] = manager.goal_2_unlocked, ["draskel_unlocked"] = manager.draskel_unlocked,
            ["nb_kills"] = manager.numberOfEnnemiesKilled, ["nb_items_looted"] = manager.numberOfItemsLooted, ["time_spent"] = (int)seconds,
            ["xp_earned"] = LevelManager.Instance!.GetTotalXpBonus(), ["enemy_table"] = EnemyTable.Name,
        };
    }

    static AssetRefMapAsset Map => Q.FP.MapAsset!.Id;
    static NavMesh? GroundMesh => Q.FP.FindAsset<NavMesh>(Q.FV.Global.CurrentNavMeshRef);
    static EnemyTable Table(AssetGuid id) => GameAssets.All.Find<EnemyTable>(id)!;
}
