/*
 * Plays the sounds of a quick-action item and gives derived views a handler to override for each
 * stage of its use. On start, the view subscribes to the simulation's quick-action events through
 * Hear, which passes on only those whose owner and slot lead back to this very view. A view of the
 * local player also listens to the aiming notices of LocalInput. One-shot sounds go through Play
 * to the owner's position, while one looping source on the view is started by activation and
 * stopped by deactivation.
 */
namespace Draskel.Client;

/// <summary>An item in a quick-action slot, as it is seen and heard while it is used. Its handlers are called for its own slot's events only.</summary>
public class QuickActionItemView : CarriedItemView
{
    /// <summary>
    /// ButtonPreviewTransform fits the model to this size on its first read and keeps the result,
    /// so later reads cost nothing.
    /// </summary>
    private const float ButtonSize = 76;

    /// <summary>
    /// SpatialBlend 1 makes the sound fully positional. With Loop set, it goes on until Stop is
    /// called.
    /// </summary>
    private readonly AudioSource _continuousAudioSource = new() { SpatialBlend = 1, Loop = true };

    /// <summary>How the item lies on its button in the HUD, in the units of the canvas.</summary>
    public PreviewTransform ButtonPreviewTransform =>
        field ??= PreviewTransform.Fitted(PreviewTransform.Preview, ButtonSize, new(15, 155, 0));

    /// <summary>
    /// The cast throws if the item has another type of config. The "!" only quiets the compiler: a
    /// null config passes and fails at its first use.
    /// </summary>
    protected QuickActionItemConfig Config => (QuickActionItemConfig)ItemConfig!;
    /// <summary>
    /// Null while there is no owner view, so callers go on with "?.".
    /// </summary>
    protected PlayerView? Player => OwnerView?.Node.Get<PlayerView>();

    /// <summary>
    /// The switch binds tighter than ==, so this view is compared with the view its result names.
    /// Slots count from 1; another index gives null and thus false. The slot is looked up at each
    /// call: for slotIndex 2, the view in slot 1 answers false.
    /// </summary>
    public bool IsRelevantItem(EntityHandle owner, int slotIndex) => owner == Owner && this == slotIndex switch
    {
        1 => Player?.QuickActionItemView1,
        2 => Player?.QuickActionItemView2,
        _ => null,
    };

    protected override void BuildParts()
    {
        base.BuildParts();
        Node.Add(_continuousAudioSource);
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        Hear<EventQuickActionItemAnticipation>(static e => (e.Owner, e.SlotIndex), OnQuickActionItemAnticipation);
        Hear<EventQuickActionItemUsed>(static e => (e.Owner, e.SlotIndex), OnQuickActionItemUsed);
        Hear<EventQuickActionItemRecovery>(static e => (e.Owner, e.SlotIndex), OnQuickActionItemRecovery);
        Hear<EventQuickActionItemActivated>(static e => (e.Owner, e.SlotIndex), OnQuickActionItemActivated);
        Hear<EventQuickActionItemUsedOverTime>(static e => (e.Owner, e.SlotIndex), OnQuickActionItemUsedOverTime);
        Hear<EventQuickActionItemDeactivated>(static e => (e.Owner, e.SlotIndex), OnQuickActionItemDeactivated);
        Hear<EventQuickActionItemCancelled>(static e => (e.Owner, e.SlotIndex), OnQuickActionItemCancelled);
        Hear<EventQuickActionItemSubEntitySpawned>(static e => (e.Owner, e.SlotIndex), OnQuickActionItemSubEntitySpawned);

        // Only the local player's own controls raise these two notices.
        if (!IsLocal) return;
        LocalInput.OnStartedAimingWithQuickActionItem.Subscribe(this, OnStartedAiming);
        LocalInput.OnStoppedAimingWithQuickActionItem.Subscribe(this, OnStoppedAiming);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        // Runs for views of other players too, since IsLocal is checked only when subscribing.
        LocalInput.OnStartedAimingWithQuickActionItem.Unsubscribe(OnStartedAiming);
        LocalInput.OnStoppedAimingWithQuickActionItem.Unsubscribe(OnStoppedAiming);
    }

    /// <summary>
    /// The sound is played by this base handler, so an override that doesn't call it replaces the
    /// sound.
    /// </summary>
    protected virtual void OnQuickActionItemAnticipation(EventQuickActionItemAnticipation e) => Play(Data.Sounds.OnAnticipationAudioClips);

    protected virtual void OnQuickActionItemUsed(EventQuickActionItemUsed e) => Play(Data.Sounds.OnUsedAudioClips);
    protected virtual void OnQuickActionItemRecovery(EventQuickActionItemRecovery e) => Play(Data.Sounds.OnRecoveryAudioClips);

    protected virtual void OnQuickActionItemActivated(EventQuickActionItemActivated e)
    {
        Play(Data.Sounds.OnActivatedAudioClips);
        _continuousAudioSource.PlayOneOf(Data.Sounds.OnActivatedContinuousAudioClips);
    }

    protected virtual void OnQuickActionItemDeactivated(EventQuickActionItemDeactivated e)
    {
        // The loop has no end of its own, so it is stopped here before the closing sound.
        _continuousAudioSource.Stop();
        Play(Data.Sounds.OnDeactivateAudioClips);
    }

    protected virtual void OnQuickActionItemCancelled(EventQuickActionItemCancelled e) => Play(Data.Sounds.OnCancelledAudioClips);
    /// <summary>
    /// Empty, so an override loses nothing by not calling the base.
    /// </summary>
    protected virtual void OnQuickActionItemUsedOverTime(EventQuickActionItemUsedOverTime e) { }
    protected virtual void OnQuickActionItemSubEntitySpawned(EventQuickActionItemSubEntitySpawned e) { }

    /// <summary>Plays a sound in the world instead of on this view, which vanishes with the item's last charge.</summary>
    protected void Play(Clip[] clips) => clips.PlayAt(OwnerNode.Position);

    /// <summary>A few plain words over the owner's head.</summary>
    protected void ShowFeedback(string text) =>
        Player?.TryShowFeedback(text, "", GameSettings.Instance.GetGradient(GameSettings.ColorGradientType.RarityCommon), 0);

    private void OnStartedAiming() => Play(Data.Sounds.OnStartedAimingAudioClips);
    private void OnStoppedAiming() => Play(Data.Sounds.OnStoppedAimingAudioClips);

    /// <summary>
    /// The event types need no common base, because "about" reads owner and slot from each. The
    /// check runs when the event arrives, not when subscribing, so a view that has left its slot no
    /// longer reacts.
    /// </summary>
    private void Hear<T>(Func<T, (EntityHandle Owner, int SlotIndex)> about, Action<T> handler) where T : class =>
        SimulationEvents.Subscribe<T>(this, e =>
        {
            var (owner, slotIndex) = about(e);
            if (IsRelevantItem(owner, slotIndex)) handler(e);
        });
}
