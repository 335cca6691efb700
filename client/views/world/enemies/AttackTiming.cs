namespace Draskel.Client;

/// <summary>When and where an attack of an enemy or a dog hurts, read from the designers' data. <c>Seconds</c>: until it begins to hurt. <c>Duration</c>: how
/// long it hurts. <c>Reach</c>: the radius of the area in which it hurts.</summary>
public readonly record struct AttackTiming(float Seconds, float Duration, float Reach)
{
    public static AttackTiming OfSlam(EntityHandle attacker) => Of<SlamAttack>(attacker, static attack => attack.DamageArea);
    public static AttackTiming OfJump(EntityHandle attacker) => Of<JumpAttack>(attacker, static attack => attack.DamageArea);

    /// <summary>Summoning hurts nobody, so its reach is 0.</summary>
    public static AttackTiming OfSummons(EntityHandle attacker) => Of<SummonAddsAttack>(attacker, static _ => default);

    private static AttackTiming Of<T>(EntityHandle attacker, Func<T, Param<AssetGuid>> areaOf) where T : TimedAttack
    {
        // Reads the prototype, because an enemy that sleeps or stands idle has no agent component.
        var assets = GameAssets.All;
        var agent = assets.Find<EntityPrototype>(Q.FP.Ref<View>(attacker).Template)!.Find<HFSMAgentPrototype>()!;
        var config = assets.Find<AgentConfig>(agent.Config);
        var attack = Behaviour<HFSMAgent>.Find<T>(Q.FP, attacker) ?? assets.Find<StateMachine>(agent.Machine)!.Find<T>()!;
        var area = assets.Find<EntityPrototype>(areaOf(attack).Resolve(config))?.Find<DamageAreaPrototype>();
        var seconds = attack.AnticipationDuration.Resolve(config).ToFloat();
        var duration = attack.Duration.Resolve(config).ToFloat();
        return new(seconds, duration, area?.Radius.ToFloat() ?? 0);
    }
}
