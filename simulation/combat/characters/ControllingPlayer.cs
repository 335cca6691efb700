namespace Draskel.Simulation;

public static class ControllingPlayer
{
    extension(Frame frame)
    {
        /// <summary>Finds the player who controls a character. False: it is a bot, an enemy or a thing.</summary>
        public bool TryGetPlayer(EntityHandle character, out PlayerHandle player)
        {
            player = frame.TryGet(character, out PlayerLink link) ? link.Player : default;
            return !player.IsNone;
        }

        /// <summary>Whether the player's character finishes off an opponent. Until it has done so, the player's input doesn't count.</summary>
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
