namespace Draskel.Client;

// The characters that the raid's camera keeps in the picture: it follows their weighted middle.
public sealed partial class CameraManager
{
    /// <summary>What changes while a giant is near. <c>Wider</c>: how many degrees wider the picture is. <c>GiantWeight</c>: how strongly a point above the
    /// player, towards the giant, draws the camera; the player's own weight is 1. <c>GiantSeconds</c>: how long the change takes.</summary>
    private const float Wider = 12, GiantWeight = .5f, GiantSeconds = 1;

    /// <summary>How far above the player <c>_upward</c> may stand, in world units. Farther up, it would draw the camera so far that the player leaves the
    /// picture.</summary>
    private const float FarthestUp = 6;

    private readonly HashSet<GiantView> _giants = [];

    /// <summary>A point that draws the camera towards giants: above the player in the picture, as far as the farthest giant, but at most
    /// <c>FarthestUp</c>.</summary>
    private readonly Node _upward = new("Upward");

    /// <summary>How high in the picture the local player's character stands, from 0 at its lower edge to 1. Null: he has none.</summary>
    public static float? HeightOfLocalPlayer => CameraRig.Game.OrNone() is { } camera && GameManager.Instance?.LocalView.OrNone() is { } view
        ? camera.ToViewport(view.Node.Position).Y
        : null;

    public void AddMemberToTargetGroup(Node target, float weight, float radius, float seconds)
    {
        // A member that is fading out is still in the list, and gets its weight back.
        var member = TargetGroup.Members.Find(member => member.Node == target);
        if (member == null) TargetGroup.Members.Add(member = new() { Node = target, Weight = 0 });
        member.Radius = radius;
        Weigh(member, weight, seconds);
    }

    public void RemoveMemberFromTargetGroup(Node target, float seconds)
    {
        if (TargetGroup.Members.Find(member => member.Node == target) is not { } leaving) return;
        Weigh(leaving, 0, seconds).OnComplete(() => TargetGroup.Members.Remove(leaving));
    }

    public void ClearTargetGroup() => TargetGroup.Members.Clear();

    /// <summary>Widens the picture and moves it up while a giant is near. Otherwise, a giant near the picture's upper edge would show only his legs.</summary>
    public void MakeRoomFor(GiantView giant, bool isAbout)
    {
        var hasChanged = isAbout ? _giants.Add(giant) : _giants.Remove(giant);
        var isOneOfSeveral = _giants.Count > (isAbout ? 1 : 0);
        if (!hasChanged || isOneOfSeveral) return;
        SetFov(FieldOfView + (isAbout ? Wider : 0), GiantSeconds);
        if (isAbout) AddMemberToTargetGroup(_upward, GiantWeight, radius: 1, GiantSeconds);
        else RemoveMemberFromTargetGroup(_upward, GiantSeconds);
    }

    protected override void OnLateFrame()
    {
        if (_giants.Count == 0 || CameraRig.Subject.OrNone() is not { } player) return;
        var up = 0f;
        foreach (var giant in _giants) up = Math.Max(up, giant.Node.Position.Z - player.Position.Z);
        _upward.Position = player.Position + Math.Min(up, FarthestUp) * Vector3.UnitZ;
    }

    private static Tween Weigh(TargetGroup.Member member, float weight, float seconds)
    {
        Tweens.Kill(member);
        return Tweens.To(member, () => member.Weight, value => member.Weight = value, weight, seconds).Ease(Ease.InOutCubic);
    }
}
