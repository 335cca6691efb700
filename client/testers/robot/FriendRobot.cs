namespace Draskel.Client;

/// <summary>An automatic player that plays together with a second one. It finds the other player, goes into a raid with him, and comes home. It presses the
/// same buttons as people.</summary>
public sealed class FriendRobot
{
    private const float Rest = .4f, Patience = 6;
    private const string Raid = "desert";

    private readonly WindowInput _input;
    private readonly RobotHand _hand;
    private readonly string _name, _friend;
    private readonly bool _leads;
    private readonly Robot _robot;
    private readonly IEnumerator<float> _steps;
    private float _until;

    /// <summary><c>leads</c>: this player invites the other one, and leads the squad.</summary>
    public FriendRobot(WindowInput input, string name, string friend, bool leads)
    {
        _input = input;
        _name = name;
        _friend = friend;
        _leads = leads;
        _hand = new(input);
        _robot = new(input);
        _steps = Play().GetEnumerator();
    }

    /// <summary>Raised with a step's name when the player reaches a step for which the program that controls him waits.</summary>
    public Notice<string> StepReached { get; } = new();

    private static bool IsFree => Robot.StandsAtHome && !Ui.IsCovered;
    private static bool IsInRaid => Q.IsPlaying && Q.FP.Exists(Q.Me);

    /// <summary>Whether the relay has yet to say how the player's last raid ended.</summary>
    private static bool HasOpenRaid => PlayerDataManager.Instance!.Belongings.Raids.Count > 0;

    /// <summary>Whether the game has loaded: the player is at home, or is asked back into his raid.</summary>
    private static bool HasStarted
    {
        get
        {
            if (UIManager.Instance == null || SocialManager.Instance is not { IsInitialized: true }) return false;
            return IsFree && !HasOpenRaid || RobotHand.Shown("Back to your raid") != null;
        }
    }

    private static UIManager Ui => UIManager.Instance!;
    private static SocialManager Others => SocialManager.Instance!;
    private static bool IsTogether => Others.Squad.Members.Count > 1;
    private static SquadMember? Me => Others.Squad.GetSquadMember(Others.Account.Id);

    /// <summary>Call it before each frame.</summary>
    public void Step()
    {
        if (Clock.Time >= _until && _steps.MoveNext()) _until = Clock.Time + _steps.Current;
    }

    private IEnumerable<float> Play()
    {
        while (PlayerDataManager.Instance is not { Stash.Items.Count: > 0 }) yield return 0;
        Equip();
        while (!HasStarted)
        {
            // The game asks whether to try again if the server has started too late, as it may on a busy computer.
            foreach (var wait in _hand.Click(RobotHand.Shown("Try Again"))) yield return wait;
            yield return Rest;
        }
        if (RobotHand.Shown("Back to your raid") != null)
        {
            foreach (var wait in ComeBack()) yield return wait;
        }
        else
        {
            while (Others.Account.DisplayName != _name)
            {
                MainThread.Forget(Others.TrySetUsername(_name), "Taking a name");
                yield return 1;
            }
            StepReached.Raise("home");
            foreach (var wait in FindEachOther()) yield return wait;
            StepReached.Raise("squad");
        }

        while (true)
        {
            foreach (var wait in DropIn()) yield return wait;
            StepReached.Raise("raid");
            foreach (var wait in GetOut()) yield return wait;
            foreach (var wait in GoHome()) yield return wait;
            StepReached.Raise($"rating {Others.Rating.Elo}");
        }
    }

    /// <summary>Gives the player strong weapons and armour, and all skills of the tree <c>Player</c>, so that he is strong enough for the raids. This is done
    /// once for each profile.</summary>
    public static void Equip()
    {
        const string known = "companion";
        if (Prefs.Get(known, 0) == 1) return;
        Prefs.Set(known, 1);
        for (var raid = 0; raid < 2; raid++)
        {
            var equipment = new[] { "lmg", "exo" }.Select(static id => ItemConfigs.Make(GameAssets.Find<ItemConfig>(id)));
            PlayerDataManager.Instance!.Stash.AddInventoryItems(equipment);
        }
        SkillTreeManager.Instance!.Skills.GetCurrentSkillTreeLinear(UpgradeTree.TypeSkillTree.Player)!.UnlockAllUpgrades();
    }

