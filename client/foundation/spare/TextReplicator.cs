namespace Draskel.Client;

public sealed class TextReplicator : PeriodicCopier
{
    public Text? TextToReplicate { get; set; }

    public TextReplicator() => UpdateRate = .1f;

    public void UpdateText() => CopyNow();

    protected override void Copy()
    {
        if (TextToReplicate.OrNone() is { } other && Node.Get<Text>() is { } own) own.Value = other.Value;
    }
}
