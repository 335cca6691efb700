namespace Draskel.Simulation;

/// <summary>What the <c>lockstep</c> project has to know about this game.</summary>
public sealed class DraskelGame : SimulationDefinition
{
    public override Schema Schema => GameSchema.Instance;

    public override CommandRegistry Commands => GameSchema.Commands;

    public override AgentEvents AgentEvents { get; } =
        new("Damaged", "StopPattern", "Warned", "StopLooting", "StopExecuting", "SupplyDrop");

    public override SystemBase[] CreateSystems(SessionConfig config) => SystemSetup.CreateSystems(config);

    public override SessionConfig CreateConfig() => new RuntimeConfig();

    public override PlayerData CreatePlayerData() => new RuntimePlayer();

    public override bool Accepts(Frame frame, PlayerHandle sender, Command command) => SenderRules.Allow(frame, command);

    public override bool IsSound(Frame frame) => frame.Global.PartsMade >= 0 && frame.Global.PartsMade <= frame.RuntimeConfig.Content.Count;

    /// <summary>In a raid for several players, input doesn't count before the raid begins: otherwise, players whose computers load fast would walk, aim and
    /// shoot before the other players can. Nor does input count while the player's character finishes off an opponent.</summary>
    public override void ApplyInput(Frame frame, int slot, PlayerInput input)
    {
        var player = PlayerHandle.OfSlot(slot);
        frame.NoteHeard(player, input.IsHeard);
        frame.SetPlayerInput(player, frame.HasYetToBegin || frame.IsExecuting(player) ? default : input.Unpack());
    }
}
