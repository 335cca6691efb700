namespace Draskel.Simulation;

public static class PlayerHands
{
    extension(Frame frame)
    {
        /// <summary>The player who controls a character, and whose input can be read. False for bots, enemies and things.</summary>
        public bool TryGetPlayer(EntityHandle character, out PlayerHandle player)
        {
            player = frame.TryGet(character, out PlayerLink link) ? link.Player : default;
            return !player.IsNone;
        }

        /// <summary>Whether the player's character finishes somebody off. His input doesn't count while it does.</summary>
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
