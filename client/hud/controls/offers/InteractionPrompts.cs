using Draskel.Engine.Widgets;
using static Draskel.Client.ContextualActionButtonController;

namespace Draskel.Client;

/// <summary>What the contextual buttons offer when the local player comes near a thing or a character.</summary>
public sealed partial class InteractionPrompts : Manager<InteractionPrompts>
{
    /// <summary>Up to this distance, the helicopter is offered on the second button while a mate is down.</summary>
    private const int NearMate = 10;

    /// <summary>How long a press may still be meant for what was under the player's finger before: another offer, a box that has closed, or a weapon that he has
    /// just taken. Until then, no press calls or boards the helicopter, swaps his weapon, or opens a box again.</summary>
    private const float SecondsOfHaste = .6f;
    private float _hasteEnds;

    private sealed record Prompt(EntityHandle About, string Action, string Context, int Icon, Action Click)
    {
        /// <summary>The second offer for the same thing.</summary>
        public Prompt? Other { get; init; }

        /// <summary>The offer is possible but hardly worthwhile, such as an empty box. Its button doesn't stand out.</summary>
        public bool IsCalm { get; init; }

        /// <summary>This offer without its second one. If it doesn't name its thing, it takes the name from the second one. A method, since a record's text
        /// contains all its properties: as one of them, this offer would contain itself without end.</summary>
        public Prompt Alone() => this with { Context = Context.Length > 0 ? Context : Other?.Context ?? "" };

        /// <summary>Whether the offer is about a character who is down. It comes before items on the ground.</summary>
        public bool IsUrgent => Icon is AssistIcon or ExecuteIcon;

        public bool IsMate => Icon == AssistIcon;

        public int Rank => IsMate ? 2 : IsUrgent ? 1 : 0;
    }

    /// <summary>The present offer about a thing or a character, such as a box or a mate who is down. Null: there is none. The offer of an item or of the way
    /// out may hide it.</summary>
    private Prompt? _standing;
    private bool _hadFreeHands, _wasNearFallenMate;

    public required ContextualActionButtonController ContextualActionButton { get; init; }
    public required ContextualActionButtonController SecondContextualActionButton { get; init; }

    /// <summary>Opens a screen that compares a weapon on the ground with the player's own.</summary>
    public required ContextualActionButtonController CompareButton { get; init; }

    /// <summary>Whether equipment on the ground has a second button, which puts it on.</summary>
    public bool DebugSceneMode { get; init; }

    public static UiRect Build()
    {
        var upper = ContextualActionButtonController.Build(264, Key.G, ButtonStyle.Second, out var second);
        var lower = ContextualActionButtonController.Build(176, Key.F, ButtonStyle.Next, out var first);
        var top = ContextualActionButtonController.Build(352, Key.C, ButtonStyle.Second, out var third);
        var offers = new InteractionPrompts { ContextualActionButton = first, SecondContextualActionButton = second, CompareButton = third, DebugSceneMode = true };
        return new("Offers", At.Full()) { offers, lower, upper, top };
    }

    /// <summary>Offers to open a container. The offer of a shared container stays after the press, because it can be opened again.</summary>
    public void ShowOpenContainerButton(EntityHandle container, string context, bool isSoloContainer) =>
        Offer(container, "Open", context, OpenCrateIcon, () =>
        {
            if (Clock.Time < _hasteEnds && Q.FP.TryGet(container, out Container box) && box.AlreadyOpen)
            {
                // An empty box stays closed until the player has paused.
                if (IsEmptied(container)) BeginHaste();
                return;
            }
            Interact(container);
            ContextualActionButton.TutorialFinger.Active = false;
            if (isSoloContainer) HideContextualActionButton();
        });

    public void ShowPickUpPerkButton(string namePerk, string context, Action collect) =>
        OfferOnce(EntityHandle.None, $"Pick Up {namePerk}", context, OpenCrateIcon, collect);

    public void ShowUseHealingStationButton(EntityHandle station, string context) =>
        OfferOnce(station, "Use", context, UseHealingStationIcon, () => Interact(station));

    public void ShowHackAutomaticTurretButton(EntityHandle turret, string context) =>
        OfferOnce(turret, "Hack", context, HackAutomaticTurretIcon, () => Interact(turret));

