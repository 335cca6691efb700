namespace Draskel.Client;

/// <summary>A button with vibrations, sounds and long presses. While it is disabled, it shakes when the player presses it.</summary>
public class JuicyButton : Button
{
    private const float Pressed = .9f, Seconds = .1f;

    private float _heldTime;
    private bool _isHeld;

    /// <summary>Raised when a button is pressed. The first value says whether it has its own sounds, the second one is the sound to play.</summary>
    public static Notice<bool, Clip?> OnUIButtonClickedDown { get; } = new();
    public static Notice<bool, Clip?> OnUIButtonClickedUp { get; } = new();
    public static Notice<bool, Clip?> OnUIButtonClickFailed { get; } = new();

    /// <summary>The part that shrinks while the button is pressed. If it isn't set, the whole button does.</summary>
    public UiRect Scaled { get => field.OrNone() ?? Rectangle; init; } = null!;

    /// <summary>True: the button also works while <c>UIManager.BlockRaycast</c> blocks the others.</summary>
    public bool IgnoresBlocker { get; init; }
    public bool OverrideSounds { get; init; }
    public Clip? ClickDownSound { get; init; }
    public Clip? ClickUpSound { get; init; }
    public Clip? ClickFailedSound { get; init; }

    /// <summary>The picture of a button that isn't painted by code, and how it looks enabled and disabled.</summary>
    public Image? BackgroundImage { get; init; }
    public Sprite? EnabledSprite { get; init; }
    public Sprite? DisabledSprite { get; init; }

    /// <summary>Seconds until a long press. Zero: there is none.</summary>
    public float HoldTime { get; set; }

    /// <summary>Whether long presses repeat while the button is held.</summary>
    public bool LoopHeld { get; set; }
    public SceneEvent OnLongClick { get; } = new();
    public bool IsPressed { get; private set; }

    public void Enable() => SetState(true);
    public void Disable() => SetState(false);

    /// <summary>Writes into the first label on the button, or else sets its caption.</summary>
    public void SetText(string text)
    {
        if (Node?.InChildren<Text>(inactive: true) is { } label) label.Value = text;
        else Caption = text;
    }

    public void SetState(bool enabled)
    {
        Interactable = enabled;
        BackgroundImage?.Sprite = enabled ? EnabledSprite : DisabledSprite;
    }

    public override void Press(PointerEvent e)
    {
        if (IsBlocked) return;
        base.Press(e);
        if (!Interactable)
        {
            Vibrations.Failure();
            ExtenderUI.FailShake(Scaled);
            OnUIButtonClickFailed.Raise(OverrideSounds, ClickFailedSound);
            return;
        }
        IsPressed = _isHeld = true;
        Tweens.Kill(Scaled, complete: true);
        Scaled.Scale(Pressed, Seconds).Ease(Ease.OutBack);
        Vibrations.Selection();
        OnUIButtonClickedDown.Raise(OverrideSounds, ClickDownSound);
    }

    public override void Release(PointerEvent e)
    {
        base.Release(e);
        LetGo();
    }

    public override void Click(PointerEvent e)
    {
        if (IsBlocked) return;
        base.Click(e);
        OnUIButtonClickedUp.Raise(OverrideSounds, ClickUpSound);
    }

    /// <summary>Counts how long the button has been held. The time isn't reset when the player lets go, so several short presses add up to a long
    /// one.</summary>
    protected override void OnFrame()
    {
        if (!_isHeld || HoldTime <= 0 || !Interactable) return;
        _heldTime += Clock.Delta;
        if (_heldTime < HoldTime) return;
        _isHeld = LoopHeld;
        _heldTime = 0;
        OnLongClick.Raise();
        Vibrations.Selection();
        OnUIButtonClickedUp.Raise(OverrideSounds, OverrideSounds ? ClickUpSound : null);
    }

    protected override void OnDisabled() => LetGo();
    protected override void OnDestroyed() => Tweens.Kill(Scaled);

    private bool IsBlocked => !IgnoresBlocker && UIManager.Instance is { IsRaycastBlocked: true };

    /// <summary>Lets the button grow back to its full size. It has that size at once if the press has stopped all tweens, as leaving a raid does.</summary>
    private void LetGo()
    {
        if (IsPressed) Scaled.Scale(1, Seconds).Ease(Ease.OutBack).OnKill(() => Scaled.LocalScale = Vector3.One);
        IsPressed = _isHeld = false;
    }
}
