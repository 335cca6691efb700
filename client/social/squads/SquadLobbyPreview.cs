namespace Draskel.Client;

/// The squad in the yard, as long as its screen is open.
public sealed class SquadLobbyPreview : Component
{
    public required SquadMemberPreview[] squadMemberPreviews { get; init; }

    public static Node Build()
    {
        Node[] places = [.. Enumerable.Range(0, SocialManager.SQUAD_SIZE).Select(static _ => SquadMemberPreview.Build())];
        var preview = new SquadLobbyPreview { squadMemberPreviews = [.. places.Select(static place => place.Get<SquadMemberPreview>()!)] };
        return new Node("Squad in the yard") { preview, places }.Inactive();
    }

    /// Each place shows the member of its number.
    public void Refresh()
    {
        var members = SocialManager.Instance?.SquadMembers ?? [];
        for (var i = 0; i < squadMemberPreviews.Length; i++) squadMemberPreviews[i].SetSquadMember(members.ElementAtOrDefault(i));
    }

    protected override void OnEnabled()
    {
        SocialManager.OnSquadMemberJoined.Subscribe(this, OnMembersChanged);
        SocialManager.OnSquadMemberLeft.Subscribe(this, OnMembersChanged);
        SocialManager.OnSquadCreated.Subscribe(this, OnSquadChanged);
        SocialManager.OnSquadJoined.Subscribe(this, OnSquadChanged);
        GameManager.OnLocalPlayerViewCreatedEvent.Subscribe(this, Refresh);
        Refresh();
    }

    protected override void OnDisabled()
    {
        SocialManager.OnSquadMemberJoined.Unsubscribe(OnMembersChanged);
        SocialManager.OnSquadMemberLeft.Unsubscribe(OnMembersChanged);
        SocialManager.OnSquadCreated.Unsubscribe(OnSquadChanged);
        SocialManager.OnSquadJoined.Unsubscribe(OnSquadChanged);
        GameManager.OnLocalPlayerViewCreatedEvent.Unsubscribe(Refresh);
    }

    void OnMembersChanged(SquadMember? member) => Refresh();
    void OnSquadChanged(Online.Party squad) => Refresh();
}