    public void ShowExecuteButton(EntityHandle character) => Offer(character, "Execute", "", ExecuteIcon, () =>
    {
        if (TryReach(character, "Target is being revived")) Tracking.TrackEvent("Raid_Execute");
    });

    public void ShowAssistButton(EntityHandle character) =>
        Offer(character, "Assist", "", AssistIcon, () => TryReach(character, "Target is already being assisted"));

    /// <summary>Ends the offer about a thing or a character. Items in reach keep their offer.</summary>
    public void HideContextualActionButton()
    {
        _standing = null;
        ShowWhatRemains();
    }

    /// <summary>Ends the offer about <c>left</c>, from which the player has walked away. An offer about something else stays.</summary>
    public void HideContextualActionButton(EntityHandle left)
    {
        if (left == _standing?.About) HideContextualActionButton();
    }

    /// <summary>For a moment, ignores presses that may come too late. Called when a box closes, too: it does so by itself when it is empty or its player is hit,
    /// and he easily presses the key that takes its items once more.</summary>
    public void BeginHaste() => _hasteEnds = Clock.Time + SecondsOfHaste;

    public void DisplayTutorialInteract(bool display)
    {
        ContextualActionButton.TutorialFinger.Active = display;
        if (DebugSceneMode) SecondContextualActionButton.TutorialFinger.Active = display;
    }

    public void DisplayTutorialInteractEquip()
    {
        ContextualActionButton.TutorialFinger.Active = false;
        if (DebugSceneMode) SecondContextualActionButton.TutorialFinger.Active = true;
    }