    private IEnumerable<float> ComeBack()
    {
        // Raised before the click, because the raid may be loaded in the very next frame.
        StepReached.Raise("pressed");
        foreach (var wait in _hand.Click(RobotHand.Shown("Back to your raid"))) yield return wait;
        while (!IsInRaid || Ui.IsCovered || Ui.IsUIOpen())
        {
            if (IsFree && !HasOpenRaid)
            {
                // The player's character is gone: there is no raid to come back to.
                StepReached.Raise("home");
                yield break;
            }
            yield return 0;
        }
        StepReached.Raise("back");
        foreach (var wait in GetOut()) yield return wait;
        foreach (var wait in GoHome()) yield return wait;
        StepReached.Raise($"rating {Others.Rating.Elo}");
    }

    private IEnumerable<float> FindEachOther()
    {
        // Tries again and again: behind the splash screen the button can't be pressed.
        while (Ui.GetScreen<SocialScreen>() is not { IsOpen: true })
        {
            foreach (var wait in _hand.Click(Scenes.Find<FriendsButton>()?.Node)) yield return wait;
            yield return Rest;
        }
        while (!IsTogether)
        {
            var isFriend = Others.Friends.Friends.Any(other => other.User.DisplayName == _friend);
            var next = isFriend ? _leads ? "Invite" : "JOIN!" : _leads ? "Send request" : "Accept";
            if (next == "Send request")
                foreach (var wait in Write(_friend)) yield return wait;
            foreach (var wait in _hand.Click(RobotHand.Shown(next))) yield return wait;
            yield return next is "Invite" or "Send request" ? 2 : Rest;
        }
    }

    private IEnumerable<float> DropIn()
    {
        while (!IsFree || !IsTogether) yield return Rest;
        yield return 2;
        while (Ui.IsUIOpen())
        {
            foreach (var wait in _hand.Strike(Key.Escape)) yield return wait;
        }
        Robot.Arm();
        if (Others.Squad.IsLeader) Robot.Choose(Raid);
        yield return 1;
        for (var pressed = float.NegativeInfinity; !IsInRaid;)
        {
            // Asks each time who leads the squad: a leader whose program was ended has lost that role.
            var leadsNow = Others.Squad.IsLeader;
            var isItsTurn = leadsNow ? Others.Squad.Members.All(member => member.IsReady || member == Me) : Me is { IsReady: false };
            var canPress = IsFree && !Ui.IsUIOpen() && Clock.Time - pressed > Patience;
            if (isItsTurn && canPress && RobotHand.Shown(leadsNow ? "Play" : "Ready") is { } button)
            {
                pressed = Clock.Time;
                foreach (var wait in _hand.Click(button)) yield return wait;
            }
            yield return 0;
        }
    }

    private IEnumerable<float> GetOut()
    {
        do
        {
            _robot.Step();
            yield return 0;
        }
        while (_robot.Doing is not ("extracted" or "dead") && !IsFree);
        StepReached.Raise(IsFree ? "lost" : _robot.Doing);
        _input.Keys.Clear();
        _input.LeftButton = false;
        yield return 3;
    }

    /// <summary>Closes all pages that are shown after a raid, until the player stands in the headquarters.</summary>
    private IEnumerable<float> GoHome()
    {
        while (!IsFree)
        {
            foreach (var caption in new[] { "Continue", "OK!", "Home" })
                foreach (var wait in _hand.Click(RobotHand.Shown(caption))) yield return wait;
            yield return Rest;
        }
        yield return 3;
    }

    private IEnumerable<float> Write(string text)
    {
        var fields = Ui.GetScreen<SocialScreen>()!.Node.AllInChildren<TextInput>();
        var field = fields.First(static field => field.Hint == "Your friend's name or link");
        if (field.Value == text) yield break;
        foreach (var wait in _hand.Click(field.Node)) yield return wait;
        foreach (var wait in _hand.Write(text)) yield return wait;
    }
}
