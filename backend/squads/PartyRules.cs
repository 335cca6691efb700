namespace Draskel.Backend;

/// Who may send which message to his squad.
internal static class PartyRules
{
    public const long SendAway = 10;

    private enum Right { Leader, Seeker, AboutHimself, Anybody }

    private static readonly Dictionary<long, Right> Rights = new()
    {
        [1] = Right.Leader,           // a search has begun
        [2] = Right.Seeker,           // and has ended
        [3] = Right.Leader,           // the raid begins
        [4] = Right.AboutHimself,     // ready, or not: else a guest could begin the leader's raid
        [5] = Right.Anybody,          // the selected raid
        [6] = Right.Leader,           // no raid any more
        [7] = Right.Anybody,          // who is ready?
        [8] = Right.Anybody,          // how is everybody?
        [9] = Right.AboutHimself,     // status
        [SendAway] = Right.Leader,
        [20] = Right.AboutHimself,    // loadout
        [21] = Right.Anybody,         // what does everybody wear?
        [22] = Right.Anybody,         // which raid is selected?
    };

    public static void Check(long opCode, bool isLeader, bool isSeeker, bool isAboutSender)
    {
        if (!Rights.TryGetValue(opCode, out var right)) throw Refused.Malformed;
        if (right == Right.AboutHimself && !isAboutSender) throw new Refused(403, "Players speak only for themselves.");
        if ((right == Right.Leader && !isLeader) || (right == Right.Seeker && !isLeader && !isSeeker)) throw Refused.NotLeader;
    }
}
