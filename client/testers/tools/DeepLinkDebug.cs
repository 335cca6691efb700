using QZAttribution.Attribution;

namespace Draskel.Client;

/// <summary>Adds the component that handles friends' invitation links, as soon as the publisher's listener for links exists.</summary>
public sealed class DeepLinkDebug : Component
{
    protected override void OnCreated()
    {
        Scenes.KeepAlive(Node);
        Run(Attach());
    }

    private static IEnumerator<Wait> Attach()
    {
        yield return Wait.Until(static () => AttributionEventsListener.Instance != null);
        Log.Info("The attribution listener is there.");
        var listener = AttributionEventsListener.Instance!.Node;
        if (listener.Get<DeepLinkAttribution>() == null) listener.Add(new DeepLinkAttribution());
    }
}
