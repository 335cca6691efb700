namespace Draskel.Simulation;

/// <summary>How healing areas heal. Their radius, healing and other values are in <c>HealingArea</c>.</summary>
[AssetFolder("areas/healing")]
public class HealingAreaConfig : Asset
{
    private static readonly HealingAreaConfig Usual = new();

    /// <summary>The area's configuration, or the usual one if it names none.</summary>
    public static HealingAreaConfig Of(Frame frame, in HealingArea area) => area.Config.Find(frame) ?? Usual;

    public virtual void Init(Frame frame, EntityHandle entity, ref HealingArea area)
    {
        if (area.Prewarm) area.ElapsedTimeSinceLastHealingTick = area.DelayBetweenHealingTicks;
    }

    /// <summary>Heals the emitter and its team. An area without an emitter heals the characters of all teams.</summary>
    public virtual void HealingTick(Frame frame, EntityHandle entity, ref HealingArea area, int healing)
    {
        frame.Events.HealingAreaTick(entity);
        if (!frame.TryGet(entity, out Transform3D transform)) return;

        var reach = new AreaReach(area.Radius, area.Extents, area.Angle, area.EmissionPointRadius);
        foreach (ref readonly var hit in reach.Find(frame, transform, area.TargetsLayerMask))
        {
            var target = hit.Entity;
            if (!frame.Has<Health>(target) || !Helps(frame, area.Emitter, target) || !reach.Includes(frame, transform, target)) continue;

            var amount = healing;
            if (area.HealMaxHealthPercentage) amount = area.HealingPerTick * frame.Ref<Health>(target).GetMaxHealth(frame, target) / 100;
            frame.Signals.OnHeal(new HealingInfo { Value = amount, Source = area.Emitter, Target = target });
            frame.Events.HealingAreaHit(entity, target);
        }
    }

    private static bool Helps(Frame frame, EntityHandle emitter, EntityHandle target) =>
        frame.TryGetPlayerTeam(target, out var team) && (!frame.TryGetSide(emitter, out var own) || own == team);
}