    public void SetEnableContextButton(bool first, bool second)
    {
        ContextualActionButton.JuicyButton.Interactable = first;
        if (!DebugSceneMode) return;
        SecondContextualActionButton.JuicyButton.Interactable = second;

        // The hand must not point at a button that can't be pressed.
        SecondContextualActionButton.TutorialFinger.Active &= second;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        FollowPickables();
        FollowExit();
        SimulationEvents.Subscribe<EventKilled>(this, killed =>
        {
            if (Q.IsMe(killed.Character) && GameManager.Instance!.PlayData.GameMode == GameMode.Raid) HideButtons();
        });
        SimulationEvents.Subscribe<EventContainerEmpty>(this, box =>
        {
            if (box.Container == _standing?.About) ShowWhatRemains();
        });
        SimulationEvents.Subscribe<EventExecutionEnded>(this, execution =>
        {
            if (Q.IsMe(execution.Aggressor)) ShowWhatRemains();
        });
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, ForgetSession);
    }

    private void Offer(EntityHandle about, string action, string context, int icon, Action click)
    {
        var next = new Prompt(about, action, context, icon, click);

        // An offer about a character who is down isn't replaced by one about a thing, and the offer to help a mate isn't replaced by one to execute an enemy.
        // `PlayerView.OfferAgain` repeats the other offers later.
        if (_standing is { } person && person.Rank > next.Rank && Q.FP.IsDown(person.About)) return;
        _standing = next;
        ShowWhatRemains();
    }

    private void OfferOnce(EntityHandle about, string action, string context, int icon, Action click) => Offer(about, action, context, icon, () =>
    {
        click();
        HideContextualActionButton();
    });

    /// <summary>Puts the offers that are possible now on the two buttons. The way out comes first, except near a mate who is down. Another offer can stand
    /// beside it, because loot often lies where squads wait for the helicopter. An offer that was hidden returns here, since no event would raise it a second
    /// time.</summary>
    private void ShowWhatRemains()
    {
        var (thing, exit) = CanAct ? (FindThing(), FindExit()) : (null, null);
        var beside = thing is { IsCalm: false } ? thing.Alone() : null;

        // Near a mate who is down, the way out has the second key. Otherwise, a press that should help him up would take the player away and leave the mate
        // to die. The press may come a moment too early, or just after an enemy has pushed the player aside.
        var (first, second) = exit == null ? (thing, thing?.Other) : IsNearFallenMate ? (beside, exit) : (exit, beside);
        var leaving = first == exit ? ContextualActionButton : SecondContextualActionButton;
        if (exit != null && leaving.IsShown && !IsExit(leaving)) BeginHaste();
        OfferedItem = thing != null && PickableEncounters.Contains(thing.About) ? thing.About : default;
        CompareButton.Hide();
        ContextualActionButton.JuicyButton.Style = first is { IsCalm: true } ? ButtonStyle.Second : ButtonStyle.Next;
        Put(first, ContextualActionButton);
        Put(second, SecondContextualActionButton);

        static void Put(Prompt? prompt, ContextualActionButtonController button)
        {
            if (prompt == null) button.Hide();
            else button.Show(prompt.Action, prompt.Context, prompt.Icon, prompt.Click);
        }
    }

    /// <summary>Characters who are down come first, then items, then things. An item that fits nowhere comes last, so that it doesn't hide the offer of a
    /// box.</summary>
    private Prompt? FindThing()
    {
        var still = _standing is { } thing && (thing.About.IsNone || Q.FP.Exists(thing.About)) ? thing : null;
        if (still is { IsUrgent: true }) return still;
        if (still != null && IsEmptied(still.About)) still = still with { Context = $"{still.Context} (empty)", IsCalm = true };
        return FindItem(thatFits: true) ?? still ?? FindItem(thatFits: false);
    }

    /// <summary>Updates the buttons when the player becomes able to act, or no longer is: no event says when a stun is over. Does the same when he comes near a
    /// mate who is down, or no longer is near one.</summary>
    private void FollowPlayer()
    {
        var (isAble, isNearMate) = (CanAct, IsNearFallenMate);
        if ((isAble, isNearMate) == (_hadFreeHands, _wasNearFallenMate)) return;
        (_hadFreeHands, _wasNearFallenMate) = (isAble, isNearMate);
        ShowWhatRemains();
    }

    private void HideButtons()
    {
        OfferedItem = default;
        ContextualActionButton.Hide();
        SecondContextualActionButton.Hide();
        CompareButton.Hide();
    }

    /// <summary>Drops all offers at the end of a session: the next one uses the same handles for other entities.</summary>
    private void ForgetSession()
    {
        PickableEncounters.Clear();
        _standing = null;
        _justDropped = default;
        HideButtons();
    }

    /// <summary>Asks the raid to let the player help or execute a character who is down. If another player already kneels there, the player reads
    /// <c>whenTaken</c> instead.</summary>
    private bool TryReach(EntityHandle character, string whenTaken)
    {
        if (!Q.IsRunning || !Q.FP.TryGet(character, out LastStand lastStand)) return false;
        if (lastStand.AssistingEntity.IsNone)
        {
            Interact(character);
            _standing = null;
            HideUntilAnswered();
            return true;
        }
        GameManager.Instance?.GetPlayerView(Q.Me)?.TryShowFeedback(whenTaken, "", RefusalColors, priority: 0);
        HideContextualActionButton();
        return false;
    }

    private static bool IsExit(ContextualActionButtonController button) => button is { IsShown: true, Glyph: CallHelicopterIcon or ExtractIcon };

    private static bool IsEmptied(EntityHandle thing) =>
        Q.FP.TryGet(thing, out Container box) && box.AlreadyOpen && Q.FP.TryGet(thing, out Inventory inventory)
        && Q.FP.Heap.List(inventory.InventoryItems).Count == 0;

    private static void Interact(EntityHandle thing) => MultiplayerManager.Send(new InteractCommand { Interactable = thing });

    private static TextGradient? RefusalColors => GameSettings.Instance.GetGradient(GameSettings.ColorGradientType.RarityUnique);

    private static bool CanAct => Q.IsRunning && Q.FP.HasFreeHands(Q.Me);

    /// <summary>Whether a mate lies on the ground so near that the player may be on his way to him.</summary>
    private static bool IsNearFallenMate
    {
        get
        {
            if (!Q.FP.TryGet(Q.Me, out Transform3D here)) return false;
            foreach (var mate in Q.FP.Each<LastStand, PlayerLink, Transform3D>())
            {
                if (!Q.FP.IsDown(mate) || Q.IsMe(mate) || !GameManager.Instance!.IsInSameTeamAsLocal(mate)) continue;
                if (FixedVector3.Distance(here.Position, Q.FP.Ref<Transform3D>(mate).Position) < NearMate) return true;
            }
            return false;
        }
    }
}
