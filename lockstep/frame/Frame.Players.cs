namespace Draskel.Lockstep;

public sealed partial class Frame
{
    /// <summary>The commands of the tick that is being run, or was run last, without those that don't count.</summary>
    private readonly Command?[] _commands;

    /// <summary>The command that a player has sent for this tick. Null: he sent none, or it is a bot's handle, for which systems ask, too.</summary>
    public Command? GetPlayerCommand(PlayerHandle player) =>
        (uint)player.Slot < (uint)_commands.Length ? _commands[player.Slot] : null;

    public T? GetPlayerCommand<T>(PlayerHandle player) where T : Command => GetPlayerCommand(player) as T;

    /// <summary>What the player brought to the raid, as the last tick that carried it says.</summary>
    public T? GetPlayerData<T>(PlayerHandle player) where T : PlayerData =>
        (uint)player.Slot < (uint)Context.Players.Length ? Context.Players[player.Slot] as T : null;

    internal void Take(ReadOnlySpan<Command?> commands)
    {
        Array.Clear(_commands);
        for (var slot = 0; slot < commands.Length; slot++)
        {
            if (commands[slot] is not { } command) continue;
            if (Context.Game.Accepts(this, PlayerHandle.OfSlot(slot), command)) _commands[slot] = command;
            else Context.Log.Warning($"{command.GetType().Name} of player {slot} doesn't count here: it is for {command.Sender}.");
        }
    }

    /// <summary>Whether the slot's player is there in this tick.</summary>
    public bool IsPresent(int slot) => (State.PresentPlayers & (1 << slot)) != 0;
}
