namespace Draskel.Client;

/// From the choice of a raid to its start.
public sealed class Matchmaking(SocialPlayer me)
{
    public bool IsReady { get; private set; }

    public void SelectRaid(string raidID)
    {
        me.Game.Raids.SetCurrentPlayData(raidID);
        IsReady = false;
        me.Notices.OnRaidSelected.Raise();
    }

    /// With everybody ready the raid begins.
    public void SetReadyStatus(bool ready)
    {
        IsReady = ready;
        if (me.Squad.GetSquadMember(me.Id) is { } member) member.IsReady = ready;
        me.Notices.OnSquadMemberReadyStatusChanged.Raise(me.Id, ready);
        if (ready) me.Game.StartRaid(me.Id, me.Game.Region, 1, MultiplayerManager.SessionMode.Local);
    }
}
