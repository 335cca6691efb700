namespace Draskel.Client;

/// <summary>An automatic player that plays the first evening like a person without any knowledge of the game. It follows what it sees: the only button that a
/// lesson leaves bright, a pointing hand, the orange button, and the task in the corner. A clumsy one also makes mistakes.</summary>
public sealed class BeginnerRobot
{
    private const float Glances = .2f, Looks = 3, Reads = 1.5f, Waits = 8;

    private readonly WindowInput _input;
    private readonly RobotHand _hand;
    private readonly Robot _fighter;
    private readonly Random? _mischief;
    private IEnumerator<float>? _gesture;
    private float _until, _idle, _nextGlance;
    private int _taps;
    private object? _seen;
    private bool _hasSpentEvening, _isListening;
    private ButtonSetPriority? _lit;

    /// <summary>Whether the newcomer is about to equip what he lacks. False: he has done so. Null: he hasn't checked it since the last raid.</summary>
    private bool? _isPacking;

    /// <summary><c>clumsy</c>: the seed of its mistakes. Null: it makes none.</summary>
    public BeginnerRobot(WindowInput input, int? clumsy = null)
    {
        _input = input;
        _hand = new(input);
        _fighter = new(input);
        if (clumsy is { } seed) _mischief = new(seed);
    }

    /// <summary>What the newcomer is doing, in a few words. A picture can be taken at each change.</summary>
    public string Doing { get; private set; } = "";

    /// <summary>Whether the program should be ended now, without warning.</summary>
    public bool WantsToQuit { get; private set; }

    /// <summary>The mistakes that a clumsy newcomer has made. Each is made once, also over several starts of the game.</summary>
    public HashSet<string> Follies { get; init; } = [];

    /// <summary>Whether a dialogue's line is still being written. Players read it before they go on.</summary>
    public static bool IsListening =>
        Scenes.FindAll<DialogueBox>().Any(static box => box.DialogueMessage.Value != "" && !box.WritingEffect.IsDone);

    /// <summary>What to do at home before each raid, once all lessons are over. Null: nothing.</summary>
    public Func<IEnumerable<float>>? Evening { get; init; }

    private static UIManager Ui => UIManager.Instance!;
    private static Mission? Task => MissionManager.Instance is { Missions: not null } missions ? missions.CurrentStoryMission : null;
    private static int Chapter => GameManager.Instance!.StoryIndex;

    /// <summary>Call it before each frame.</summary>
    public void Step()
    {
        _input.Keys.Clear();
        WantsToQuit = false;
        if (Clock.Time < _until) return;
        if (_gesture?.MoveNext() == true)
        {
            _until = Clock.Time + _gesture.Current;
            return;
        }
        _gesture = null;
        _input.LeftButton = false;

        // Answers a question of the game. This comes before the check for loading, because the game may ask something while it loads.
        if (UIManager.Instance?.GetScreen<DialogScreen>() is { IsOpen: true } question)
        {
            Notice(question);
            if (_idle <= Reads) return;
            if (Next(question) is { } answer) Do(answer.Caption.ToLowerInvariant(), _hand.Click(answer.Node));
            else if (RobotHand.Button(question, "Scrap all") is { } scrap) Do("scrap all the same", _hand.Click(scrap));
            return;
        }
        if (UIManager.Instance is not { LoadingScreen.Active: false, RaycastBlockObj.Active: false } || !Q.IsRunning) return;

        // Sometimes quits in the middle of a dialogue, to try whether the story goes on after a restart.
        if (DialogueManager.Instance?.Current != null && Dares($"quit in {Chapter}", .02f))
        {
            WantsToQuit = true;
            return;
        }
        if (Clock.Time >= _nextGlance) Glance();
        Notice(_lit.OrNone() ?? (object?)Ui.GetVisibleScreen());
        if (_lit.OrNone() != null) Obey(_lit!);
        else if (Ui.GetVisibleScreen() is InventoryScreen bag && Hand(bag) is { } hand) Follow(bag, hand, isThing: true);
        else if (Ui.GetVisibleScreen() is { } screen and not InventoryScreen) Read(screen);
        else if (Robot.StandsAtHome) LookAround();
        else Fight();
    }

    /// <summary>Looks for bright buttons and dialogues. Only a few times a second, since all scenes are searched.</summary>
    private void Glance()
    {
        _nextGlance = Clock.Time + Glances;
        _lit = Array.Find(Scenes.FindAll<ButtonSetPriority>(), static button => button.IsShown);
        _isListening = IsListening;
    }

    /// <summary>Counts how long the newcomer has seen the same thing: he needs a moment for anything new.</summary>
    private void Notice(object? thing)
    {
        if (thing != _seen)
        {
            _seen = thing;
            _idle = 0;
        }
        if (!_isListening) _idle += Clock.Delta;
    }

    private void Obey(ButtonSetPriority lit)
    {
        Doing = $"look at {lit.Node.Parent!.Name} {lit.Node.Name}".ToLowerInvariant();
        if (_idle > Reads) Do($"press {lit.Node.Parent!.Name} {lit.Node.Name}".ToLowerInvariant(), _hand.Click(lit.Node));
    }

