using static Draskel.Accounts.Dialogue;

namespace Draskel.Client;

/// <summary>Shows lines in a box on the left or on the right. The box slides in for a new speaker.</summary>
public sealed class DialogueUIManager : Manager<DialogueUIManager>
{
    private const float UsualSeconds = 7, SlideSeconds = .5f, Aside = 1000, MessageDelay = .15f;

    private sealed class DialogueDataUI(PositionDialogue position, At usual)
    {
        public PositionDialogue Position => position;
        public DialogueBox Box { get; } = new();
        public Vector2 PositionInitialDialogue { get; private set; }
        public Sequence? DialogueSequence { get; set; }
        public UiRect DialogueRect => (UiRect)Box.Node;
        public bool IsLeft => position == PositionDialogue.TopLeft;
        public float Out => PositionInitialDialogue.X + (IsLeft ? -Aside : Aside);

        /// <summary>The box's horizontal position. Only this changes when the box slides in or out: in a raid, <c>HudLayout</c> sets Y at the same
        /// time.</summary>
        public float X { get => DialogueRect.Anchored.X; set => DialogueRect.Anchored = DialogueRect.Anchored with { X = value }; }

        /// <summary>How much height the box takes in a raid's HUD.</summary>
        public float HeightInRaid
        {
            get
            {
                var isShown = DialogueRect.Active && !IsInTheWay && UIManager.Instance?.GetVisibleScreen() == null;
                return isShown ? DialogueBox.Height : 0;
            }
        }

        public UiRect Dress() => Box.Dress(usual).Inactive();

        /// <summary>Whether a screen has opened or closed since the line began, so that the box should now stand elsewhere. Such a box is hidden at once: it
        /// would slide away over what the player reads.</summary>
        public bool IsInTheWay => DialogueRect.AnchorMin != Room.Min;

        private At Room => UIManager.Instance?.GetVisibleScreen() switch
        {
            EndScreen => Corner,
            { FillsWindow: true } => Client.MenuBackdrop.Words,
            { ShowsHealth: true } => AboveBackpack,
            _ => usual,
        };

        /// <summary>Moves the box to where it covers nothing that the player reads or presses now.</summary>
        public void FindRoom()
        {
            var at = Room;
            if (HeightInRaid == 0 || DialogueRect.AnchorMin != at.Min) DialogueRect.Place(at);
            PositionInitialDialogue = at.Anchored;
            Box.Fit();
        }
    }

    /// <summary>How far below the screen's upper edge the box stands in a raid. It is right below the counters: further down, it would cover the
    /// fight.</summary>
    private const float TopInRaid = 158;

    // Where the two boxes stand if no screen is open. Their heights only count at home, where the right box stands below the player's money. In a raid,
    // `HudLayout` sets the heights: see `TopInRaid`.
    private readonly DialogueDataUI[] _dialogueData =
    [
        new(PositionDialogue.TopLeft, At.TopLeft(350, -390, DialogueBox.Width, DialogueBox.Height)),
        new(PositionDialogue.TopRight, At.TopRight(-350, -214, DialogueBox.Width, DialogueBox.Height)),
    ];

    // Where the box stands while the backpack is open, and at the end of a raid.
    private static readonly At AboveBackpack = At.TopLeft(350, -78, DialogueBox.Width, DialogueBox.Height);
    private static readonly At Corner = At.BottomLeft(350, 68, DialogueBox.Width, MenuBackdrop.Top - 8);

    private DialogueData.Speaker _previousSpeaker = new() { NameEnum = SpeakerName.None };

    /// <summary>A line was shown for its whole time.</summary>
    public Notice OnDialogueComplete { get; } = new();

    /// <summary>Seconds. How long it takes at most to type a letter.</summary>
    public float IntervalMaxWords { get; init; } = .025f;

    public static UiRect Build()
    {
        var manager = new DialogueUIManager();
        var layer = new UiRect("Dialogues", At.Full()) { new Canvas { SortingOrder = SortingOrders.Dialogue }, manager };
        foreach (var data in manager._dialogueData)
        {
            layer.Add(data.Dress());
            data.Box.Pressed.Clicked.Subscribe(manager, static () => DialogueManager.Instance?.DisplayNextDialogue());
        }
        return layer;
    }

    protected override void OnStarted()
    {
        if (HUDManager.Instance?.HudLayout is not { } layout) return;
        foreach (var data in _dialogueData)
        {
            if (data.IsLeft) layout.AtLeft(data.DialogueRect, TopInRaid, () => data.HeightInRaid);
            else layout.AtRight(data.DialogueRect, TopInRaid, () => data.HeightInRaid);
        }
    }

    public void ShowDialogue(DialogueData.Speaker speaker, Dialogue dialogue, bool wordPerWord)
    {
        if (Array.Find(_dialogueData, data => data.Position == dialogue.Position) is not { } data) return;
        var seconds = dialogue.NoTimer || dialogue.Timer == 0 ? UsualSeconds : dialogue.Timer.ToFloat();
        var isNew = speaker.NameEnum != _previousSpeaker.NameEnum || !data.DialogueRect.Active;
        _previousSpeaker = speaker;
        data.FindRoom();
        data.DialogueSequence?.Kill();
        data.X = isNew ? data.Out : data.PositionInitialDialogue.X;
        data.DialogueRect.Active = true;

        // In a raid, presses go through the box, since the player wants to shoot at what stands behind it.
        data.Box.CanBePressed = GameManager.IsAtHome;
        data.Box.WritingEffect.Enabled = wordPerWord;
        data.Box.WritingEffect.DelayBetweenLetters = Math.Min(seconds / Math.Max(1, dialogue.Text.Length), IntervalMaxWords);
        data.Box.Say(speaker.SpriteSpeaker ?? "", speaker.Name ?? "", "");

        var steps = data.DialogueSequence = Tweens.Sequence();
        if (isNew) steps.Append(Slide(data, data.PositionInitialDialogue.X).Ease(Ease.OutBack));
        steps.Interval(MessageDelay).Callback(() => data.Box.Say(speaker.SpriteSpeaker ?? "", speaker.Name ?? "", dialogue.Text))
            .Interval(seconds).Callback(() =>
            {
                if (!dialogue.NoTimer) OnDialogueComplete.Raise();
            });
    }

    /// <summary>Hides the box at this position. <c>None</c>: hides both boxes.</summary>
    public void HideDialogue(PositionDialogue position)
    {
        foreach (var data in _dialogueData)
        {
            if (position != PositionDialogue.None && data.Position != position) continue;
            data.DialogueSequence?.Kill();
            if (data.IsInTheWay) data.DialogueRect.Active = false;
            if (!data.DialogueRect.Active) continue;
            data.DialogueSequence = Tweens.Sequence().Append(Slide(data, data.Out).Ease(Ease.InBack))
                .Callback(() => data.DialogueRect.Active = false);
        }
        if (position != PositionDialogue.None) _previousSpeaker = new() { NameEnum = SpeakerName.None };
    }

    private static Tween Slide(DialogueDataUI data, float to) => Tweens.To(data.DialogueRect, () => data.X, x => data.X = x, to, SlideSeconds);
}
