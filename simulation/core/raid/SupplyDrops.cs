/*
 * Raises the "SupplyDrop" behaviour event for each character with an HFSMAgent.
 */
namespace Draskel.Simulation;

internal static class SupplyDrops
{
    public static void TellBots(Frame frame)
    {
        foreach (var bot in frame.Each<PlayerCharacter, HFSMAgent>()) Behaviour.Raise(frame, bot, "SupplyDrop");
    }
}
