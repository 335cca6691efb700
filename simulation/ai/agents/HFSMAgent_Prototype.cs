namespace Draskel.Simulation;

public sealed partial class HFSMAgent_Prototype : IAgentPrototype, IChecked
{
    public AssetGuid Machine => State?.Root ?? default;
    public AssetGuid Config => State?.Config ?? default;

    public void Check(CheckReport report)
    {
        if (report.Assets.Find<Machine>(Machine) == null)
            report.Problem($"{nameof(State)}.{nameof(AgentState.Root)}", "has to name one of content/machines.");
        if (report.Assets.Find<AgentConfig>(Config) is not { } config)
            report.Problem($"{nameof(State)}.{nameof(AgentState.Config)}", "has to name one of content/agents.");
        else if (((EntityPrototype)report.Asset).Find<PlayerCharacter_Prototype>() != null)
            BotLoadout.Check(report, $"{nameof(State)}.{nameof(AgentState.Config)}", config);
    }
}
