using System.Text.Json.Nodes;
using Draskel.Accounts;
using Draskel.Lockstep;
using Draskel.Simulation;
using Draskel.Trials.Arena;

namespace Draskel.Trials.Moves;

/// <summary>A client without screens that handles a player's items and money. The player is at home or in a raid, saves, and his program can be killed at any
/// moment.</summary>
public sealed class PlayedAccount : ISessionCallbacks, IDisposable
{
    private readonly AssetDatabase _assets;
    private readonly Queue<Command> _underWay = [];
    private LocalSession? _session;
    private bool _isKilled;
    private Belongings.SessionKind _stay;
    private bool _isStarting;
    private InventoryItem[] _brought = [];

    public PlayedAccount(AssetDatabase content)
    {
        _assets = new(content);
        _assets.Add(EmptyArena.Ground);
        Rules = new(content, new(1), problem => Complaints.Add(problem));
        Wallet = new(content);
        Belongings = new(Rules, Wallet.Gold.Add);
        Shop = new(Rules, Wallet, Belongings, new(TimeProvider.System));
        Belongings.Sent += _underWay.Enqueue;
    }

    public RuleContext Rules { get; }
    public Wallet Wallet { get; }
    public Shop Shop { get; }
    public Belongings Belongings { get; }
    public List<string> Complaints { get; } = [];
    public UpgradeStats Skills { get; set; }

    /// <summary>Commands that the session hasn't carried out yet, the oldest first.</summary>
    public IReadOnlyCollection<Command> UnderWay => _underWay;

    /// <summary>Items that the player brought into the last session, but that his character didn't get there. Keycards don't count: they stay at home. After a
    /// restart, the backpack also gets the items that lay on the ground, so items for which it has no room don't count either.</summary>
    public IReadOnlyList<InventoryItem> Refused { get; private set; } = [];

    /// <summary>The last raid that has begun for the player. After <c>Load</c>, it is the last unfinished raid of the save. Null: there is none.</summary>
    public UnfinishedRaid? Raid { get; private set; }

    public Frame Frame => _session!.Game!.Verified;
    public EntityHandle Character { get; private set; }
    public EntityHandle Pocket => Frame.TryGet(Character, out PlayerCharacter me) ? me.PocketSlots : EntityHandle.None;

    public void Enter(Belongings.SessionKind stay, int seed)
    {
        End();
        _stay = stay;
        _session = new(new()
        {
            Definition = new DraskelGame(), Assets = _assets, Callbacks = this,
            Config = new RuntimeConfig
            {
                Seed = seed, Map = EmptyArena.Ground.Id, GameplaySettings = AssetGuid.Of("gameplay"), TeamSize = 1, PlayerCount = 1,
                SoloMode = true, GameModeCode = GameMode.Raid, IsLobby = stay == Belongings.SessionKind.Home,
            },
        });
        while (Character.IsNone) Step();
        var there = new LoadoutInfo(Character, Frame).Items.Select(static item => item.Config).ToList();
        Refused = [.. _brought.Where(IsRefused)];
        _isStarting = false;

        bool IsRefused(InventoryItem item) =>
            !there.Remove(item.Config) && Rules.ConfigOf(item) is not KeyCardConfig && (!_isStarting || HasRoom(item));

        bool HasRoom(in InventoryItem item) => Frame.Ref<Inventory>(Character).HasRoomFor(Frame, item);
    }

    public void Step(int ticks = 1) => _session!.Step(ticks);

    /// <summary>Breaks the player's connection. The raid goes on, and his character stands there.</summary>
    public void LoseConnection() => Belongings.Leave();

    public void ComeBack() => Belongings.Enter(_session!.Game!, _stay, Raid);

    public IReadOnlyList<InventoryItem> Settle(RaidEnd end)
    {
        if (end != RaidEnd.Won) return Belongings.Settle(Raid!, end == RaidEnd.CalledOff ? PlayerFate.CalledOff : new() { End = end });
        Frame.Ref<PlayerCharacter>(Character).Extracted = true;
        return Belongings.Settle(Raid!, RaidEnds.FateOf(Frame, Character)!);
    }

    /// <summary>Sends a command that <c>Belongings</c> doesn't send by itself.</summary>
    public void Send(Command command)
    {
        _session!.Game!.Send(command);
        _underWay.Enqueue(command);
    }

    /// <summary>Ends the session as the game does.</summary>
    public void End()
    {
        _session?.Shutdown();
        _session?.ReleaseFrames();
        _session = null;
        _underWay.Clear();
        Character = EntityHandle.None;
    }

    /// <summary>Saves the player's money, items and unfinished raids under the same names as the client does.</summary>
    public string Save() => new JsonObject
    {
        ["gold"] = Wallet.Gold.ToSave(), ["hardCurrency"] = Wallet.HardCurrency.ToSave(), ["scraps"] = Wallet.Scraps.ToSave(),
        ["Loadout"] = Belongings.SaveLoadout(), ["LoadoutBackpack"] = Belongings.SaveBackpack(), ["Stash"] = Belongings.Stash.ToSave(),
        ["LoadoutSave"] = Belongings.LostLoadouts.ToSave(), ["Raids"] = Belongings.SaveRaids(),
    }.ToJsonString();

    public void Load(string save)
    {
        _isStarting = true;
        var saved = JsonNode.Parse(save)!;
        Wallet.Gold.FromSave(saved["gold"]!.AsObject());
        Wallet.HardCurrency.FromSave(saved["hardCurrency"]!.AsObject());
        Wallet.Scraps.FromSave(saved["scraps"]!.AsObject());
        Belongings.ReadLoadout(saved["Loadout"]);
        Belongings.ReadBackpack(saved["LoadoutBackpack"]);
        Belongings.Stash.FromSave(saved["Stash"]!);
        Belongings.LostLoadouts.FromSave(saved["LoadoutSave"]);
        Belongings.ReadRaids(saved["Raids"]);
        Raid = Belongings.Raids.LastOrDefault();
    }

    /// <summary>Kills the program: <c>Belongings</c> isn't notified that the session ends.</summary>
    public void Dispose()
    {
        _isKilled = true;
        End();
    }

    void ISessionCallbacks.OnGameStarted(Game game)
    {
        if (_stay == Belongings.SessionKind.Raid) Raid = Belongings.SetOut($"{game.Verified.RuntimeConfig.Seed}", "", default);
        Belongings.Enter(game, _stay, _stay == Belongings.SessionKind.Raid ? Raid : null);
        var player = new RuntimePlayer { CharacterPrototype = AssetGuid.Of("player"), UserId = "0", Username = "0", StatsUpgrade = Skills };
        Belongings.LoadoutInfo.WriteTo(player);
        _brought = [.. Belongings.LoadoutInfo.Items];
        game.SetPlayerData(0, player);
    }

    PlayerInput ISessionCallbacks.PollInput(Game game, int slot) => default(Input).Pack();

    void ISessionCallbacks.OnSimulated(Game game)
    {
        _underWay.TryDequeue(out _);
        Belongings.Step();
        foreach (var entity in game.Verified.Each<PlayerLink>()) Character = entity;
    }

    void ISessionCallbacks.OnGameDestroyed(Game game)
    {
        if (!_isKilled) Belongings.Leave();
    }
}
