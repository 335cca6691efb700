/*
 * Checks that an agent's prototype names a state machine and a configuration that exist, and that
 * an enemy has a weapon if its machine uses one. Check reports a problem and goes on, so a missing
 * machine doesn't hide a missing configuration.
 */
namespace Draskel.Simulation;

public sealed partial class HFSMAgent_Prototype : IAgentPrototype, IChecked
{
    public AssetGuid Machine => State?.Root ?? default;
    public AssetGuid Config => State?.Config ?? default;

    public void Check(CheckReport report)
    {
        if (report.Assets.Find<Machine>(Machine) == null)
            report.Problem($"{nameof(State)}.{nameof(AgentState.Root)}", "has to name one of content/machines.");
        // Weapons are checked only once the configuration is found. Prototypes with a player's
        // character go to BotLoadout, all others to CheckWeapon.
        if (report.Assets.Find<AgentConfig>(Config) is not { } config)
            report.Problem($"{nameof(State)}.{nameof(AgentState.Config)}", "has to name one of content/agents.");
        else if (((EntityPrototype)report.Asset).Find<PlayerCharacter_Prototype>() != null)
            BotLoadout.Check(report, $"{nameof(State)}.{nameof(AgentState.Config)}", config);
        else CheckWeapon(report, (EntityPrototype)report.Asset);
    }

    /// Bots are given theirs, and companions have them elsewhere.
    private void CheckWeapon(CheckReport report, EntityPrototype enemy)
    {
        // Goes on only for enemies whose weapon slot is absent, empty or holds an item without a
        // configuration.
        if (enemy.Find<Enemy_Prototype>() == null || enemy.Find<WeaponSlot_Prototype>()?.WeaponInventoryItem is { Config.IsNone: false }) return;

        // Its configuration has been checked before, and has built the machine for that.
        if (report.Assets.Find<Machine>(Machine) is { } machine && machine.Find<TryToUseWeapon>() != null)
            report.Problem(nameof(State), $"has {machine.Name}, which shoots or strikes, and nothing to do it with. Name a weapon in WeaponSlot, as other enemies do.");
    }
}
