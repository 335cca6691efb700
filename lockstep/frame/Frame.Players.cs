namespace Draskel.Lockstep;

public sealed partial class Frame
{
    /// The commands of the tick that is being run, or was run last.
    internal Command?[]? Commands { get; set; }

    /// The command that a player has sent for this tick. Nobody's commands are none: systems ask for bots too.
    public Command? GetPlayerCommand(PlayerHandle player) =>
        Commands != null && (uint)player.Slot < (uint)Commands.Length ? Commands[player.Slot] : null;

    public T? GetPlayerCommand<T>(PlayerHandle player) where T : Command => GetPlayerCommand(player) as T;

    /// What the player brought, as the last tick that carried it has it.
    public T? GetPlayerData<T>(PlayerHandle player) where T : PlayerData =>
        (uint)player.Slot < (uint)Context.Players.Length ? Context.Players[player.Slot] as T : null;

    /// Somebody sits behind the slot in this tick.
    public bool IsPresent(int slot) => (State.PresentPlayers & (1 << slot)) != 0;
}
