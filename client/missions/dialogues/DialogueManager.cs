using static Draskel.Accounts.Dialogue;

namespace Draskel.Client;

/// Lets everybody speak in turn. Whatever opens or closes ends all that is being said.
public sealed class DialogueManager : Manager<DialogueManager>
{
    const float HideDelay = .05f;

    readonly List<Dialogue> _queueDialogue = [];
    PositionDialogue previousPosition = PositionDialogue.NONE;

    /// The first line hasn't begun yet: something else has the stage.
    bool isHeld;

    static DialogueUIManager Boxes => DialogueUIManager.Instance!;

    static bool IsStageTaken => IsBehindSplash || UIManager.Instance is { AnimationIcone_ONGOING: true } or { IsMenuOpen: true };

    /// Missions may begin with the game, and speak before anybody can see them.
    static bool IsBehindSplash => InitializationManager.Instance is { _splashCanvas.Active: true };

    /// What is being said now. None: nobody speaks.
    public Dialogue? Current => _queueDialogue.Count > 0 ? _queueDialogue[0] : null;

    /// SkipPrevious: in place of all that is said now or waits for its turn.
    public void DisplayDialogue(Dialogue dialogue, bool SkipPrevious)
    {
        if (SkipPrevious) ForceCleanLastDialogues();
        _queueDialogue.Add(dialogue);
        if (_queueDialogue.Count == 1) Show(dialogue);
    }

    public void DisplayNextDialogue()
    {
        if (_queueDialogue.Count > 0)
        {
            var last = _queueDialogue[0];
            _queueDialogue.RemoveAt(0);
            this.Raise(last.OnDialogueEnd);
        }
        if (_queueDialogue is not [var next, ..])
        {
            CheckEndDialogue();
            return;
        }

        // Nobody wants his screen filled in the middle of something: such a talk goes on in the box, page by page.
        if (next.fullScreen)
        {
            _queueDialogue.RemoveAt(0);
            _queueDialogue.InsertRange(0, PagesOf(next));
        }
        Show(_queueDialogue[0]);
    }

    /// The box waits a moment: the next line may come at once.
    public void CheckEndDialogue()
    {
        if (_queueDialogue.Count > 0) return;
        Boxes.OnDialogueComplete.Unsubscribe(DisplayNextDialogue);
        Invoke(HideDialogueUI, HideDelay);
    }

    /// Also those that nobody has heard begin and end, since something may hang on it. Their calls may ask for new lines, which stay.
    public void ForceCleanLastDialogues()
    {
        if (_queueDialogue.Count == 0) return;
        Dialogue[] dropped = [.. _queueDialogue];
        _queueDialogue.Clear();
        CheckEndDialogue();
        var hasBegun = !isHeld;
        isHeld = false;
        for (var i = 0; i < dropped.Length; i++)
        {
            if (i > 0 || !hasBegun) this.Raise(dropped[i].OnDialogueStart);
            this.Raise(dropped[i].OnDialogueEnd);
        }
    }

    public void ForceHideDialogue()
    {
        ForceCleanLastDialogues();
        if (_queueDialogue.Count > 0) return;
        Boxes.OnDialogueComplete.Unsubscribe(DisplayNextDialogue);
        CancelInvoke(HideDialogueUI);
        HideDialogueUI();
    }

    public void HideDialogueUI()
    {
        Boxes.HideDialogue(previousPosition);
        previousPosition = PositionDialogue.NONE;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        UIScreen.OnOpen.Subscribe(this, MakeRoom);
        UIScreen.OnClose.Subscribe(this, MakeRoom);
        MissionManager.OnDialogue.Subscribe(this, dialogue =>
        {
            DisplayDialogue(dialogue, SkipPrevious: true);

            // Said at home, to somebody who is on his way out already.
            if (GameManager.IsAtHome && UIManager.Instance?.GetScreen<MatchIntroScreen>() is { IsOpen: true }) ForceHideDialogue();
        });

        // The tweens that would have ended the line are gone.
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, ForceHideDialogue);
    }

    protected override void OnFrame()
    {
        if (isHeld && !IsStageTaken) Show(_queueDialogue[0]);
    }

    /// What has waited for a pause to end is said then.
    void MakeRoom(UIScreen screen)
    {
        if (!IsBehindSplash && !(isHeld && screen._pauseGameInSolo)) ForceHideDialogue();
    }

    static IEnumerable<Dialogue> PagesOf(Dialogue talk)
    {
        for (var page = 0; page < talk.texts.Length; page++)
            yield return talk with
            {
                fullScreen = false, text = talk.texts[page], OnDialogueStart = page == 0 ? talk.OnDialogueStart : null!,
                OnDialogueEnd = page == talk.texts.Length - 1 ? talk.OnDialogueEnd : null!,
            };
    }

    void Show(in Dialogue line)
    {
        isHeld = IsStageTaken;
        if (isHeld) return;
        this.Raise(line.OnDialogueStart);
        var speaker = GameAssets.Only<DialogueData>().GetSpeaker(line.Speaker);
        if (line.fullScreen)
        {
            DialogueUIFullManager.Instance!.ShowDialogue(speaker, line);
            return;
        }

        CancelInvoke(HideDialogueUI);
        if (previousPosition != PositionDialogue.NONE && previousPosition != line.Position) Boxes.HideDialogue(previousPosition);
        previousPosition = line.Position;
        Boxes.ShowDialogue(speaker, line, wordPerWord: true);

        // Once, however often a line begins.
        Boxes.OnDialogueComplete.Unsubscribe(DisplayNextDialogue);
        Boxes.OnDialogueComplete.Subscribe(this, DisplayNextDialogue);
    }
}
