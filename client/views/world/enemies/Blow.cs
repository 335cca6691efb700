namespace Draskel.Client;

/// An attack as designers have written it for the simulation: seconds until the blow falls, and how far from its middle it hits.
public readonly record struct Blow(float Seconds, float Reach)
{
    public static Blow OfSlam(EntityHandle attacker) =>
        Of<SlamAttack>(attacker, static attack => (attack.AnticipationDuration, attack.DamageArea));

    public static Blow OfJump(EntityHandle attacker) =>
        Of<JumpAttack>(attacker, static attack => (attack.AnticipationDuration, attack.DamageArea));

    static Blow Of<T>(EntityHandle attacker, Func<T, (Param<Fixed> Wait, Param<AssetGuid> Area)> values) where T : LeafAction
    {
        // One who is asleep or just stands there is no agent, but his prototype is.
        var assets = GameAssets.All;
        var agent = assets.Find<EntityPrototype>(Q.FP.Ref<View>(attacker).Template)!.Find<HFSMAgent_Prototype>()!;
        var config = assets.Find<AgentConfig>(agent.Config);
        var attack = Behaviour<HFSMAgent>.Find<T>(Q.FP, attacker) ?? assets.Find<Machine>(agent.Machine)!.Find<T>()!;
        var (wait, area) = values(attack);
        var reach = assets.Find<EntityPrototype>(area.Resolve(config))!.Find<DamageArea_Prototype>()!.Radius;
        return new(wait.Resolve(config).ToFloat(), reach.ToFloat());
    }
}
