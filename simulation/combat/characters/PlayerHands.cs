namespace Draskel.Simulation;

public static class PlayerHands
{
    extension(Frame frame)
    {
        /// The player who controls a character, and whose input can be read. False for bots, enemies and things.
        public bool TryGetPlayer(EntityHandle character, out PlayerHandle player)
        {
            player = frame.TryGet(character, out PlayerLink link) ? link.Player : default;
            return !player.IsNone;
        }

        /// Whether the player's character finishes somebody off. His input doesn't count while it does.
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
