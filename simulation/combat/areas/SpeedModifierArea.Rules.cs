namespace Draskel.Simulation;

public partial struct SpeedModifierArea
{
    /// <summary>Value of <c>Duration</c> for areas that stay. Their effect on a character lasts until the character leaves the area.</summary>
    internal static readonly Fixed Endless = -1;

    public void Init(Frame frame)
    {
        ImpactedEntities = frame.Heap.Allocate<EntityHandle>();
        if (frame.TryGet(Emitter, out PlayerLink link)) TeamId = link.TeamId;
    }

    public readonly void AddImpactedEntity(Frame frame, EntityHandle entity)
    {
        var inside = frame.Heap.List(ImpactedEntities);
        if (inside.Contains(entity)) return;
        if (frame.Has<SpeedModifier>(entity))
        {
            frame.Signals.OnSpeedModifierApplied(new SpeedModifierInfo
            {
                StartFrame = frame.Clock, Source = Emitter, Target = entity, Duration = Duration,
                FlatValueModifier = FlatModifierValue, PercentValueModifier = PercentModifierValue,
            });
        }

        inside.Add(entity);
    }

    /// <summary>Ends the area's effect on the entity. False: the area didn't affect it.</summary>
    public readonly bool RemoveImpactedEntity(Frame frame, EntityHandle entity)
    {
        var inside = frame.Heap.List(ImpactedEntities);
        if (!inside.Remove(entity)) return false;
        if (frame.Has<SpeedModifier>(entity)) frame.Ref<SpeedModifier>(entity).RemoveModifiersFromSource(frame, Emitter);
        return true;
    }

    public void Free(Frame frame)
    {
        var inside = frame.Heap.List(ImpactedEntities);
        while (inside.Count > 0) RemoveImpactedEntity(frame, inside[inside.Count - 1]);
        frame.Heap.Free(ref ImpactedEntities);
    }
}
