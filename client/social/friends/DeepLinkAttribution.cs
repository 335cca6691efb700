using QZAttribution.Attribution;

namespace Draskel.Client;

/// Hands a friend's invitation on. It sits on the attribution service's node.
public sealed class DeepLinkAttribution : Component
{
    AttributionService? service;

    protected override void OnCreated()
    {
        Scenes.KeepAlive(Node);
        service = Node.Get<AttributionService>();
        Log.Info($"The attribution service is {(service == null ? "missing" : "there")}.");
        service?.OnDeepLink.Subscribe(this, Follow);
    }

    protected override void OnDestroyed() => service?.OnDeepLink.Unsubscribe(Follow);

    void Follow(DeepLink link)
    {
        switch (link.Status)
        {
            case DeepLinkStatus.NotFound:
                service!.Write("OnDeepLink", "Deep link not found");
                break;
            case DeepLinkStatus.Found when link is { Value: "FRIEND_INVITE", Parameter.Length: > 0 }:
                SocialManager.FriendToAddOnBoot = link.Parameter;
                if (link.IsDeferred) SocialManager.FriendToAddIsFromInstall = true;
                break;
            case DeepLinkStatus.Found:
                break;
            default:
                service!.Write("OnDeepLink", "Deep link error");
                break;
        }
    }
}
