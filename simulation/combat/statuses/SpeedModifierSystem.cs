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

        if (frame.Has<NavMeshSteeringAgent>(entity) && !frame.Has<Enemy>(entity)) SetBonus(frame, entity, modifier);
    }

    public void OnSpeedModifierApplied(Frame frame, SpeedModifierInfo speedModifierInfo)
    {
        if (!frame.Has<SpeedModifier>(speedModifierInfo.Target)) return;
        frame.Ref<SpeedModifier>(speedModifierInfo.Target).AddModifier(frame, speedModifierInfo);
        frame.Events.SpeedModifierStarted(speedModifierInfo.Target, speedModifierInfo);
    }

    /// <summary>Makes a bot, dog or drone slower or faster. Like players, bots keep their full speed while they dash, and are always faster in a raid in which
    /// everybody is. <c>EnemySystem</c> does this for enemies.</summary>
    private static void SetBonus(Frame frame, EntityHandle entity, in SpeedModifier modifier)
    {
        ref var walker = ref frame.Ref<NavMeshSteeringAgent>(entity);
        var speed = frame.IsDashing(entity) ? walker.MaxSpeed : modifier.Apply(frame, walker.MaxSpeed);
        walker.SpeedBonus = (speed * (1 + frame.Global.SprintBonus)) - walker.MaxSpeed;
    }
}

public partial struct SpeedModifier
{
    /// <summary>Returns what all running effects make of a speed.</summary>
    public readonly Fixed Apply(Frame frame, Fixed speed)
    {
        foreach (ref var entry in frame.Heap.List(Modifiers))
            speed = entry.FlatValueModifier != 0 ? speed + entry.FlatValueModifier : speed.RaisedBy(entry.PercentValueModifier);
        return speed;
    }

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
