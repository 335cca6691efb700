using QZAttribution.Attribution;

namespace Draskel.Client;

/// <summary>Keeps a friend's invitation link until the player is logged in. It sits on the attribution service's node.</summary>
public sealed class DeepLinkAttribution : Component
{
    private AttributionService? _service;

    protected override void OnCreated()
    {
        Scenes.KeepAlive(Node);
        _service = Node.Get<AttributionService>();
        Log.Info($"The attribution service is {(_service == null ? "missing" : "there")}.");
        _service?.OnDeepLink.Subscribe(this, Follow);
    }

    private void Follow(DeepLink link)
    {
        if (Invitations.InviterIn(link) is { } inviter)
        {
            SocialManager.FriendToAddOnBoot = inviter;
            if (link.IsDeferred) SocialManager.FriendToAddIsFromInstall = true;
        }
        else if (link.Status != DeepLinkStatus.Found)
            _service!.Write("OnDeepLink", link.Status == DeepLinkStatus.NotFound ? "Deep link not found" : "Deep link error");
    }
}
