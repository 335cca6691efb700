namespace Draskel.Client;

/// <summary>The stage on which the squad poses before a raid.</summary>
public sealed class MatchIntroRenderSetupController : Component
{
    /// <summary>The colour of a stranger, whose looks aren't known yet.</summary>
    private static readonly Material Unknown = ViewPieces.Painted(new(44, 54, 78));

    public required Node PlayerOnePivot { get; init; }
    public required Node PlayerTwoPivot { get; init; }

    public void CleanHelicopter()
    {
        PlayerOnePivot.DestroyChildren();
        PlayerTwoPivot.DestroyChildren();
    }

    /// <summary>Poses a copy of a player's figure, without a weapon. <c>index</c>: 1 is the first place. <c>playerViewOriginal</c>: null for a stranger, who is a dark
    /// shape.</summary>
    public void SetPlayer(int index, PlayerView? playerViewOriginal)
    {
        var copy = PlayerView.BuildPreview().Get<PlayerView>()!;
        (index == 1 ? PlayerOnePivot : PlayerTwoPivot).Add(copy.Node);
        var rig = copy.CharacterView;
        if (playerViewOriginal != null) Dress(copy, playerViewOriginal);
        else rig.SkinnedMeshRenderer.SharedMaterials = [Unknown];
        rig.IKController.Enabled = false;
        rig.Animator.Play($"P{index}Pose");
        rig.HeadController.OpenEyes();
        copy.Node.SetLayer(PlayerView.RenderingLayer, withChildren: true);
    }

    protected override void OnEnabled() => CleanHelicopter();

    private static void Dress(PlayerView copy, PlayerView original)
    {
        copy.SetCosmetics(original.GetCosmetics());
        if (original.CharacterView.OutfitView is { } worn)
            copy.DisplayEquippedOutfit(ItemManager.GetItem(worn.ItemConfigRef.Id) as OutfitView);
    }
}
