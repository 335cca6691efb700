namespace Draskel.Client;

/// Gives the made map to everybody in the session, as soon as somebody at this machine leads it.
/// Raids don't take the command that would switch to it: they can only name it by its path.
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

    /// A leader who leaves before the map is set has a successor, who sends the same bytes.
    public void OnLeaderChanged(EventLeaderChanged changed)
    {
        if (Q.FP.Singleton<Gameplay>().MapSet || !Q.Game.IsLocal(changed.Leader)) return;
        AssetInjectionUtility.InjectAsset(Q.Game, changed.Leader.Slot, MapPath, m_MapData);
        var change = new ChangeMapCommand { Path = MapPath };
        Q.Game.Send(changed.Leader.Slot, change);
        MultiplayerManager.IncrementCommandCounter(change);
    }
}

/// Asks for another map. It has no number in the game's list of commands, so a session warns and leaves it out.
public sealed class ChangeMapCommand : Command
{
    public string? Path;

    public override int Number => 0;
    public override Sender Sender => Sender.Alone;

    public override void Serialize(BitStream stream) => stream.Serialize(ref Path);
}
