using QZAttribution.Attribution;

namespace Draskel.Client;

/// Links can be followed as soon as somebody listens for them.
public sealed class DeepLinkDebug : Component
{
    protected override void OnCreated()
    {
        Scenes.KeepAlive(Node);
        Run(Attach());
    }

    static IEnumerator<Wait> Attach()
    {
        yield return Wait.Until(static () => AttributionEventsListener.Instance != null);
        Log.Info("The attribution listener is there.");
        var listener = AttributionEventsListener.Instance!.Node;
        if (listener.Get<DeepLinkAttribution>() == null) listener.Add(new DeepLinkAttribution());
    }
}
