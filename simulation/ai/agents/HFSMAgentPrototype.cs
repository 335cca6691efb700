namespace Draskel.Simulation;

public sealed partial class HFSMAgentPrototype : IAgentPrototype, IChecked
{
    public AssetGuid Machine => State?.Root ?? default;
    public AssetGuid Config => State?.Config ?? default;

    public void Check(CheckReport report)
    {
        if (report.Assets.Find<StateMachine>(Machine) == null)
            report.Problem($"{nameof(State)}.{nameof(AgentState.Root)}", "has to name one of content/machines.");
        if (report.Assets.Find<AgentConfig>(Config) is not { } config)
            report.Problem($"{nameof(State)}.{nameof(AgentState.Config)}", "has to name one of content/agents.");
        else if (((EntityPrototype)report.Asset).Find<PlayerCharacterPrototype>() != null)
            BotLoadout.Check(report, $"{nameof(State)}.{nameof(AgentState.Config)}", config);
        else CheckWeapon(report, (EntityPrototype)report.Asset, config);
    }

    /// <summary>Reports an enemy whose state machine and weapon don't fit together. Companions aren't checked, nor are bots, which get their weapons at
    /// random.</summary>
    private void CheckWeapon(CheckReport report, EntityPrototype enemy, AgentConfig values)
    {
        if (enemy.Find<EnemyPrototype>() == null || report.Assets.Find<StateMachine>(Machine) is not { Faults.Count: 0 } machine) return;

        // `Find` works only on a loaded state machine. The check of the agent's configuration has loaded it before.
        var uses = machine.Find<TryToUseWeapon>() != null;
        var weapon = report.Assets.Find<WeaponConfig>(enemy.Find<WeaponSlotPrototype>()?.WeaponInventoryItem?.Config.Id ?? default);
        if (uses && weapon == null)
            report.Problem(
                nameof(State),
                $"has {machine.Name}, which shoots or strikes, and nothing to do it with. "
                + "Name a weapon in WeaponSlot, as other enemies do.");
        else if (uses) CheckReach(report, enemy, values, machine, weapon!);
        else if (weapon != null && !HasOtherAttack(machine, enemy))
            report.Problem(
                nameof(State),
                $"has {machine.Name}, which never uses {weapon.Name}: he would hurt nobody. "
                + "Name another machine, as other enemies with a weapon have it.");
    }

    private static bool HasOtherAttack(StateMachine machine, EntityPrototype enemy) =>
        machine.Find<TimedAttack>() != null || machine.Find<SpawnBulletHellPattern>() != null || enemy.Find<ProjectilePrototype>() != null;

    /// <summary>Reports a weapon that is too short for the state machine. An enemy begins to attack only when its target is nearer than the weapon's reach less
    /// a margin. With a short weapon, two bodies may never come so near.</summary>
    private static void CheckReach(CheckReport report, EntityPrototype enemy, AgentConfig values, StateMachine machine, WeaponConfig weapon)
    {
        values.Loaded(report.Assets);
        var margins = machine.Questions.OfType<IsTargetWithinWeaponAttackRangeBounds>()
            .Select(question => question.Margin.Resolve(values)).ToArray();
        if (margins.Length == 0) return;

        var players = report.Assets.All.OfType<CharacterControllerConfig>().Select(static body => body.Radius).DefaultIfEmpty(0).Min();
        var nearest = players + (enemy.Find<PhysicsCollider3DPrototype>()?.Shape?.Radius ?? 0);
        var begins = weapon.Reach - margins.Min();
        if (begins < nearest)
            report.Problem(nameof(State),
                $"has {machine.Name}, which begins to attack {margins.Min()} within its weapon's reach, and {weapon.Name} reaches only {weapon.Reach}: "
                + $"nobody comes so near. Name another weapon in WeaponSlot, or the machine and the agent's values of others with {weapon.Name}.");
    }
}
