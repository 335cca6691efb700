namespace Draskel.Client;

// A player can be gone from a raid without an end there: his line broke, his program ended, or his friends took him to another one.
// What has become of his things he learns at home.
public sealed partial class RaidEndManager
{
    /// To be read by whoever has left before it began, and is at home already.
    public const string KitIsWorn = "You wear your things again. The rest is back in your stash.";

    /// To be read by whoever has played alone.
    public const string EndedWithGame = "It ended with the game.";

    /// To be read by whoever hasn't waited for its beginning.
    public const string GivenUpEarly = "You have given it up before it began for you.";

    const string KitIsKept = "What you wore at its start is still yours. What you carried is lost.";

    /// That of a session which still stands there while he is on his way to the next one.
    string left = "";

    /// Ended with the program in its middle, and he hasn't been told so yet.
    OpenRaid? cutOff;

    /// He has played others since.
    bool IsEarlier => Open is { Heard: not "" };

    /// He sets out for another raid. Which of his things the last one leaves him is decided at home, when its relay has said who was there without him.
    public void SetAside()
    {
        if (Open is not { HasCharacter: true } raid)
        {
            GiveUp();
            return;
        }
        if (IsAtStake) Count(WhyCalledOff(raid, hasGivenUp: true) == null ? RaidEnd.Left : RaidEnd.CalledOff);
        left = here;
        Player.Belongings.SetAside(raid.Raid);

        // In this order: else his things could be left without the question that they wait for.
        SaveManager.Instance?.TrySaveNow();
        OpenRaid.SetAside();
    }

    /// He won't come back to where he was. Before, the relay has said who was there without him, or nothing for days: then what he saw last counts.
    public void GiveUp(bool isTold = false)
    {
        if (!IsAwaited) return;
        var (raid, isForLoot, hasGivenUp) = (Open, Mode.IsForLoot, MultiplayerManager.Instance is { HasGivenUp: true });
        var (why, wearsAgain, isEarlier) = (WhyCalledOff(raid, hasGivenUp), raid is { HasCharacter: true, HasNeverBegun: true }, IsEarlier);
        if (wearsAgain) Player.Belongings.WearAgain();
        Close(why == null ? RaidEnd.Left : RaidEnd.CalledOff, isGone: MultiplayerManager.Instance is { HasLostLine: true });
        if (!isTold || !isForLoot) return;
        var things = why == null ? Loss(raid, hasGivenUp) : wearsAgain ? KitIsWorn : KitIsBack;
        Explain(why, things, isEarlier ? "An earlier raid is over" : IsOverTitle);
    }

    /// Nobody can have taken anything from him there. None: others could.
    static string? WhyCalledOff(OpenRaid? raid, bool hasGivenUp) => raid switch
    {
        { WhyOver: { } why } => why,
        { HasCharacter: false } => hasGivenUp ? GivenUpEarly : BegunWithout,
        { HasNeverBegun: true } => "It hadn't begun for you.",
        { HasCompany: false } => "Nobody else was in it.",
        _ => null,
    };

    /// Nobody else gets into a raid for one squad: his mates aren't "others".
    static string Loss(OpenRaid? raid, bool hasGivenUp)
    {
        var company = raid is { IsAlone: true } ? "your squad was" : "others were";
        return hasGivenUp ? $"You have given it up, and {company} in it. What your character carried is lost."
            : $"Your character is no longer there, and {company} with it. What it carried is lost.";
    }

    void LookAtHome()
    {
        ExplainCutOff();
        if (OpenRaid.Aside.Count > 0 && UIManager.Instance is { IsClear: true }) TakeUpAnswered();
        if (Open != null) Player.Belongings.LostLoadouts.TakeUp(Open.Raid);
        else if (OpenRaid.Aside.Count == 0) Player.Belongings.LostLoadouts.LoseSetAside();
        if (!IsUnanswered) GiveUp(isTold: true);
    }

    /// One that he had left for another raid. He may have given up a later one, of which nothing is known yet.
    void TakeUpAnswered()
    {
        if (Open is { IsUnanswered: false } || OpenRaid.Aside.FirstOrDefault(static raid => !raid.IsUnanswered) is not { } answered) return;
        if (Open != null) SetAside();
        OpenRaid.TakeUp(answered);
    }

    /// The first lesson just begins anew.
    void ExplainCutOff()
    {
        if (cutOff != null && GameManager.Instance!.PlayDataInfo.GetPlayData(cutOff.Mode) is { gameMode: GameMode.Raid }) Explain(EndedWithGame, KitIsKept);
        cutOff = null;
    }
}
