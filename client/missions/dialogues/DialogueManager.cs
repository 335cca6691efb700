using static Draskel.Accounts.Dialogue;

namespace Draskel.Client;

/// <summary>Shows the lines of dialogues in turn. Most screens end all of them when they open or close (<c>EndLinesFor</c>).</summary>
public sealed class DialogueManager : Manager<DialogueManager>
{
    private const float HideDelay = .05f;

    private readonly List<Dialogue> _queueDialogue = [];
    private PositionDialogue _previousPosition = PositionDialogue.None;

    /// <summary>True: the first line hasn't begun yet, since something else has the player's attention.</summary>
    private bool _isHeld;

    private static DialogueUIManager Boxes => DialogueUIManager.Instance!;

    private static bool IsStageTaken => IsBehindSplash || UIManager.Instance is { AnimationIconOngoing: true } or { IsMenuOpen: true };

    /// <summary>Whether the splash screen still covers everything. Missions may begin with the game, and start a dialogue behind the splash screen.</summary>
    private static bool IsBehindSplash => InitializationManager.Instance is { SplashCanvas.Active: true };

    /// <summary>The first line in the queue, which is shown or waits to be shown. Null: nobody speaks.</summary>
    public Dialogue? Current => _queueDialogue.Count > 0 ? _queueDialogue[0] : null;

    /// <summary><c>skipPrevious</c>: the line replaces all others, the one that is shown and those that wait for their turn.</summary>
    public void DisplayDialogue(Dialogue dialogue, bool skipPrevious)
    {
        if (skipPrevious) ForceCleanLastDialogues();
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

        // If a dialogue that fills the screen follows other lines, it would disturb the player. It is shown in the small box instead, page by page.
        if (next.FullScreen)
        {
            _queueDialogue.RemoveAt(0);
            _queueDialogue.InsertRange(0, PagesOf(next));
        }
        Show(_queueDialogue[0]);
    }

    /// <summary>Hides the box if no line is left. This waits for a moment, since a new line may come at once.</summary>
    public void CheckEndDialogue()
    {
        if (_queueDialogue.Count > 0) return;
        Boxes.OnDialogueComplete.Unsubscribe(DisplayNextDialogue);
        Invoke(HideDialogueUI, HideDelay);
    }

    /// <summary>Ends all lines. The story may depend on the calls that a line contains (see <c>StoryCalls</c>), so these are made even for lines that were
    /// never shown. Lines that are added by these calls are kept.</summary>
    public void ForceCleanLastDialogues()
    {
        if (_queueDialogue.Count == 0) return;
        Dialogue[] dropped = [.. _queueDialogue];
        _queueDialogue.Clear();
        CheckEndDialogue();
        var hasBegun = !_isHeld;
        _isHeld = false;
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
        Boxes.HideDialogue(_previousPosition);
        _previousPosition = PositionDialogue.None;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        UIScreen.OnOpen.Subscribe(this, EndLinesFor);
        UIScreen.OnClose.Subscribe(this, EndLinesFor);
        MissionManager.OnDialogue.Subscribe(this, dialogue =>
        {
            DisplayDialogue(dialogue, skipPrevious: true);

            // Drops a line that is meant for home if the player is already leaving for a raid.
            if (GameManager.IsAtHome && UIManager.Instance?.GetScreen<MatchIntroScreen>() is { IsOpen: true }) ForceHideDialogue();
        });

        // Ends all lines when a session ends, since this has killed the tweens that would have ended them.
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, ForceHideDialogue);
    }

    protected override void OnFrame()
    {
        if (_isHeld && !IsStageTaken) Show(_queueDialogue[0]);
    }

    /// <summary>Ends all lines when a screen opens or closes. Lines are kept while the splash screen covers everything, and lines that wait are kept if the
    /// screen pauses the game.</summary>
    private void EndLinesFor(UIScreen screen)
    {
        if (!IsBehindSplash && !(_isHeld && screen.PauseGameInSolo)) ForceHideDialogue();
    }

    private static IEnumerable<Dialogue> PagesOf(Dialogue talk)
    {
        for (var page = 0; page < talk.Texts.Length; page++)
            yield return talk with
            {
                FullScreen = false, Text = talk.Texts[page], OnDialogueStart = page == 0 ? talk.OnDialogueStart : null!,
                OnDialogueEnd = page == talk.Texts.Length - 1 ? talk.OnDialogueEnd : null!,
            };
    }

    private void Show(in Dialogue line)
    {
        _isHeld = IsStageTaken;
        if (_isHeld) return;
        this.Raise(line.OnDialogueStart);
        var speaker = GameAssets.Only<DialogueData>().GetSpeaker(line.Speaker);
        if (line.FullScreen)
        {
            DialogueUIFullManager.Instance!.ShowDialogue(speaker, line);
            return;
        }

        CancelInvoke(HideDialogueUI);
        if (_previousPosition != PositionDialogue.None && _previousPosition != line.Position) Boxes.HideDialogue(_previousPosition);
        _previousPosition = line.Position;
        Boxes.ShowDialogue(speaker, line, wordPerWord: true);

        // Removes the last line's subscription first, so that the handler runs only once for each line.
        Boxes.OnDialogueComplete.Unsubscribe(DisplayNextDialogue);
        Boxes.OnDialogueComplete.Subscribe(this, DisplayNextDialogue);
    }
}
