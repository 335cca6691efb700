using static Draskel.Client.AnnouncementFeedUI;
using static Draskel.Client.CameraManager;

namespace Draskel.Client;

// How a character comes into the raid, through its doors, and out of it.
public sealed partial class PlayerView
{
    /// <summary>How long the squad takes at the raid's start to come down from the helicopter on a rope.</summary>
    public const float SecondsOfLanding = 2.5f;

    /// <summary>The character has boarded. Its view stays for the flight, even when the client gets a new frame from the relay.</summary>
    private bool _hasBoarded;

    /// <summary>The squad mate's name, kept here because the frame loses it when he leaves. Empty for opponents, and for bots, which leave only to make room
    /// for a player.</summary>
    private string _mateName = "";

    /// <summary>The player's game is still loading the raid, or has loaded it and given no input since.</summary>
    public bool IsLoading { get; private set; }

    /// <summary>Raised for every player that calls the helicopter, not only for the local one.</summary>
    public static Notice OnCallExtractionLocalPlayer { get; } = new();
    public static Notice OnExtractLocalPlayer { get; } = new();

    /// <summary>Raised when the raid's time is up, once for each player's view.</summary>
    public static Notice OnExtractAvailable { get; } = new();

    private void HearExtraction(EntityEvents own)
    {
        own.Hear<EventPlayerEnterDoor>(static e => e.Source, _ => PassDoor());
        own.Hear<EventExtractionTriggered>(static e => e.PlayerEntity, _ => Call());
        own.HearTrue<EventPlayerCommittedExtraction>(static e => e.PlayerEntity, e => Board(e.ExtractionEntity));
        own.HearTrue<EventPlayerDisconnect>(static e => e.Player, _ => AnnounceMateLeft());
        SimulationEvents.Subscribe<EventRaidTimerExpired>(this, static _ => OnExtractAvailable.Raise());
        if (!CharacterView.IsViewOnly) SimulationEvents.Subscribe<EventOnGameStart>(this, _ => Run(EnterRaid()));
    }

    private IEnumerator<Wait> EnterRaid()
    {
        ForwardPointer.Active = false;
        while (Q.Me.IsNone) yield return Wait.Frame;
        yield return Wait.Seconds(SecondsOfLanding);
        ShowForwardPointer();
    }

    /// <summary>Covers the picture while the local player jumps to the other side of a door. Until it is covered, his character is shown in the door, and the
    /// roof over him stays closed.</summary>
    private void PassDoor()
    {
        if (!IsLocal) return;
        EntityView.StayBehind(HUDManager.WipeSeconds);
        HUDManager.Instance?.DisplayTransition();
        CameraManager.Instance?.FreezeCamera(.3f);
        PlayerControlsManager.Instance?.BlockControl(.75f);
    }

    private void Call()
    {
        OnCallExtractionLocalPlayer.Raise();
        RaiseFlare();
        if (GlobalAccessor.TryGetTimeSpentInRaid(out var seconds))
            Tracking.TrackEvent("Draskel_Called", new() { ["time_in_raid"] = seconds });
        if (!IsLocal) Announce(IsMate ? TypeFeedInfo.CallExtractAlly : TypeFeedInfo.CallExtractEnemy, " is calling for Draskel");
    }

    private void RaiseFlare()
    {
        var hand = CharacterView.WeaponView == null ? IKGoal.RightHand : CharacterView.GetOffHandIKGoal();
        CharacterView.FreeHand(hand);
        CharacterView.Animator.Trigger("torch");

        // Builds the flare in the hand. A hand's node points down along the arm, so the flare is turned upside down to continue it.
        var node = ExtractionFlareView.Build();
        var flare = node.Get<ExtractionFlareView>()!;
        node.Active = false;
        node.LocalPosition = new(0, .02f, .025f);
        node.LocalEuler = new(0, 0, 180);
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

    private void Board(EntityHandle exit)
    {
        _hasBoarded = true;

        // Hides the marks around the character: they would stay with the entity, where the player climbed up.
        _signs.Active = false;
        var zone = EntityViews.Find(exit)?.Node.Get<ExtractView>();
        if (zone?.ExtractionHelicopter is { } helicopter) CharacterView.ClimbOn(helicopter.ClimbingPoint, 0);
        else if (zone?.ExtractionHelicopterShadow?.GetRope(Entity.ToString()) is { } rope)
        {
            CharacterView.HangOn(rope.HangingPoint, 1);
            foreach (var renderer in CharacterView.MaterialController.GetRenderers()) renderer.CastShadows = false;
        }
        if (IsLocal) FlyAlong();
        else Announce(IsMate ? TypeFeedInfo.ExtractAlly : TypeFeedInfo.ExtractEnemy, " has Draskeled");
    }

    /// <summary>Announces that a squad mate has left by the menu, or that his connection broke a minute ago. If he has died or boarded, that was announced
    /// before.</summary>
    private void AnnounceMateLeft()
    {
        if (_mateName.Length > 0 && !_hasBoarded && !_securityDeath)
            Feeds?.AnnouncementUI.DisplayFeedInfo(TypeFeedInfo.AllyLeft, [$"{_mateName} has left the raid"]);
    }

    /// <summary>Announces that a squad mate's connection broke. Otherwise, his character would seem to stand and look around. Mates who are still loading the
    /// raid were announced at its start.</summary>
    private void WatchConnection()
    {
        // After loading, the player stays silent until his first input, so he still counts as loading.
        // In a match, the player's next character is only predicted at first. While it isn't in the verified frame, the player doesn't count as loading.
        var isStillLoading = Q.FV.Exists(Entity) && !Q.HasLoaded(Entity);
        IsLoading = isStillLoading || IsLoading && Q.IsSilent(Entity);

        var isMateInPlay = _mateName.Length > 0 && !_hasBoarded && !_securityDeath && !IsLoading;
        if (isMateInPlay && Q.IsPlaying && Q.FV.Exists(Entity)) Feeds?.ReportConnection(_mateName, Q.IsCutOff(Entity));
    }

    private void FlyAlong()
    {
        LookThrough(CameraType.Extraction);
        CameraManager.Instance?.SetCameraFollowTarget(CameraType.Extraction, CharacterView.Node);
    }
}
