using static Draskel.Accounts.Dialogue;

namespace Draskel.Client;

/// Shows lines in a box on the left or on the right. A new speaker slides in.
public sealed class DialogueUIManager : Manager<DialogueUIManager>
{
    const float UsualSeconds = 7, SlideSeconds = .5f, Aside = 1000, MessageDelay = .15f;

    sealed class DialogueData_UI(PositionDialogue position, At usual)
    {
        public PositionDialogue Position => position;
        public DialogueBox Box { get; } = new();
        public Vector2 PositionInitialeDialogue { get; private set; }
        public Sequence? DialogueSequence { get; set; }
        public UiRect DialogueRect => (UiRect)Box.Node;
        public Vector2 Out => PositionInitialeDialogue + new Vector2(position == PositionDialogue.TopLeft ? -Aside : Aside, 0);

        public UiRect Dress() => Box.Dress(usual).Inactive();

        /// A screen has opened since the line began, and the box would slide away over what is read there.
        public bool IsInTheWay => DialogueRect.AnchorMin != Room.Min;

        At Room => UIManager.Instance?.GetVisibleScreen() switch
        {
            EndScreen => corner,
            { FillsWindow: true } => head,
            { ShowsHealth: true } => brim,
            _ => usual,
        };

        /// Where nothing is covered that the player reads or presses now.
        public void FindRoom()
        {
            var at = Room;
            DialogueRect.Place(at);
            PositionInitialeDialogue = at.Anchored;
            if (IsInRaid) PositionInitialeDialogue = PositionInitialeDialogue with { Y = HeightInRaid };
        }

        /// It goes down for news that come while somebody speaks. It doesn't come up again: nobody reads what jumps.
        public void MakeRoomForNews()
        {
            if (!DialogueRect.Active || !IsInRaid || PositionInitialeDialogue.Y == Low || HeightInRaid == High) return;
            PositionInitialeDialogue = PositionInitialeDialogue with { Y = Low };
            DialogueRect.Anchored = DialogueRect.Anchored with { Y = Low };
        }

        bool IsInRaid => position == PositionDialogue.TopLeft && DialogueRect.AnchorMin == usual.Min
            && GameManager.Instance is { currentState: GameManager.State.Game } && UIManager.Instance?.GetVisibleScreen() == null;
    }

    /// Right below the counters, or below the news: further down it would cover the fight.
    const float High = -228, Low = -390;

    // On the left is room between a raid's news and the mission that is followed, on the right under the player's money.
    readonly DialogueData_UI[] DialogueDatas =
    [
        new(PositionDialogue.TopLeft, At.TopLeft(350, Low, DialogueBox.Width, DialogueBox.Height)),
        new(PositionDialogue.TopRight, At.TopRight(-350, -214, DialogueBox.Width, DialogueBox.Height)),
    ];

    // Large screens have room in their heads, an open bag above itself, and a raid's end in a corner.
    static readonly At head = At.Top(0, -86, DialogueBox.Width, DialogueBox.Height);
    static readonly At brim = At.TopLeft(350, -78, DialogueBox.Width, DialogueBox.Height);
    static readonly At corner = At.BottomLeft(350, 100, DialogueBox.Width, DialogueBox.Height);

    DialogueData.Speaker previousSpeaker = new() { NameEnum = SpeakerName.NONE };

    /// A line has been there long enough.
    public Notice OnDialogueComplete { get; } = new();

    static float HeightInRaid => HUDManager.Instance?.AnnouncementDisplayer is { IsCallingOut: true } or { AnnoucementUI.Entries.Count: > 0 } ? Low : High;

    /// The longest that a letter takes.
    public float _intervalMaxWords { get; init; } = .025f;

    public static UiRect Build()
    {
        var manager = new DialogueUIManager();
        var layer = new UiRect("Dialogues", At.Full()) { new Canvas { SortingOrder = Orders.Dialogue }, manager };
        foreach (var data in manager.DialogueDatas)
        {
            layer.Add(data.Dress());
            data.Box.Pressed.Clicked.Subscribe(manager, static () => DialogueManager.Instance?.DisplayNextDialogue());
        }
        return layer;
    }

    /// In a raid the radio speaks where pins stand.
    protected override void OnStarted()
    {
        foreach (var data in DialogueDatas) HUDManager.Instance?.Pins.Avoid(data.DialogueRect);
    }

    protected override void OnFrame()
    {
        foreach (var data in DialogueDatas) data.MakeRoomForNews();
    }

    public void ShowDialogue(DialogueData.Speaker speaker, Dialogue dialogue, bool wordPerWord)
    {
        if (Array.Find(DialogueDatas, data => data.Position == dialogue.Position) is not { } data) return;
        var seconds = dialogue.NoTimer || dialogue.Timer == 0 ? UsualSeconds : dialogue.Timer.ToFloat();
        var isNew = speaker.NameEnum != previousSpeaker.NameEnum || !data.DialogueRect.Active;
        previousSpeaker = speaker;
        data.FindRoom();
        data.DialogueSequence?.Kill();
        data.DialogueRect.Anchored = isNew ? data.Out : data.PositionInitialeDialogue;
        data.DialogueRect.Active = true;

        // In a fight, whoever shoots at what stands behind it means that.
        data.Box.CanBePressed = GameManager.Instance is { currentState: GameManager.State.Lobby };
        data.Box.WritingEffect.Enabled = wordPerWord;
        data.Box.WritingEffect.delayBetweenLetters = Math.Min(seconds / Math.Max(1, dialogue.text.Length), _intervalMaxWords);
        data.Box.Say(speaker.SpriteSpeaker ?? "", speaker.Name ?? "", "");

        var steps = data.DialogueSequence = Tweens.Sequence();
        if (isNew) steps.Append(data.DialogueRect.Anchored(data.PositionInitialeDialogue, SlideSeconds).Ease(Ease.OutBack));
        steps.Interval(MessageDelay).Callback(() => data.Box.Say(speaker.SpriteSpeaker ?? "", speaker.Name ?? "", dialogue.text))
            .Interval(seconds).Callback(() =>
            {
                if (!dialogue.NoTimer) OnDialogueComplete.Raise();
            });
    }

    /// `NONE`: all of them.
    public void HideDialogue(PositionDialogue position)
    {
        foreach (var data in DialogueDatas)
        {
            if (position != PositionDialogue.NONE && data.Position != position) continue;
            data.DialogueSequence?.Kill();
            if (data.IsInTheWay) data.DialogueRect.Active = false;
            if (!data.DialogueRect.Active) continue;
            data.DialogueSequence = Tweens.Sequence().Append(data.DialogueRect.Anchored(data.Out, SlideSeconds).Ease(Ease.InBack))
                .Callback(() => data.DialogueRect.Active = false);
        }
        if (position != PositionDialogue.NONE) previousSpeaker = new() { NameEnum = SpeakerName.NONE };
    }
}
