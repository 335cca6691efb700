namespace Draskel.Client;

// Who is kept in the picture: the raid's camera follows their weighted middle.
public sealed partial class CameraManager
{
    /// Where in the picture he stands, from 0 at its foot to 1. None: he isn't there.
    public static float? HeightOfLocalPlayer => CameraRig.Game.OrNone() is { } camera && GameManager.Instance?.LocalView.OrNone() is { } view
        ? camera.ToViewport(view.Node.Position).Y
        : null;

    public void AddMemberToTargetGroup(Node target, float weight, float radius, float seconds)
    {
        var member = new TargetGroup.Member { Node = target, Weight = 0, Radius = radius };
        _targetGroup.Members.Add(member);
        Weigh(member, weight, seconds);
    }

    public void RemoveMemberFromTargetGroup(Node target, float seconds)
    {
        if (_targetGroup.Members.Find(member => member.Node == target) is not { } leaving) return;
        Weigh(leaving, 0, seconds).OnComplete(() => _targetGroup.Members.Remove(leaving));
    }

    public void ClearTargetGroup() => _targetGroup.Members.Clear();

    static Tween Weigh(TargetGroup.Member member, float weight, float seconds) =>
        Tweens.To(member, () => member.Weight, value => member.Weight = value, weight, seconds).Ease(Ease.InOutCubic);
}
