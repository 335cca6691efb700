/*
 * Hangs a copy of the item's model in the owner's off hand at the wind-up, and takes it away when
 * the item is used or cancelled or its view is destroyed. The classes below set the size in the
 * hand, or add effects, messages and warnings on the same events. Their overrides of the used and
 * cancelled handlers must call the base handler, because that is what empties the hand.
 */
namespace Draskel.Client;

/// <summary>An item that is thrown, set down or pressed. The off hand holds it from the wind-up until it is used.</summary>
public class InHandQuickActionItemView : QuickActionItemView
{
    /// <summary>How the item lies in the right hand. The values are mirrored for the left one.</summary>
    private static readonly Vector3 OffsetInHand = new(-.03f, -.08f, .04f), RotationInHand = new(90, 0, 0);

    private Node? _inHandPreviewInstance;

    /// <summary>
    /// The length of the model's longest side in the hand. A model 1.9 long is scaled by .2 to
    /// reach .38.
    /// </summary>
    protected virtual float SizeInHand => .38f;

    protected override void OnQuickActionItemAnticipation(EventQuickActionItemAnticipation e)
    {
        base.OnQuickActionItemAnticipation(e);
        // A second wind-up may come before the item is used or cancelled. The field is about to be
        // overwritten, and the earlier copy would then stay in the hand.
        EmptyHand();
        if (OwnerNode.InChildren<CharacterView>() is not { } rig) return;
        var hand = rig.GetOffHandIKGoal();
        // For the left hand, the offset's x turns from -.03 to .03. The rotation stays the same,
        // as its z is 0.
        var side = hand == IKGoal.LeftHand ? -1 : 1;
        var rotation = RotationInHand * new Vector3(1, 1, side);
        var offset = OffsetInHand * new Vector3(side, 1, 1);
        // The offset is where the model's middle goes, not its origin. The copy hangs below the
        // hand's bone, so it follows the animation.
        _inHandPreviewInstance = PreviewTransform.Fitted(PreviewTransform.Preview, SizeInHand, rotation, offset)
            .ShowUnder(rig.IKController.GetIKSetting(hand)!.Bone);
    }

    protected override void OnQuickActionItemUsed(EventQuickActionItemUsed e)
    {
        base.OnQuickActionItemUsed(e);
        EmptyHand();
    }

    protected override void OnQuickActionItemCancelled(EventQuickActionItemCancelled e)
    {
        base.OnQuickActionItemCancelled(e);
        EmptyHand();
    }

    /// <summary>
    /// The copy hangs below the owner's rig, not below this view, so it would outlive the view if
    /// it weren't removed here.
    /// </summary>
    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        EmptyHand();
    }

    protected void EmptyHand() => _inHandPreviewInstance?.Destroy();
}

public sealed class SmokeBombQuickActionItemView : InHandQuickActionItemView;
public sealed class HealingBeaconQuickActionItemView : InHandQuickActionItemView;

/// <summary>Shows nothing itself: the item's lightning has a view of its own.</summary>
public sealed class LightningRingQuickActionItemView : QuickActionItemView;

public sealed class WallShieldQuickActionItemView : InHandQuickActionItemView
{
    protected override float SizeInHand => .5f;
}

/// <summary>This knife is thrown, so it leaves the hand like a grenade.</summary>
public sealed class TacticalKnifeQuickActionItemView : InHandQuickActionItemView
{
    protected override float SizeInHand => .6f;
}

public sealed class AutomaticTurretQuickActionItemView : InHandQuickActionItemView
{
    protected override float SizeInHand => .6f;
}

public sealed class ActiveCloakQuickActionItemView : InHandQuickActionItemView
{
    private ParticleEffect _onGoingEffect = null!;

    /// <summary>
    /// The effect needs this view's node, and ItemView.Build calls this method only after it has
    /// put the view into one. The field is therefore set before any event handler uses it.
    /// </summary>
    protected override void BuildParts()
    {
        base.BuildParts();
        _onGoingEffect = Node.AddEffect(GadgetLooks.Cloaked, loops: true);
    }

    protected override void OnQuickActionItemActivated(EventQuickActionItemActivated e)
    {
        base.OnQuickActionItemActivated(e);
        GadgetLooks.Vanishing.PlayAt(OwnerNode.Position);
        // The burst above is played for everyone, but the lasting effect moves with the owner and
        // would show opponents where he is.
        if (IsAlly) _onGoingEffect.Play();
        EmptyHand();
    }

    protected override void OnQuickActionItemDeactivated(EventQuickActionItemDeactivated e)
    {
        base.OnQuickActionItemDeactivated(e);
        GadgetLooks.Vanishing.PlayAt(OwnerNode.Position);
        _onGoingEffect.Stop();
    }

    protected override void OnQuickActionItemCancelled(EventQuickActionItemCancelled e)
    {
        base.OnQuickActionItemCancelled(e);
        ShowFeedback("Cloak canceled");
    }
}

public sealed class AerialSupportQuickActionItemView : InHandQuickActionItemView
{
    protected override void OnQuickActionItemUsed(EventQuickActionItemUsed e)
    {
        base.OnQuickActionItemUsed(e);
        GadgetLooks.Flare.PlayAt(OwnerNode.Position + Vector3.UnitY * 1.8f);
    }

    /// <summary>Only players whom the missile can hurt are warned of it.</summary>
    protected override void OnQuickActionItemSubEntitySpawned(EventQuickActionItemSubEntitySpawned e)
    {
        // A spawned entity without a Projectile gets no mark.
        if (!IsAlly && Q.FP.TryGet(e.SubEntity, out Projectile missile)) MissileMark.Show(missile, ImpactZoneDisplayer.Danger);
    }
}

public sealed class DetonatorQuickActionItemView : InHandQuickActionItemView
{
    protected override void OnQuickActionItemUsed(EventQuickActionItemUsed e)
    {
        base.OnQuickActionItemUsed(e);
        // The effect is scaled by the same radius that CountBarrels uses.
        GadgetLooks.Signal.PlayAt(OwnerNode.Position, size: Config.Radius.ToFloat());
        var count = CountBarrels(Q.FV);
        // One barrel gives "1 BARREL DETONATED!", two give "2 BARRELS DETONATED!".
        var text = $"{count} BARREL{(count > 1 ? "S" : "")} DETONATED!";
        DamageNumbersDisplayer.Instance?.DisplayAction(text, OwnerNode.Position + Vector3.UnitY * 2.5f);
    }

    /// <summary>
    /// Counts the unexploded barrels around the owner, or returns 0 if he has no Transform3D in the
    /// frame. Barrels already marked as exploded are skipped, so the frame must be one in which
    /// this detonation hasn't marked them yet.
    /// </summary>
    private int CountBarrels(Frame frame)
    {
        if (!frame.TryGet(Owner, out Transform3D owner)) return 0;
        var count = 0;
        foreach (var barrel in frame.Each<ExplosiveBarrel, Transform3D>())
        {
            // Barrels that have exploded before stay in the raid, where nobody sees them.
            if (frame.Ref<ExplosiveBarrel>(barrel).HasExploded) continue;
            // Compares squares, which needs no root. With a radius of 5, a barrel 3 and 4 away
            // along two axes has 25 and isn't counted, because the edge is excluded.
            if ((frame.Ref<Transform3D>(barrel).Position - owner.Position).SqrLength < Config.Radius * Config.Radius) count++;
        }
        return count;
    }
}
