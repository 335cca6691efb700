using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

// Tells the player what his friends and squad members do. Also holds the button with which a member says that he is ready.
public sealed partial class HUDManager
{
    private const float SecondsUntilMissed = 5, SecondsToStart = 60;

    /// <summary>Presses on "Ready" that follow each other sooner count as one.</summary>
    private const float SecondsBetweenWishes = .5f;

    private const string GoesOn = "This raid goes on without them.";

    private readonly JuicyButton _ready = new() { Caption = "Ready", Lettering = Theme.Display, Style = ButtonStyle.Own, Key = Key.F };

    private readonly Text _waiting = new() { Style = Theme.Caption, Color = Theme.Gold, HitTarget = false };

    private float _readyPressedAt = float.NegativeInfinity;

    /// <summary>Whether there are other members in the player's squad. If not, he gets no notice when he leaves it.</summary>
    private bool _isInSquad;

    /// <summary>Counts how often a search for a raid has begun, succeeded or been called off. A notice about an earlier search is dropped when this has
    /// changed.</summary>
    private int _searches;

    /// <summary>Members who left the squad during a raid or because their connection broke, by their ids. They rarely meant to leave. The value says whether
    /// the player has been notified.</summary>
    private readonly Dictionary<string, bool> _lost = [];

    /// <summary>The last member in <c>_lost</c>, until the player has had the time to read that he is gone. If the player presses "Play" sooner, he may still
    /// count on that member.</summary>
    private SquadMember? _justLost;

    /// <summary>The ids of friends who have just come online. The player isn't offered to invite them yet, because they may return to his squad by
    /// themselves.</summary>
    private readonly HashSet<string> _comers = [];

    private UiRect _playButton = null!, _readyButton = null!, _readyTick = null!, _readyWarning = null!;

    public void ShowPlayButton()
    {
        _playButton.Active = true;
        _readyButton.Active = false;
        ShowWaiting();
    }

    public void ShowReadyButton()
    {
        _playButton.Active = false;
        _readyButton.Active = true;
        SetReadyButtonStatus(Me is { IsReady: true });
    }

    public void ToggleReadyButton()
    {
        var social = SocialManager.Instance!;
        if (Me is not { } me) return;

        // The second half of a double click must not take the first one back.
        var isRepeated = Clock.Time < _readyPressedAt + SecondsBetweenWishes;
        _readyPressedAt = Clock.Time;
        if (isRepeated) return;
        if (me.IsReady || social.Matchmaking.IsUnarmed || !ExplainsRaid()) social.Matchmaking.SetReadyStatus(!me.IsReady);
    }

    /// <summary>Called when the player has read how a raid goes. The leader sets out with his squad; another member is marked as ready.</summary>
    public void SetOut()
    {
        _readyPressedAt = Clock.Time;
        if (SocialManager.Instance!.Squad.IsLeader) TryDeploy(forcing: true);
        else SocialManager.Instance.Matchmaking.SetReadyStatus(true);
    }

    /// <summary>Marks the player as ready, or as no longer ready. If he is the leader, the squad sets out.</summary>
    public void SayReady()
    {
        if (SocialManager.Instance!.Squad.IsLeader) TryDeploy();
        else ToggleReadyButton();
    }

    /// <summary>Opens the squad's screen, or closes it, so that the whole headquarters can be seen again.</summary>
    public void SwitchBetweenHQAndSquad()
    {
        var squad = UIManager.Instance!.GetScreen<MatchmakingScreen>()!;
        if (squad.IsOpen) squad.Hide();
        else squad.Show();
    }

    private static SquadMember? Me => SocialManager.Instance?.Squad.GetSquadMember(SocialManager.Instance.Account.Id);

    private UiRect BuildReady(At at)
    {
        _ready.Clicked.Add(ToggleReadyButton);
        var tick = new Image { Sprite = Sprite.Of(Icon.Check), Color = Theme.OnOwn, HitTarget = false };
        _readyTick = new UiRect("Tick", At.Right(-48, 0, 64, 64)) { tick }.Inactive();
        var button = new UiRect("Button", At.Full()) { _ready, new ButtonSetPriority { Type = ButtonType.ReadyForRaid } };
        return _readyButton = new UiRect("Ready", at) { button, _readyTick }.Inactive();
    }

    /// <summary>The note below "Play" or "Ready".</summary>
    private UiRect BuildWaiting(At at) =>
        _readyWarning = new UiRect("Others wait", at) { new Plate(PlateStyle.Glass) { HitTarget = false }, _waiting }.Inactive();

