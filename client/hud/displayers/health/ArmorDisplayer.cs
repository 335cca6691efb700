using Draskel.Engine.Drawing;

namespace Draskel.Client;

/// <summary>Steel plates over the end of a health bar. Armour adds health, which is lost first, so the plates empty before the rest of the bar.</summary>
public sealed class ArmorDisplayer : EntityDisplayer
{
    const float ShowSeconds = .5f, HideSeconds = 1, Enlarged = 2, ShakeSeconds = .25f, LargestShare = .65f;

    readonly FadeGroup _canvasGroup = new() { Alpha = 0 };

    /// <summary>Where on the bar the armour begins, from 0 to 1.</summary>
    float start = 1;

    public required HealthDisplayer _healthDisplayer { get; init; }
    public bool animationPlaying { get; private set; }
    public float Alpha => _canvasGroup.Alpha;

    public static UiRect Build(HealthDisplayer bar)
    {
        var armor = new ArmorDisplayer { _healthDisplayer = bar, _isLocal = bar._isLocal };
        return new("Armor", At.Full()) { armor, armor._canvasGroup, HudParts.Drawing(armor.Paint) };
    }

    public void Show(bool animate)
    {
        Rest(alpha: 1);
        if (!animate || !Node.ActiveInTree) return;
        animationPlaying = true;
        _canvasGroup.Fade(1, ShowSeconds).Ease(Ease.InExpo).From(0f);
        Node.Scale(1, ShowSeconds).Ease(Ease.InExpo).From(new Vector3(Enlarged)).OnComplete(() =>
        {
            Node.ShakePosition(ShakeSeconds, new(3, 1, 0), vibrato: 50, fadeOut: false);
            animationPlaying = false;
        });
    }

    public void Hide(bool animate)
    {
        Rest(alpha: 0);
        if (!animate || !Node.ActiveInTree) return;
        animationPlaying = true;
        _canvasGroup.Fade(0, HideSeconds).Ease(Ease.OutExpo).From(1f);
        Node.Scale(Enlarged, HideSeconds).Ease(Ease.OutExpo).OnComplete(() => animationPlaying = false);
    }

    /// <summary>Covers this share of the bar, at its end. Some of the bar always stays uncovered.</summary>
    public void Cover(float share)
    {
        start = 1 - Math.Min(share, LargestShare);
        ((UiRect)Node).AnchorMin = new(start, 0);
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
        Subscribe<EventArmorEquipped>(static e => e.owner, _ => Show(animate: true));
        Subscribe<EventArmorUnequipped>(static e => e.owner, _ => Hide(animate: true));
        Subscribe<EventInventoryItemRemovedFromSlot>(static e => e.Owner, removed =>
        {
            if (removed.inventoryItem.Config.Find(Q.FP) is ArmorConfig) Hide(animate: true);
        });
        Subscribe<EventInventoryItemDroppedFromSlot>(static e => e.Owner, dropped =>
        {
            if (dropped.slot == EquipmentSlotType.Armor) Hide(animate: true);
        });
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => ShowWhatIsWorn(animate: false));
        base.OnCreated();
    }

    protected override void OnBound() => ShowWhatIsWorn(animate: !_isLocal);

    /// <summary>The armour's share is read in each frame, because upgrades of armour and of skills both change it.</summary>
    protected override void OnLateFrame()
    {
        if (Q.IsRunning && ShareOf(Q.FV, _entityRef) is > 0 and var share) Cover(share);
    }

    void ShowWhatIsWorn(bool animate)
    {
        if (ShareOf(Q.FP, _entityRef) > 0) Show(animate);
        else Hide(animate: false);
    }

    void Rest(float alpha)
    {
        Tweens.Kill(_canvasGroup);
        Tweens.Kill(Node);
        _canvasGroup.Alpha = alpha;
        Node.LocalScale = Vector3.One;
        ((UiRect)Node).Anchored = default;
        animationPlaying = false;
    }

    void Paint(Painter paint, Rect area)
    {
        if (start >= 1) return;
        var (left, before) = (_healthDisplayer.GetFillAmount(), _healthDisplayer.GetDelayedFillAmount());
        HealthBar.DrawPlates(paint, area, Own(left), Own(before), Own(_healthDisplayer.HealPreview));
    }

    float Own(float ofBar) => Math.Clamp((ofBar - start) / (1 - start), 0, 1);
}
