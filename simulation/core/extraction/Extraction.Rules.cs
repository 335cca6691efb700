namespace Draskel.Simulation;

public partial struct Extraction
{
    public void Init(Frame frame)
    {
        PlayerTimeSpentInExtractionZonePairs = frame.Heap.AllocateDictionary<EntityHandle, Fixed>();
        ExtractedPlayers = frame.Heap.Allocate<EntityHandle>();
    }

    public void Free(Frame frame)
    {
        frame.Heap.Free(ref PlayerTimeSpentInExtractionZonePairs);
        frame.Heap.Free(ref ExtractedPlayers);
    }

    public readonly void AddPlayer(Frame frame, EntityHandle character) =>
        frame.Heap.Dictionary(PlayerTimeSpentInExtractionZonePairs).TryAdd(character, 0);

    public readonly void RemovePlayer(Frame frame, EntityHandle character) =>
        frame.Heap.Dictionary(PlayerTimeSpentInExtractionZonePairs).Remove(character);

    /// <summary>Whether the character stands in the zone.</summary>
    public readonly bool Holds(Frame frame, EntityHandle character) =>
        frame.Heap.Dictionary(PlayerTimeSpentInExtractionZonePairs).ContainsKey(character);

    /// <summary>Changes the zone's state, and raises the event for it.</summary>
    public void SetState(Frame frame, EntityHandle entity, ExtractionState state)
    {
        if (!frame.Has<Extraction>(entity)) return;
        State = state;
        frame.Events.ExtractionChangedState(entity, state);
    }
}
