namespace Draskel.Client;

/// <summary>Generates a map, and adds it to the session when a player at this computer becomes the leader. Only a session that no other player can join takes
/// the map. The raid doesn't switch to it, because sessions ignore <c>ChangeMapCommand</c>.</summary>
public sealed class GeneratedMapSender : Component
{
    public const string MapPath = "CustomMap";

    private byte[] _mapData = [];

    public required string MapTemplate { get; init; }

    protected override void OnCreated()
    {
        _mapData = MapGenerator.GenerateMap(MapTemplate);
        SimulationEvents.Subscribe<EventLeaderChanged>(this, OnLeaderChanged);
    }

    /// <summary>Sends the map when a player at this computer becomes the leader, unless a map is already set.</summary>
    public void OnLeaderChanged(EventLeaderChanged changed)
    {
        if (Q.FP.Singleton<Gameplay>().MapSet || !Q.Game.IsLocal(changed.Leader)) return;
        AssetInjectionUtility.InjectAsset(Q.Game, changed.Leader.Slot, MapPath, _mapData);
        var change = new ChangeMapCommand { Path = MapPath };
        Q.Game.Send(changed.Leader.Slot, change);
        MultiplayerManager.IncrementCommandCounter(change);
    }
}

/// <summary>Asks for another map. It has no number in the game's list of commands, so a session warns and leaves it out.</summary>
public sealed class ChangeMapCommand : Command
{
    public string? Path;

    public override int Number => 0;
    public override Sender Sender => Sender.Alone;

    public override void Serialize(BitStream stream) => stream.Serialize(ref Path);
}