    private UiRect BuildSquadSwitch() => new("Squad", At.BottomRight(-540, 110, 160, 130))
    {
        new JuicyButton { Style = ButtonStyle.Tool, Clicked = { SwitchBetweenHQAndSquad } },
        HudParts.Drawing(static (paint, area) =>
        {
            paint.Icon(Icon.Users, Theme.LargeIcon, area.Centre - new Vector2(0, 20), Theme.Own.Lighter(.1f));
            paint.Text(Theme.Caption, "Squad", new(area.Centre.X, area.Bottom - 32), Theme.Text, Align.Centre);
        }),
    };

    private void HearSquad()
    {
        SocialManager.Notices.OnSquadMemberReadyStatusChanged.Subscribe(this, (userId, isReady) =>
        {
            if (userId == SocialManager.Instance!.Account.Id) SetReadyButtonStatus(isReady);
            else ShowWaiting();
            if (isReady || SocialManager.Instance.Squad.GetSquadMember(userId) is { IsCalling: true }) CallToYard(_waiting.Value);
        });
        SocialManager.Notices.OnFriendOnline.Subscribe(this, friend =>
        {
            // Waits before it offers to invite the friend: if he has only restarted his game, he returns to the squad by himself. A member in `_lost` gets more
            // time, because the way back into a raid takes longer.
            var id = friend.User.Id;
            _comers.Add(id);
            Invoke(() =>
            {
                if (_comers.Remove(id) && IsElsewhere()) TellOfFriend(id, "{0} is now online", IsElsewhere);
            }, _lost.ContainsKey(id) ? SecondsToStart : SecondsUntilMissed);

            bool IsElsewhere() => SocialManager.Instance?.Squad.GetSquadMember(id) == null;
        });
        SocialManager.Notices.OnFriendOffline.Subscribe(this, friend => _comers.Remove(friend.User.Id));
        SocialManager.Notices.OnRemoteFriendRequestAccepted.Subscribe(this, id =>
            TellOfFriend(id, SocialManager.Instance!.Friends.HasAsked(id) ? "{0} accepted your friend request" : "{0} is your friend now"));
        SocialManager.Notices.OnFriendRequestReceived.Subscribe(this, id => Tell(id, "{0} sent you a friend request", "accept it",
            static id => MainThread.Forget(SocialManager.Instance!.Friends.AcceptFriendRequest(id), "Accepting a friend"),
            isTrue: () => SocialManager.Instance?.Friends.IsAskedBy(id) == true));
        SocialManager.Notices.OnSquadMemberJoined.Subscribe(this, member =>
        {
            _isInSquad = true;
            _justLost = null;
            _comers.Remove(member.Id);

            // The notice is dropped if the player has set out or come home since then, or the new member has left.
            var state = GameManager.Instance?.CurrentState;
            if (!_lost.Remove(member.Id, out var isKnown))
                Tell(member.Id, "Player {0} joined the squad", "Go start a game with them!",
                    isTrue: () => GameManager.Instance?.CurrentState == state && SocialManager.Instance?.Squad.GetSquadMember(member.Id) != null);
            else if (isKnown) Run(TellOfReturn(member.Id));
        });
        SocialManager.Notices.OnSquadMemberLeft.Subscribe(this, member =>
        {
            _isInSquad = SocialManager.Instance!.Squad.Members.Count > 1;
            if (member == null) return;
            if (member.IsSentAway || member.Status == SocialManager.PlayerStatusCode.Online)
            {
                var isNews = UntilHeSetsOut();
                Tell(member.Id, "Player {0} left the squad", "Bye bye!",
                    isTrue: () => isNews() && SocialManager.Instance?.Squad.GetSquadMember(member.Id) == null);
            }
            else if (_lost.TryAdd(member.Id, false))
            {
                _justLost = member;
                Invoke(() => Miss(member), IsCountedOn(member) ? 0 : SecondsUntilMissed);
            }
        });
        SocialManager.Notices.OnSquadJoined.Subscribe(this, squad =>
        {
            // The player isn't notified if he was in the squad before: this event also comes when a broken connection was restored. In a raid the notice isn't
            // shown, nor once he is alone again: other notices may come first.
            if (!_isInSquad && squad.Presences.Count > 1)
                UIManager.Notify(null, "You joined the squad", "You're in!", null, () => _isInSquad && !GameManager.IsInRaid);
            _isInSquad = squad.Presences.Count > 1;
        });
        SocialManager.Notices.OnSquadLeft.Subscribe(this, () =>
        {
            if (_isInSquad && !SocialManager.Instance!.Squad.IsSentAway)
                UIManager.Notify(null, "You left the squad", "Bye bye!", null, UntilHeSetsOut());
            _isInSquad = false;
            _justLost = null;
            _lost.Clear();
        });
        SimulationEvents.SubscribeTrue<EventOnGameStart>(this, _ => TellWhoIsMissing());
        SocialManager.Notices.OnMatchmakerStarted.Subscribe(this, () => _searches++);
        SocialManager.Notices.OnMatchmakerFound.Subscribe(this, _ => _searches++);
        SocialManager.Notices.OnSearchCalledOff.Subscribe(this, why =>
        {
            var search = ++_searches;
            UIManager.Notify(null, "Search canceled", why, null, () => search == _searches);
        });
        SocialManager.Notices.OnAskedAgain.Subscribe(this, () => CallToYard("You aren't ready any more"));
    }

