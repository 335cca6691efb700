using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Shows a dialogue that fills the screen, page by page. Pages that the player has read stay visible above the new one.</summary>
public sealed class DialogueUIFullManager : Manager<DialogueUIFullManager>
{
    /// <summary>How wide a page's text may be, and how many lines it may take.</summary>
    public const float Room = Width - 2 * Margin;
    public const int Lines = 3;

    private const float DelayBetweenTap = 1, Width = 1100, PageHeight = 220, Margin = 32;

    private readonly UiRect _exitButton = new("Exit", At.Bottom(0, 90, 360, 88)), _nextButton = new("Next", At.Bottom(0, 90, 360, 88));
    private readonly UiRect _parentPreviousDialogue = new("Before", At.Middle(0, 250, Width, 420));
    private readonly Text _speakerText = HudParts.Label(Theme.Title), _dialogueText = new() { Style = Theme.Body, HitTarget = false };
    private readonly List<PreviousDialogueUI> _previousDialogueUIs = [];
    private readonly Button _overlay = new() { TakesRing = false };
    private UiRect _parent = null!;
    private Dialogue _currentDialogue;
    private int _currentIndexText;

    public static UiRect Build()
    {
        var manager = new DialogueUIFullManager();
        manager._exitButton.Add(new JuicyButton { Caption = "Continue", Style = ButtonStyle.Next, Clicked = { manager.NextDialogue } });
        manager._nextButton.Add(new JuicyButton { Caption = "Next", Style = ButtonStyle.Next, Clicked = { manager.NextDialogue } });
        manager._overlay.Clicked.Subscribe(manager, manager.NextDialogue);
        manager._parentPreviousDialogue.Add(new Row { Vertical = true, Spacing = 16 });
        manager._parent = new UiRect("Talk", At.Full())
        {
            new Plate(PlateStyle.Dim), new UiRect("Press", At.Full()) { manager._overlay }, manager._parentPreviousDialogue,
            new UiRect("Page", At.Middle(0, -100, Width, PageHeight))
            {
                new Plate(), new UiRect("Speaker", At.Top(0, -44, Room, 48)) { manager._speakerText },
                new UiRect("Words", At.Full(Margin, 76, Margin, 20)) { manager._dialogueText },
            },
            manager._exitButton, manager._nextButton,
        }.Inactive();
        return new("Talks", At.Full()) { new Canvas { SortingOrder = SortingOrders.Dialogue + 1 }, manager, manager._parent };
    }

    public void ShowDialogue(DialogueData.Speaker speaker, Dialogue dialogue)
    {
        _currentDialogue = dialogue;
        _currentIndexText = 0;
        _parent.Active = true;
        _speakerText.Value = speaker.Name ?? "";
        foreach (var page in _previousDialogueUIs) page.Node.Destroy();
        _previousDialogueUIs.Clear();
        ShowPage();
    }

    /// <summary>Allows the next press. It is called a moment after a page has appeared, since a hasty player would otherwise skip it unread.</summary>
    public void CanInteract()
    {
        _overlay.Interactable = true;
        var isLast = _currentIndexText == _currentDialogue.Texts.Length - 1;
        _exitButton.Active = isLast;
        _nextButton.Active = !isLast;
    }

    public void NextDialogue()
    {
        if (++_currentIndexText >= _currentDialogue.Texts.Length)
        {
            HideDialogue();
            return;
        }

        var before = new PreviousDialogueUI();
        _parentPreviousDialogue.Add(before.Dress(Width));
        before.Init(_currentDialogue.Texts[_currentIndexText - 1]);
        _previousDialogueUIs.Add(before);
        ShowPage();
    }

    /// <summary>Hides the dialogue after its last page, and lets the manager end it and go on to the next line. The manager may have ended it already, when another
    /// screen opened.</summary>
    public void HideDialogue()
    {
        _parent.Active = false;
        if (DialogueManager.Instance is { Current: { } first } talk && first.Texts == _currentDialogue.Texts) talk.DisplayNextDialogue();
    }

    private void ShowPage()
    {
        _dialogueText.Value = _currentDialogue.Texts[_currentIndexText];
        _overlay.Interactable = false;
        _exitButton.Active = false;
        _nextButton.Active = false;
        CancelInvoke(CanInteract);
        Invoke(CanInteract, DelayBetweenTap);
    }
}

/// <summary>A page that the player has read.</summary>
internal sealed class PreviousDialogueUI : Component
{
    private readonly Text _textCurrentDialogue = new() { Style = Theme.Body, Color = Theme.Muted.Lighter(.2f), HitTarget = false };

    public UiRect Dress(float width) => new("Before", At.Size(width, 96)) { this, new Plate(PlateStyle.Glass), _textCurrentDialogue };

    public void Init(string dialogue)
    {
        _textCurrentDialogue.Value = dialogue;
        Node.PopIn(.5f);
    }
}
