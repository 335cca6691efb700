namespace Draskel.Client;

/// <summary>Types the text on the same node letter by letter, whenever the text changes. Tags are never typed.</summary>
public sealed class TypeWritingEffect : Component
{
    Text text = null!;
    string currentText = "";
    Coroutine? typing;

    public float delayBetweenLetters { get; set; } = .025f;
    public float delayStartDisplay { get; set; }

    /// <summary>All letters of the text are shown.</summary>
    public bool IsDone { get; private set; }

    protected override void OnCreated() => text = Node.Get<Text>()!;

    protected override void OnEnabled()
    {
        Clear();
        Text.Changed.Subscribe(this, ON_TEXT_CHANGED);
    }

    /// <summary>Shows the whole text at once, for as long as the effect is disabled.</summary>
    protected override void OnDisabled()
    {
        Clear();
        CancelInvoke(DisplayTextLetterByLetter);
        text.MaxVisible = int.MaxValue;
        IsDone = true;
        currentText = "";
        Text.Changed.Unsubscribe(ON_TEXT_CHANGED);
    }

    void ON_TEXT_CHANGED(Text changed)
    {
        if (changed != text || text.Value == currentText) return;
        Clear();
        CancelInvoke(DisplayTextLetterByLetter);
        if (delayStartDisplay > 0) Invoke(DisplayTextLetterByLetter, delayStartDisplay);
        else DisplayTextLetterByLetter();
    }

    void Clear()
    {
        Stop(typing);
        text.MaxVisible = 0;
        IsDone = false;
    }

    void DisplayTextLetterByLetter()
    {
        currentText = text.Value;
        Stop(typing);
        typing = Run(TypingSequence());
    }

    /// <summary>Waits by the clock, not by frames: a letter may take less than a frame.</summary>
    IEnumerator<Wait> TypingSequence()
    {
        var count = text.CharacterCount;
        var next = Clock.Time;
        for (var i = 0; i <= count; i++)
        {
            text.MaxVisible = i;
            if (i % 2 == 0) AudioManager.Instance?.PlayTypeWritingAudioClip();
            next += delayBetweenLetters;
            while (Clock.Time < next) yield return Wait.Frame;
        }
        IsDone = true;
    }
}
