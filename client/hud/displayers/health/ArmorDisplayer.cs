/*
 * Lays a strip of plates over the end of a HealthDisplayer's bar and fades it in or out as armour
 * comes and goes. Equipment events, binding and the game's start lead to Show or Hide, which both
 * begin with Rest. Meanwhile OnLateFrame keeps the strip's left edge current through Cover, and
 * Paint rescales the bar's own fills to the strip, so no health is tracked here.
 */
using Draskel.Engine.Drawing;

namespace Draskel.Client;

/// <summary>Steel plates over the end of a health bar. Armour adds health, which is lost first, so the plates empty before the rest of the bar.</summary>
public sealed class ArmorDisplayer : EntityDisplayer
{
    private const float ShowSeconds = .5f, HideSeconds = 1, Enlarged = 2, ShakeSeconds = .25f, LargestShare = .65f;

    private readonly FadeGroup _canvasGroup = new() { Alpha = 0 };

    /// <summary>Where on the bar the armour begins, from 0 to 1.</summary>
    private float _start = 1;

    public required HealthDisplayer HealthDisplayer { get; init; }
    public bool AnimationPlaying { get; private set; }
    public float Alpha => _canvasGroup.Alpha;

    public static UiRect Build(HealthDisplayer bar)
    {
        var armor = new ArmorDisplayer { HealthDisplayer = bar, IsLocal = bar.IsLocal };
        return new("Armor", At.Full()) { armor, armor._canvasGroup, HudParts.Drawing(armor.Paint) };
    }

    public void Show(bool animate)
    {
        // Sets the end state first, so a call without animation, or on an inactive node, is
        // already complete here.
        Rest(alpha: 1);
        if (!animate || !Node.ActiveInTree) return;
        AnimationPlaying = true;
        _canvasGroup.Fade(1, ShowSeconds).Ease(Ease.InExpo).From(0f);
        // The shake begins only once the plates have landed, and AnimationPlaying ends with the
        // landing, not with the shake.
        Node.Scale(1, ShowSeconds).Ease(Ease.InExpo).From(new Vector3(Enlarged)).OnComplete(() =>
        {
            Node.ShakePosition(ShakeSeconds, new(3, 1, 0), vibrato: 50, fadeOut: false);
            AnimationPlaying = false;
        });
    }

    public void Hide(bool animate)
    {
        Rest(alpha: 0);
        if (!animate || !Node.ActiveInTree) return;
        AnimationPlaying = true;
        _canvasGroup.Fade(0, HideSeconds).Ease(Ease.OutExpo).From(1f);
        Node.Scale(Enlarged, HideSeconds).Ease(Ease.OutExpo).OnComplete(() => AnimationPlaying = false);
    }

    /// <summary>Covers this share of the bar, at its end. Some of the bar always stays uncovered.</summary>
    public void Cover(float share)
    {
        // A share of .25 puts the left edge at .75. A share of .8 is cut to .65, which leaves the
        // first .35 of the bar free.
        _start = 1 - Math.Min(share, LargestShare);
        ((UiRect)Node).AnchorMin = new(_start, 0);
    }

    /// <summary>The armour's share of the whole health. 0: no armour.</summary>
    public static float ShareOf(Frame frame, EntityHandle wearer)
    {
        if (!frame.Has<ArmorSlot>(wearer) || !frame.TryGet(wearer, out Health health)) return 0;
        ref readonly var worn = ref frame.Ref<ArmorSlot>(wearer).ArmorInventoryItem;
        return worn.Config.Find(frame) is ArmorConfig config
            ? config.GetArmor(worn.Data.Armor) / (float)Math.Max(1, health.GetMaxHealth(frame, wearer))
            : 0;
    }

    protected override void OnCreated()
    {
        Subscribe<EventArmorEquipped>(static e => e.Owner, _ => Show(animate: true));
        Subscribe<EventArmorUnequipped>(static e => e.Owner, _ => Hide(animate: true));
        Subscribe<EventInventoryItemRemovedFromSlot>(static e => e.Owner, removed =>
        {
            if (removed.InventoryItem.Config.Find(Q.FP) is ArmorConfig) Hide(animate: true);
        });
        Subscribe<EventInventoryItemDroppedFromSlot>(static e => e.Owner, dropped =>
        {
            if (dropped.Slot == EquipmentSlotType.Armor) Hide(animate: true);
        });
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => ShowWhatIsWorn(animate: false));
        base.OnCreated();
    }

    protected override void OnBound() => ShowWhatIsWorn(animate: !IsLocal);

    /// <summary>The armour's share is read in each frame, because upgrades of armour and of skills both change it.</summary>
    protected override void OnLateFrame()
    {
        // A share of 0 is skipped, so the plates keep their last width while Hide fades them out.
        if (Q.IsRunning && ShareOf(Q.FV, EntityRef) is > 0 and var share) Cover(share);
    }

    private void ShowWhatIsWorn(bool animate)
    {
        if (ShareOf(Q.FP, EntityRef) > 0) Show(animate);
        else Hide(animate: false);
    }

    private void Rest(float alpha)
    {
        // Running tweens must end first, or they would overwrite the values set below. A shake cut
        // short can leave an offset, hence the reset of Anchored.
        Tweens.Kill(_canvasGroup);
        Tweens.Kill(Node);
        _canvasGroup.Alpha = alpha;
        Node.LocalScale = Vector3.One;
        ((UiRect)Node).Anchored = default;
        AnimationPlaying = false;
    }

    private void Paint(Painter paint, Rect area)
    {
        if (_start >= 1) return;
        var (left, before) = (HealthDisplayer.GetFillAmount(), HealthDisplayer.GetDelayedFillAmount());
        HealthBar.DrawPlates(paint, area, Own(left), Own(before), Own(HealthDisplayer.HealPreview));
    }

    /// <summary>
    /// Converts a place on the whole bar to one on the plates: with _start at .75, a fill of .9
    /// gives .15 / .25 = .6, and a fill of .7 gives 0. Paint returns early when _start is 1, where
    /// this would divide by zero.
    /// </summary>
    private float Own(float ofBar) => Math.Clamp((ofBar - _start) / (1 - _start), 0, 1);
}
