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

    const float delayBetweenTap = 1, Width = 1100, PageHeight = 220, Margin = 32;

    readonly UiRect _exitButton = new("Exit", At.Bottom(0, 90, 360, 88)), _nextButton = new("Next", At.Bottom(0, 90, 360, 88));
    readonly UiRect _parentPreviousDialogue = new("Before", At.Middle(0, 250, Width, 420));
    readonly Text _SpeakerText = HudParts.Label(Theme.Title), _dialogueText = new() { Style = Theme.Body, HitTarget = false };
    readonly List<PreviousDialogueUI> _previousDialogueUIs = [];
    readonly Button _overLay = new() { TakesRing = false };
    UiRect _parent = null!;
    Dialogue _currentDialogue;
    int currentIndexText;

    public static UiRect Build()
    {
        var manager = new DialogueUIFullManager();
        manager._exitButton.Add(new JuicyButton { Caption = "Continue", Style = ButtonStyle.Next, Clicked = { manager.NextDialogue } });
        manager._nextButton.Add(new JuicyButton { Caption = "Next", Style = ButtonStyle.Next, Clicked = { manager.NextDialogue } });
        manager._overLay.Clicked.Subscribe(manager, manager.NextDialogue);
        manager._parentPreviousDialogue.Add(new Row { Vertical = true, Spacing = 16 });
        manager._parent = new UiRect("Talk", At.Full())
        {
            new Plate(Ground.Dim), new UiRect("Press", At.Full()) { manager._overLay }, manager._parentPreviousDialogue,
            new UiRect("Page", At.Middle(0, -100, Width, PageHeight))
            {
                new Plate(), new UiRect("Speaker", At.Top(0, -44, Room, 48)) { manager._SpeakerText },
                new UiRect("Words", At.Full(Margin, 76, Margin, 20)) { manager._dialogueText },
            },
            manager._exitButton, manager._nextButton,
        }.Inactive();
        return new("Talks", At.Full()) { new Canvas { SortingOrder = SortingOrders.Dialogue + 1 }, manager, manager._parent };
    }

    public void ShowDialogue(DialogueData.Speaker speaker, Dialogue dialogue)
    {
        _currentDialogue = dialogue;
        currentIndexText = 0;
        _parent.Active = true;
        _SpeakerText.Value = speaker.Name ?? "";
        foreach (var page in _previousDialogueUIs) page.Node.Destroy();
        _previousDialogueUIs.Clear();
        ShowPage();
    }

    /// <summary>Allows the next press. It is called a moment after a page has appeared, since a hasty player would otherwise skip it unread.</summary>
    public void CanInteract()
    {
        _overLay.Interactable = true;
        var isLast = currentIndexText == _currentDialogue.texts.Length - 1;
        _exitButton.Active = isLast;
        _nextButton.Active = !isLast;
    }

    public void NextDialogue()
    {
        if (++currentIndexText >= _currentDialogue.texts.Length)
        {
            HideDialogue();
            return;
        }

        var before = new PreviousDialogueUI();
        _parentPreviousDialogue.Add(before.Dress(Width));
        before.Init(_currentDialogue.texts[currentIndexText - 1]);
        _previousDialogueUIs.Add(before);
        ShowPage();
    }

    public void HideDialogue()
    {
        _parent.Active = false;
        this.Raise(_currentDialogue.OnDialogueEnd);
    }

    void ShowPage()
    {
        _dialogueText.Value = _currentDialogue.texts[currentIndexText];
        _overLay.Interactable = false;
        _exitButton.Active = false;
        _nextButton.Active = false;
        CancelInvoke(CanInteract);
        Invoke(CanInteract, delayBetweenTap);
    }
}

/// <summary>A page that the player has read.</summary>
sealed class PreviousDialogueUI : Component
{
    readonly Text _textCurrentDialogue = new() { Style = Theme.Body, Color = Theme.Muted.Lighter(.2f), HitTarget = false };

    public UiRect Dress(float width) => new("Before", At.Size(width, 96)) { this, new Plate(Ground.Glass), _textCurrentDialogue };

    public void Init(string dialogue)
    {
        _textCurrentDialogue.Value = dialogue;
        Node.PopIn(.5f);
    }
}
