namespace Draskel.Client;

/// <summary>Sends a generated map to all players of the session, as soon as a player at this machine leads it.
/// Raids ignore <c>ChangeMapCommand</c>, which would switch to the map. They can only refer to it by its path.</summary>
public sealed class GeneratedMap : Component
{
    public const string MapPath = "CustomMap";

    byte[] m_MapData = [];

    public required string m_MapTemplate { get; init; }

    protected override void OnCreated()
    {
        m_MapData = MapGenerator.GenerateMap(m_MapTemplate);
        SimulationEvents.Subscribe<EventLeaderChanged>(this, OnLeaderChanged);
    }

    /// <summary>If the leader leaves before the map is set, the next one sends it again.</summary>
    public void OnLeaderChanged(EventLeaderChanged changed)
    {
        if (Q.FP.Singleton<Gameplay>().MapSet || !Q.Game.IsLocal(changed.Leader)) return;
        AssetInjectionUtility.InjectAsset(Q.Game, changed.Leader.Slot, MapPath, m_MapData);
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