    /// <summary>Whether a notice is still worth showing. One from the headquarters is dropped when the player sets out. One from a raid is also shown at
    /// home.</summary>
    private static Func<bool> UntilHeSetsOut()
    {
        var wasInRaid = IsInRaid;
        return () => wasInRaid || !IsInRaid;
    }

    /// <summary>Notifies a player who isn't ready that his squad waits, while he looks at another screen. In the yard, the note below his button says so.
    /// <c>why</c>: the notice's title.</summary>
    private static void CallToYard(string why)
    {
        var isLeader = SocialManager.Instance!.Squad.IsLeader;
        if (UIManager.Instance is { } screens && IsNeeded() && !screens.HasNotification(why))
            UIManager.Notify(null, why, "Tap to see the next raid!", ShowYard, IsNeeded);

        bool IsNeeded()
        {
            if (!GameManager.IsAtHome || !UIManager.Instance!.IsUIOpen()) return false;
            return SocialManager.Instance is { Matchmaking.IsReady: false, Squad.Members.Count: > 1 } social && social.Squad.IsLeader == isLeader;
        }
    }

    private static void ShowYard()
    {
        var screens = UIManager.Instance!;
        screens.HideAll(except: screens.GetScreen<MatchmakingScreen>());
    }

    /// <summary>Notifies the player at the start of a raid which squad mates are missing or still loading. The server notices only much later that a mate's
    /// game hangs. A player who joins late gets no such notice.</summary>
    private static void TellWhoIsMissing()
    {
        if (Q.FV.Global.TimeSpentInRaid > 1) return;
        foreach (var (mate, isLoading) in AwaitedPlayers.Mates(Q.FV))
        {
            if (isLoading)
                Tell(mate, "{0} isn't ready yet", "Their character stands in the raid already.",
                    isTrue: () => IsInRaid && AwaitedPlayers.Mates(Q.FV).Contains((mate, true)));
            else Tell(mate, "{0} isn't here", WhyIsMissing(mate), isTrue: () => IsMissing(mate));
        }
    }

    private static string WhyIsMissing(string mate) => SocialManager.Instance!.Squad.GetSquadMember(mate) is { HasOtherRules: true }
        ? "This server plays by other rules than their game: one of the two is older." : "The raid has begun without them.";

    /// <summary>Whether the player may be about to set out together with this mate: the mate is ready, and the player isn't yet.</summary>
    private static bool IsCountedOn(SquadMember mate) => mate.IsReady && Me is { IsReady: false } && GameManager.IsAtHome;

    /// <summary>Notifies the player that a mate is offline. It is called some seconds after the connection broke, since it may soon be restored, but at once if
    /// the player might set out.</summary>
    private void Miss(SquadMember mate)
    {
        if (!_lost.ContainsKey(mate.Id)) return;
        _lost[mate.Id] = true;
        var prospect = IsPlayedWithout(mate.Id) ? GoesOn : "Who has only lost the line soon comes back.";
        Tell(mate.Id, "{0} is offline", prospect, isTrue: () => _lost.ContainsKey(mate.Id));
        Invoke(() =>
        {
            if (_justLost == mate) _justLost = null;
        }, SecondsUntilMissed);
    }

    /// <summary>Shows the player that a mate has left, instead of setting out. If he presses "Play" again, he goes without that mate. False: no mate is
    /// missing.</summary>
    private bool SaysWhoIsMissing()
    {
        if (_justLost is not { } mate || SocialManager.Instance!.Squad.GetSquadMember(mate.Id) != null) return false;
        _justLost = null;
        UIManager.Toast($"{mate.DisplayName} is offline. Press \"Play\" again to set out without them", isTrue: () => _lost.ContainsKey(mate.Id));
        return true;
    }

