namespace Draskel.Client;

/// <summary>An automatic player that plays together with a second one. It finds the other player, goes into a raid with him, and comes home. It presses the
/// same buttons as people.</summary>
public sealed class FriendRobot
{
    const float Rest = .4f, Patience = 6;
    const string Raid = "desert";

    readonly WindowInput input;
    readonly RobotHand hand;
    readonly string name, friend;
    readonly bool leads;
    readonly Robot robot;
    readonly IEnumerator<float> steps;
    float until;

    /// <summary><c>leads</c>: this player invites the other one, and leads the squad.</summary>
    public FriendRobot(WindowInput input, string name, string friend, bool leads)
    {
        this.input = input;
        this.name = name;
        this.friend = friend;
        this.leads = leads;
        hand = new(input);
        robot = new(input);
        steps = Play().GetEnumerator();
    }

    /// <summary>Raised with a step's name when the player reaches a step for which the program that controls him waits.</summary>
    public Notice<string> StepReached { get; } = new();

    static bool IsFree => Robot.StandsAtHome && !Ui.IsCovered;
    static bool IsInRaid => Q.IsPlaying && Q.FP.Exists(Q.Me);

    /// <summary>Whether the relay has yet to say how the player's last raid ended.</summary>
    static bool HasOpenRaid => PlayerDataManager.Instance!.Belongings.Raids.Count > 0;

    /// <summary>Whether the game has loaded: the player is at home, or is asked back into his raid.</summary>
    static bool HasStarted
    {
        get
        {
            if (UIManager.Instance == null || SocialManager.Instance is not { IsInitialized: true }) return false;
            return IsFree && !HasOpenRaid || RobotHand.Shown("Back to your raid") != null;
        }
    }

    static UIManager Ui => UIManager.Instance!;
    static SocialManager Others => SocialManager.Instance!;
    static bool IsTogether => Others.Squad.Members.Count > 1;
    static SquadMember? Me => Others.Squad.GetSquadMember(Others.Account.Id);

    /// <summary>Call it before each frame.</summary>
    public void Step()
    {
        if (Clock.Time >= until && steps.MoveNext()) until = Clock.Time + steps.Current;
    }

    IEnumerable<float> Play()
    {
        while (PlayerDataManager.Instance is not { Stash.Items.Count: > 0 }) yield return 0;
        Equip();
        while (!HasStarted)
        {
            // The game asks whether to try again if the server has started too late, as it may on a busy computer.
            foreach (var wait in hand.Click(RobotHand.Shown("Try Again"))) yield return wait;
            yield return Rest;
        }
        if (RobotHand.Shown("Back to your raid") != null)
        {
            foreach (var wait in ComeBack()) yield return wait;
        }
        else
        {
            while (Others.Account.DisplayName != name)
            {
                MainThread.Forget(Others.TrySetUsername(name), "Taking a name");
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
    static void Equip()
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

    IEnumerable<float> ComeBack()
    {
        // Raised before the click, because the raid may be loaded in the very next frame.
        StepReached.Raise("pressed");
        foreach (var wait in hand.Click(RobotHand.Shown("Back to your raid"))) yield return wait;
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

    IEnumerable<float> FindEachOther()
    {
        // Tries again and again: behind the splash screen the button can't be pressed.
        while (Ui.GetScreen<SocialScreen>() is not { IsOpen: true })
        {
            foreach (var wait in hand.Click(Scenes.Find<FriendsButton>()?.Node)) yield return wait;
            yield return Rest;
        }
        while (!IsTogether)
        {
            var isFriend = Others.Friends.Friends.Any(other => other.User.DisplayName == friend);
            var next = isFriend ? leads ? "Invite" : "JOIN!" : leads ? "Send request" : "Accept";
            if (next == "Send request")
                foreach (var wait in Write(friend)) yield return wait;
            foreach (var wait in hand.Click(RobotHand.Shown(next))) yield return wait;
            yield return next is "Invite" or "Send request" ? 2 : Rest;
        }
    }

    IEnumerable<float> DropIn()
    {
        while (!IsFree || !IsTogether) yield return Rest;
        yield return 2;
        while (Ui.IsUIOpen())
        {
            foreach (var wait in hand.Strike(Key.Escape)) yield return wait;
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
                foreach (var wait in hand.Click(button)) yield return wait;
            }
            yield return 0;
        }
    }

    IEnumerable<float> GetOut()
    {
        do
        {
            robot.Step();
            yield return 0;
        }
        while (robot.Doing is not ("extracted" or "dead") && !IsFree);
        StepReached.Raise(IsFree ? "lost" : robot.Doing);
        input.Keys.Clear();
        input.LeftButton = false;
        yield return 3;
    }

    /// <summary>Closes all pages that are shown after a raid, until the player stands in the headquarters.</summary>
    IEnumerable<float> GoHome()
    {
        while (!IsFree)
        {
            foreach (var caption in new[] { "Continue", "OK!", "Home" })
                foreach (var wait in hand.Click(RobotHand.Shown(caption))) yield return wait;
            yield return Rest;
        }
        yield return 3;
    }

    IEnumerable<float> Write(string text)
    {
        var fields = Ui.GetScreen<SocialScreen>()!.Node.AllInChildren<TextInput>();
        var field = fields.First(static field => field.Hint == "Your friend's name or link");
        if (field.Value == text) yield break;
        foreach (var wait in hand.Click(field.Node)) yield return wait;
        foreach (var wait in hand.Write(text)) yield return wait;
    }
}
