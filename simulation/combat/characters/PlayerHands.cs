namespace Draskel.Simulation;

public static class PlayerHands
{
    extension(Frame frame)
    {
        /// The player behind a character, whose hands can be read. False for bots, enemies and things.
        public bool TryGetPlayer(EntityHandle character, out PlayerHandle player)
        {
            player = frame.TryGet(character, out PlayerLink link) ? link.Player : default;
            return !player.IsNone;
        }

        /// His character finishes somebody off: what he presses meanwhile doesn't count.
        public bool IsExecuting(PlayerHandle player)
        {
            foreach (var character in frame.Each<PlayerCharacter, PlayerLink>())
            {
                if (frame.Ref<PlayerLink>(character).Player == player) return frame.Ref<PlayerCharacter>(character).IsExecuting;
            }

            return false;
        }
    }
}
