namespace Draskel.Simulation;

/// <summary>The inputs of the tick that is being run.</summary>
public static class FrameInputExtensions
{
    extension(Frame frame)
    {
        /// <summary>A player's input. <c>MovementSystem</c> may clear parts of it for the rest of the tick. Throws for an empty handle, which is what bots
        /// have.</summary>
        public ref Input GetPlayerInput(PlayerHandle player)
        {
            if ((uint)player.Slot >= PlayerInputs.Slots) throw new ArgumentOutOfRangeException(nameof(player));
            return ref frame.Global.Input[player.Slot];
        }

        /// <summary>Takes over the sticks as they are, and finds out which buttons have just changed.</summary>
        public void SetPlayerInput(PlayerHandle player, in Input input)
        {
            ref var stored = ref frame.GetPlayerInput(player);
            stored.AimDirection = input.AimDirection;
            stored.DashDirection = input.DashDirection;
            stored.MoveDirection = input.MoveDirection;

            // Buttons are compared by `Number`, which goes on during a pause. Players press buttons then, too, and what they have pressed and released during
            // the pause must not count after it.
#pragma warning disable RS0030
            var tick = frame.Number;
#pragma warning restore RS0030
            stored.DashButton.Update(tick, input.DashButton.IsDown);
            stored.FireButton.Update(tick, input.FireButton.IsDown);
            stored.QuickActionButton1.Update(tick, input.QuickActionButton1.IsDown);
            stored.QuickActionButton2.Update(tick, input.QuickActionButton2.IsDown);
        }

        public void NoteHeard(PlayerHandle player, bool isHeard)
        {
            var bit = 1 << player.Slot;
            frame.Global.PlayersHeard = isHeard ? frame.Global.PlayersHeard | bit : frame.Global.PlayersHeard & ~bit;
        }

        /// <summary>False while the connection of the character's player is lost, or his game hangs. Always true for bots.</summary>
        public bool IsHeard(EntityHandle character) =>
            frame.TryGet(character, out PlayerLink link)
            && (link.Player.IsNone || (frame.Global.PlayersHeard >> link.Player.Slot & 1) != 0);
    }
}
