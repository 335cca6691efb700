namespace Draskel.Lockstep;

public sealed partial class Frame
{
    /// <summary>The players' commands of the present tick, by slot. Between ticks: those of the last one. Commands that the game didn't accept are left
    /// out.</summary>
    private readonly Command?[] _commands;

    /// <summary>The player's command that runs in this tick. Null: there is none, the game didn't accept it, or the handle belongs to a bot. Systems needn't
    /// tell bots and players apart.</summary>
    public Command? GetPlayerCommand(PlayerHandle player) =>
        (uint)player.Slot < (uint)_commands.Length ? _commands[player.Slot] : null;

    public T? GetPlayerCommand<T>(PlayerHandle player) where T : Command => GetPlayerCommand(player) as T;

    /// <summary>What the player has brought into the raid. If he has sent it more than once, the latest counts. Null: nothing has come from him yet.</summary>
    public T? GetPlayerData<T>(PlayerHandle player) where T : PlayerData =>
        (uint)player.Slot < (uint)Context.Players.Length ? Context.Players[player.Slot] as T : null;

    internal void Take(ReadOnlySpan<Command?> commands)
    {
        Array.Clear(_commands);
        for (var slot = 0; slot < commands.Length; slot++)
        {
            if (commands[slot] is not { } command) continue;
            if (Context.Definition.Accepts(this, PlayerHandle.OfSlot(slot), command)) _commands[slot] = command;
            else Context.Log.Warning($"{command.GetType().Name} of player {slot} doesn't count here: it is for {command.Sender}.");
        }
    }

    /// <summary>Whether a player takes part in this tick in this slot.</summary>
    public bool IsPresent(int slot) => (State.PresentPlayers & (1 << slot)) != 0;
}
