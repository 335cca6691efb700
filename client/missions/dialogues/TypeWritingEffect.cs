namespace Draskel.Client;

/// <summary>Types the text on the same node letter by letter, whenever the text changes. Tags are never typed.</summary>
public sealed class TypeWritingEffect : Component
{
    private Text _text = null!;
    private string _currentText = "";
    private Coroutine? _typing;

    public float DelayBetweenLetters { get; set; } = .025f;
    public float DelayStartDisplay { get; set; }

    /// <summary>All letters of the text are shown.</summary>
    public bool IsDone { get; private set; }

    protected override void OnCreated() => _text = Node.Get<Text>()!;

    protected override void OnEnabled()
    {
        Clear();
        Text.Changed.Subscribe(this, OnTextChanged);
    }

    /// <summary>Shows the whole text at once, for as long as the effect is disabled.</summary>
    protected override void OnDisabled()
    {
        Clear();
        CancelInvoke(DisplayTextLetterByLetter);
        _text.MaxVisible = int.MaxValue;
        IsDone = true;
        _currentText = "";
        Text.Changed.Unsubscribe(OnTextChanged);
    }

    private void OnTextChanged(Text changed)
    {
        if (changed != _text || _text.Value == _currentText) return;
        Clear();
        CancelInvoke(DisplayTextLetterByLetter);
        if (DelayStartDisplay > 0) Invoke(DisplayTextLetterByLetter, DelayStartDisplay);
        else DisplayTextLetterByLetter();
    }

    private void Clear()
    {
        Stop(_typing);
        _text.MaxVisible = 0;
        IsDone = false;
    }

    private void DisplayTextLetterByLetter()
    {
        _currentText = _text.Value;
        Stop(_typing);
        _typing = Run(TypingSequence());
    }

    /// <summary>Waits by the clock, not by frames: a letter may take less than a frame.</summary>
    private IEnumerator<Wait> TypingSequence()
    {
        var count = _text.CharacterCount;
        var next = Clock.Time;
        for (var i = 0; i <= count; i++)
        {
            _text.MaxVisible = i;
            if (i % 2 == 0) AudioManager.Instance?.PlayTypeWritingAudioClip();
            next += DelayBetweenLetters;
            while (Clock.Time < next) yield return Wait.Frame;
        }
        IsDone = true;
    }
}