    private void LookAround()
    {
        if (Dares($"broke in {Chapter}", .3f)) ResourceManager.Instance!.Gold.Set(0);
        if (Dares($"unarmed in {Chapter}", .3f)) ThrowAwayWeapons();

        // Waits for some seconds first, because another dialogue may be about to begin.
        Doing = "at home";
        if (_idle < Looks) return;
        _idle = 0;
        if (Scenes.Find<InfoWarningStash>()?.Node.Children[0].Active == true && _isPacking == null)
        {
            _isPacking = true;
            Do("to the loadout", _hand.Click(Way(ScreenType.StashScreen)));
        }
        else if (Task?.GetDescription().Contains("new map", StringComparison.Ordinal) == true
            && GameManager.Instance!.PlayData.RaidId == "desert")
            Do("to the maps", _hand.Click(Scenes.Find<SelectedPlayDataDisplay>()!.Node));
        else if (Evening != null && !_hasSpentEvening && BattlePassManager.Instance is { BattlePassTutorialDone: true })
        {
            _hasSpentEvening = true;
            Do("spend the evening", Evening());
        }
        else
        {
            _isPacking = null;
            Do("play", _hand.Click(HUDManager.Instance!.TutorialButton(HUDManager.ButtonType.PlayButton)!.Node));
        }
    }

    private void Read(UIScreen screen)
    {
        Doing = $"read {screen.Node.Name}".ToLowerInvariant();
        if (_idle < Reads || screen is MatchIntroScreen) return;
        if (screen is not EndScreen && Dares($"left {screen.Node.Name} in {Chapter}", .5f))
            Do($"leave {screen.Node.Name}", _hand.Strike(Key.Escape));
        else if (Pointed(screen) is { } tile) Follow(screen, tile, isThing: tile.InParents<InventoryItemView>() != null);
        else if (NewestMap(screen) is { } card) Do("choose the new map", _hand.Click(card.Node));
        else if (RobotHand.Button(screen, "Scrap all") is { } scrap) Do("make room", _hand.Click(scrap));
        else if (_isPacking == true && RobotHand.Button(screen, "Auto-equip") is { } fill)
        {
            _isPacking = false;
            Do("put on what there is", _hand.Click(fill));
        }
        else if (Next(screen) is { } button) Do(button.Caption.ToLowerInvariant(), _hand.Click(button.Node));
        else if (screen is not EndScreen && _idle > (screen.FillsWindow ? Looks : Waits))
            Do($"close {screen.Node.Name}".ToLowerInvariant(), _hand.Strike(Key.Escape));
    }

    private static RaidCard? NewestMap(UIScreen screen) =>
        (screen as RaidSelectionScreen)?.RaidCards.LastOrDefault(static card => card.Status == RaidCard.CardStatus.Unlocked);

    /// <summary>Does what a pointing hand shows. An item is tapped twice. Each third time, the button beside it is pressed instead, as by a player who is too
    /// slow for a double tap.</summary>
    private void Follow(UIScreen screen, Node tile, bool isThing)
    {
        if (!isThing) Do("follow the hand", _hand.Click(tile));
        else if (++_taps % 3 == 0 && Next(screen) is { } button) Do("press the button instead", _hand.Click(button.Node));
        else Do("follow the hand", _hand.Click(tile, taps: 2));
    }

    private void Fight()
    {
        if (!Q.IsPlaying || !Q.FP.Exists(Q.Me)) return;
        _hasSpentEvening = false;
        var raid = GameManager.Instance!.PlayData.RaidId;
        if (Q.FP.Global.TimeSpentInRaid > 8 && Dares($"died in {raid} {Chapter}", .01f))
        {
            for (var blow = 0; blow < 3; blow++) MultiplayerManager.Send(new UnaliveCommand { Entity = Q.Me });
            return;
        }
        _fighter.Step();
        Doing = Task is { } task ? $"{task.GetDescription()}" : _fighter.Doing;
    }

    private static Node? Hand(UIScreen screen) =>
        Array.Find(screen.Node.AllInChildren<PointingMark>(), static mark => mark.Node.ActiveInTree)?.Node;

    /// <summary>The node at which a hand points.</summary>
    private static Node? Pointed(UIScreen screen) => Hand(screen)?.Parent;

    /// <summary>The screen's orange button, which leads on. Null: the screen has none that could be pressed now, or something covers it.</summary>
    private static JuicyButton? Next(UIScreen screen) => Array.Find(screen.Node.AllInChildren<JuicyButton>(),
        static button => button is { Interactable: true, Caption.Length: > 0 } and not TabControllerButton
            && button.Style == Engine.Widgets.ButtonStyle.Next && UiHits.Front(RobotHand.At(button.Node)) == button.Node);

    private static Node Way(ScreenType screen) => HUDManager.Instance!.TutorialButton(HUDManager.WayTo(screen))!.Node;

    private static void ThrowAwayWeapons()
    {
        if (PlayerDataManager.Instance!.Stash.GetInventory(ItemType.Weapon) is not { } rack) return;
        foreach (var weapon in rack.InventoryItems.ToArray()) rack.RemoveItem(weapon);
    }

    /// <summary>Whether to make this mistake now. Each is made at most once.</summary>
    private bool Dares(string folly, float chance)
    {
        if (_mischief == null || Follies.Contains(folly) || _mischief.NextSingle() > chance) return false;
        return Follies.Add(folly);
    }

    private void Do(string what, IEnumerable<float> steps)
    {
        Doing = what;
        _gesture = steps.GetEnumerator();
    }
}
