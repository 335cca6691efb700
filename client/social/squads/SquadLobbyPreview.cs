namespace Draskel.Client;

/// <summary>The squad in the yard, as long as its screen is open.</summary>
public sealed class SquadLobbyPreview : Component
{
    /// <summary>Where the members stand in the yard, by their index. The player himself stands in the middle and is one of the first two members, so these two
    /// indices share a place. In squads of two, the third place stays free.</summary>
    private static readonly Vector3[] Beside = [new(-1.5f, 0, -.3f), new(-1.5f, 0, -.3f), new(1.5f, 0, -.3f)];

    public required SquadMemberPreview[] SquadMemberPreviews { get; init; }

    public static Node Build()
    {
        Node[] places = [.. Beside.Select(SquadMemberPreview.Build)];
        var preview = new SquadLobbyPreview { SquadMemberPreviews = [.. places.Select(static place => place.Get<SquadMemberPreview>()!)] };
        return new Node("Squad in the yard") { preview, places }.Inactive();
    }

    /// <summary>Shows each member at the place of his index.</summary>
    public void Refresh()
    {
        var members = SocialManager.Instance?.Squad.Members ?? [];
        for (var i = 0; i < SquadMemberPreviews.Length; i++) SquadMemberPreviews[i].SetSquadMember(members.ElementAtOrDefault(i));
    }

    protected override void OnEnabled()
    {
        SocialManager.Notices.OnSquadChanged.Subscribe(UntilDisabled, Refresh);
        GameManager.OnLocalPlayerViewCreatedEvent.Subscribe(UntilDisabled, Refresh);
        Refresh();
    }
}
