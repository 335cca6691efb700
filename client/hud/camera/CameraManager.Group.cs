namespace Draskel.Client;

// Who is kept in the picture: the raid's camera follows their weighted middle.
public sealed partial class CameraManager
{
    /// For giants: so many degrees more, and their share in the picture's middle beside the player's 1.
    const float Wider = 12, GiantWeight = .5f, GiantSeconds = 1;

    /// Farther up the picture they draw it no more: the player has to stay in it.
    const float FarthestUp = 6;

    readonly HashSet<GiantView> giants = [];

    /// From the player as far up the picture as a giant stands.
    readonly Node upward = new("Upward");

    /// Where in the picture he stands, from 0 at its foot to 1. None: he isn't there.
    public static float? HeightOfLocalPlayer => CameraRig.Game.OrNone() is { } camera && GameManager.Instance?.LocalView.OrNone() is { } view
        ? camera.ToViewport(view.Node.Position).Y
        : null;

    public void AddMemberToTargetGroup(Node target, float weight, float radius, float seconds)
    {
        // One who is just leaving stays.
        var member = _targetGroup.Members.Find(member => member.Node == target);
        if (member == null) _targetGroup.Members.Add(member = new() { Node = target, Weight = 0 });
        member.Radius = radius;
        Weigh(member, weight, seconds);
    }

    public void RemoveMemberFromTargetGroup(Node target, float seconds)
    {
        if (_targetGroup.Members.Find(member => member.Node == target) is not { } leaving) return;
        Weigh(leaving, 0, seconds).OnComplete(() => _targetGroup.Members.Remove(leaving));
    }

    public void ClearTargetGroup() => _targetGroup.Members.Clear();

    /// While a giant is about, the picture is wider and shows more of what lies above the player: of one who stands near its top it would show no more than the legs.
    public void MakeRoomFor(GiantView giant, bool isAbout)
    {
        if (!(isAbout ? giants.Add(giant) : giants.Remove(giant)) || giants.Count > (isAbout ? 1 : 0)) return;
        SetFov(FieldOfView + (isAbout ? Wider : 0), GiantSeconds);
        if (isAbout) AddMemberToTargetGroup(upward, GiantWeight, radius: 1, GiantSeconds);
        else RemoveMemberFromTargetGroup(upward, GiantSeconds);
    }

    protected override void OnLateFrame()
    {
        if (giants.Count == 0 || CameraRig.Subject.OrNone() is not { } player) return;
        var up = 0f;
        foreach (var giant in giants) up = Math.Max(up, giant.Node.Position.Z - player.Position.Z);
        upward.Position = player.Position + Math.Min(up, FarthestUp) * Vector3.UnitZ;
    }

    static Tween Weigh(TargetGroup.Member member, float weight, float seconds)
    {
        Tweens.Kill(member);
        return Tweens.To(member, () => member.Weight, value => member.Weight = value, weight, seconds).Ease(Ease.InOutCubic);
    }
}