    /// <summary>Notifies the player that a mate is back. In a raid it waits until the mate steers his character again: the server reports him as online
    /// sooner.</summary>
    private static IEnumerator<Wait> TellOfReturn(string userId)
    {
        yield return Wait.Until(() => HasGone() || !IsInRaid || !Q.IsSilent(CharacterOf(userId)));
        if (HasGone()) yield break;

        // The notice may be shown much later, after the page that ends a raid. It is dropped if its words no longer fit: at home, "This raid goes on without
        // them" would be wrong.
        var isLeftOut = IsPlayedWithout(userId);
        Tell(userId, "{0} is online again", isLeftOut ? GoesOn : "You are one squad again.",
            isTrue: () => !HasGone() && IsPlayedWithout(userId) == isLeftOut);

        bool HasGone() => SocialManager.Instance?.Squad.GetSquadMember(userId) == null;
    }

    private static bool IsInRaid => GameManager.IsInRaid && Q.IsRunning;

    /// <summary>The player is in a raid in which this mate has no living character.</summary>
    private static bool IsMissing(string userId) => IsInRaid && CharacterOf(userId).IsNone;

    /// <summary>Whether the player's raid goes on without this mate, who can't come into it any more.</summary>
    private static bool IsPlayedWithout(string userId) => IsMissing(userId) && !MayStillCome;

    /// <summary>Whether a mate whose connection broke on his way into the raid can still join it.</summary>
    private static bool MayStillCome => SessionRunner.Default!.Session is NetworkedSession
        && Q.FV.Number < Online.ReconnectInformation.SecondsToComeBack * Q.FV.UpdateRate;

    /// <summary><c>None</c> for a player who isn't in the raid, or has died there.</summary>
    private static EntityHandle CharacterOf(string userId) =>
        Array.Find(Q.Players, player => Q.FV.Ref<PlayerLink>(player).UserId.ToString() == userId && !Q.FV.IsDead(player));

    private void SetReadyButtonStatus(bool isReady)
    {
        _readyTick.Active = isReady;
        ShowWaiting();
    }

    /// <summary>Shows the note while a member waits for others: he is ready, or he leads and calls his squad.</summary>
    private void ShowWaiting()
    {
        var members = SocialManager.Instance!.Squad.Members;
        _readyWarning.Active = members.Any(static member => member.IsReady || member.IsCalling)
            && members.Any(static member => !member.IsReady);
        _waiting.Value = Me is { IsReady: true } ? "Waiting for your squad"
            : SocialManager.Instance.Squad.IsLeader ? "Your squad is ready"
            : "Your squad is waiting for you";
    }

    /// <summary>Notifies the player about a friend, and offers to invite him if the squad has a free place.</summary>
    private static void TellOfFriend(string userId, string title, Func<bool>? isTrue = null)
    {
        if (SocialManager.Instance!.Squad.Members.Count < SocialManager.SquadSize) Tell(userId, title, "invite them", Invite, isTrue);
        else Tell(userId, title, "Your squad is full.", isTrue: isTrue);
    }

    private static void Invite(string userId) => MainThread.Forget(SocialManager.Instance!.Invitations.Invite(userId), "Inviting a friend");

    /// <summary>Notifies the player about another user. <c>title</c>: {0} stands for that user's name. <c>message</c>: if there is an <c>onTap</c>, it says
    /// what a tap does, such as "invite them".</summary>
    private static void Tell(string userId, string title, string message, Action<string>? onTap = null, Func<bool>? isTrue = null)
    {
        MainThread.Forget(Notify(), "Telling the player of somebody");

        async Task Notify()
        {
            if (await SocialManager.Instance!.GetUsers(userId) is not [var user, ..]) return;
            title = string.Format(title, user.DisplayName);

            // Each notice is shown only once at a time. Otherwise, a user who does the same again and again would hide all other news.
            if (UIManager.Instance is not { } screens || screens.HasNotification(title)) return;
            if (onTap == null) UIManager.Notify(null, title, message, null, isTrue);
            else UIManager.Notify(null, title, SayWhatTapDoes, () => onTap(userId), isTrue);

            string SayWhatTapDoes() => screens.CanTapNotices ? $"Tap to {message}!" : $"You can {message} at home.";
        }
    }
}
