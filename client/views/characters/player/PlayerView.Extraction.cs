using static Draskel.Client.AnnoucementFeedUI;
using static Draskel.Client.CameraManager;

namespace Draskel.Client;

// Into the raid, through its doors, and out of it.
public sealed partial class PlayerView
{
    const float SecondsOfLanding = 2.5f;

    /// Its view stays for the flight, also when the raid's state comes anew.
    bool hasBoarded;

    /// Empty for all but mates who are people: bots only go when somebody else comes. The raid forgets who somebody was as he leaves it.
    string mateName = "";

    /// His game is on its way into the raid: he hasn't given an input there.
    public bool IsLoading { get; private set; }

    /// Whoever the caller is.
    public static Notice OnCallExtractionLocalPlayer { get; } = new();
    public static Notice OnExtractLocalPlayer { get; } = new();

    /// Once for each player's view.
    public static Notice OnExtractAvailable { get; } = new();

    void HearExtraction(EntityEvents own)
    {
        own.Hear<EventPlayerEnterDoor>(static e => e.Source, _ => PassDoor());
        own.Hear<EventExtractionTriggered>(static e => e.PlayerEntity, _ => Call());
        own.HearTrue<EventPlayerCommittedExtraction>(static e => e.PlayerEntity, e => Board(e.ExtractionEntity));
        own.HearTrue<EventPlayerDisconnect>(static e => e.Player, _ => MissMate());
        SimulationEvents.Subscribe<EventRaidTimerExpired>(this, static _ => OnExtractAvailable.Raise());
        if (!CharacterView.IsViewOnly) SimulationEvents.Subscribe<EventOnGameStart>(this, _ => Run(EnterRaid()));
    }

    IEnumerator<Wait> EnterRaid()
    {
        ForwardPointer.Active = false;
        while (Q.Me.IsNone) yield return Wait.Frame;
        yield return Wait.Seconds(SecondsOfLanding);
        ShowForwardPointer();
    }

    /// Hides the jump to the other side. Until then he stands in the door, and the roof over him stays closed.
    void PassDoor()
    {
        if (!IsLocal) return;
        EntityView.StayBehind(HUDManager.WipeSeconds);
        HUDManager.Instance?.DisplayTransition();
        CameraManager.Instance?.FreezeCamera(.3f);
        PlayerControlsManager.Instance?.BlockControl(.75f);
    }

    void Call()
    {
        OnCallExtractionLocalPlayer.Raise();
        RaiseFlare();
        if (GlobalAccessor.TryGetTimeSpentInRaid(out var seconds))
            Tracking.TrackEvent("Draskel_Called", new() { ["time_in_raid"] = seconds });
        if (!IsLocal) Announce(IsMate ? TypeFeedInfo.CallExtractAlly : TypeFeedInfo.CallExtractEnemy, " is calling for Draskel");
    }

    void RaiseFlare()
    {
        var hand = CharacterView.WeaponView == null ? IKGoal.RightHand : CharacterView.GetOffHandIKGoal();
        CharacterView.FreeHand(hand);
        CharacterView.Animator.Trigger("torch");

        // A hand points down its arm: the flare is turned to go on from there.
        var node = ExtractionFlareView.Build();
        var flare = node.Get<ExtractionFlareView>()!;
        (node.Active, node.LocalPosition, node.LocalEuler) = (false, new(0, .02f, .025f), new(0, 0, 180));
        CharacterView.IKController.GetIKSetting(hand)!.Bone.Add(node);
        Invoke(() => node.Active = true, .5f);
        Invoke(flare.Trigger, 1);
        Invoke(() =>
        {
            CharacterView.GripWithOffHand();
            flare.SmokeEffect.StopWorldAndClean();
            node.Destroy();
        }, 4.375f);
    }

    void Board(EntityHandle exit)
    {
        hasBoarded = true;

        // Its entity stays where the player got up.
        signs.Active = false;
        var zone = EntityViews.Find(exit)?.Node.Get<ExtractView>();
        if (zone?.ExtractionHelicopter is { } helicopter) CharacterView.ClimbOn(helicopter.climbingPoint, 0);
        else if (zone?.ExtractionHelicopterShadow?.GetRope(Entity.ToString()) is { } rope)
        {
            CharacterView.HangOn(rope.hangingPoint, 1);
            foreach (var renderer in CharacterView.MaterialController.GetRenderers()) renderer.CastShadows = false;
        }
        if (IsLocal) FlyAlong();
        else Announce(IsMate ? TypeFeedInfo.ExtractAlly : TypeFeedInfo.ExtractEnemy, " has Draskeled");
    }

    /// By the menu, or a minute after his line was lost. Of the dead and of those on board everything is told.
    void MissMate()
    {
        if (mateName.Length > 0 && !hasBoarded && !securityDeath)
            Feeds?.AnnoucementUI.DisplayFeedInfo(TypeFeedInfo.AllyLeft, [$"{mateName} has left the raid"]);
    }

    /// Nothing else tells it: his character stands there as if he looked around. Of whoever still loads the raid the player has read at its start.
    void WatchLine()
    {
        // He has loaded it, and what is still counted is the silence from before that. His next character in a match is first only guessed.
        IsLoading = Q.FV.Exists(Entity) && !Q.HasLoaded(Entity) || IsLoading && Q.IsSilent(Entity);
        if (mateName.Length == 0 || hasBoarded || securityDeath || IsLoading || !Q.IsPlaying || !Q.FV.Exists(Entity)) return;
        Feeds?.TellOfLine(mateName, Q.IsCutOff(Entity));
    }

    void FlyAlong()
    {
        LookThrough(CameraType.Extraction);
        CameraManager.Instance?.SetCameraFollowTarget(CameraType.Extraction, CharacterView.Node);
    }
}
