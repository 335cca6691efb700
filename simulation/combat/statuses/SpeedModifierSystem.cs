namespace Draskel.Simulation;

/// <summary>Keeps the effects that make entities slower or faster, until the time of each is over.</summary>
public sealed class SpeedModifierSystem : EntitySystem<SpeedModifier>,
    ISignalOnSpeedModifierApplied, IAdded<SpeedModifier>, IRemoved<SpeedModifier>
{
    public void OnAdded(Frame frame, EntityHandle entity, ref SpeedModifier modifier) =>
        modifier.Modifiers = frame.Heap.Allocate<SpeedModifierInfo>();

    public void OnRemoved(Frame frame, EntityHandle entity, ref SpeedModifier modifier) => frame.Heap.Free(ref modifier.Modifiers);

    public override void Update(Frame frame, EntityHandle entity, ref SpeedModifier modifier)
    {
        var entries = frame.Heap.List(modifier.Modifiers);
        for (var i = entries.Count - 1; i >= 0; i--)
        {
            var entry = entries[i];
            var age = frame.SecondsSince(entry.StartFrame);
            if (entry.Duration == SpeedModifierArea.Endless || age <= entry.Duration) continue;

            entries.RemoveAt(i);
            frame.Signals.OnSpeedModifierRemoved(entry);
            frame.Events.SpeedModifierEnded(entity, entry);
        }
    }

    public void OnSpeedModifierApplied(Frame frame, SpeedModifierInfo speedModifierInfo)
    {
        if (!frame.Has<SpeedModifier>(speedModifierInfo.Target)) return;
        frame.Ref<SpeedModifier>(speedModifierInfo.Target).AddModifier(frame, speedModifierInfo);
        frame.Events.SpeedModifierStarted(speedModifierInfo.Target, speedModifierInfo);
    }
}

public partial struct SpeedModifier
{
    public readonly void AddModifier(Frame frame, in SpeedModifierInfo info) => frame.Heap.List(Modifiers).Add(info);

    public readonly void RemoveModifiersFromSource(Frame frame, EntityHandle sourceEntity)
    {
        var entries = frame.Heap.List(Modifiers);
        for (var i = entries.Count - 1; i >= 0; i--)
        {
            if (entries[i].Source != sourceEntity) continue;
            frame.Signals.OnSpeedModifierRemoved(entries[i]);
            entries.RemoveAt(i);
        }
    }
}
