namespace Draskel.Client;

/// <summary>A bandage. A ring closes around the player's feet, and the bandage heals him once the ring is full.</summary>
public sealed class HealingBandageQuickActionItemView : QuickActionItemView
{
    private ChannelingCircle? _channelingCircleInstance;

    protected override void OnStarted()
    {
        base.OnStarted();
        SimulationEvents.Subscribe<EventKilled>(this, e => { if (e.Character == Owner) RemoveCircle(); });
    }

    protected override void OnQuickActionItemActivated(EventQuickActionItemActivated e)
    {
        base.OnQuickActionItemActivated(e);
        RemoveCircle();
        _channelingCircleInstance = ChannelingCircle.Under(Node, seconds: 1 / Config.TickRate.ToFloat());
    }

    /// <summary>Silent: this event comes as soon as the bandage is switched on, and the sound says that the player is healed.</summary>
    protected override void OnQuickActionItemUsed(EventQuickActionItemUsed e) { }

    protected override void OnQuickActionItemUsedOverTime(EventQuickActionItemUsedOverTime e)
    {
        if (OwnerBody.Active) GadgetLooks.Healed.PlayAt(OwnerNode.Position + Vector3.UnitY * .5f);
        Play(Data.Sounds.OnUsedAudioClips);
    }

    protected override void OnQuickActionItemDeactivated(EventQuickActionItemDeactivated e)
    {
        base.OnQuickActionItemDeactivated(e);
        RemoveCircle();
    }

    protected override void OnQuickActionItemCancelled(EventQuickActionItemCancelled e)
    {
        base.OnQuickActionItemCancelled(e);
        ShowFeedback("Healing canceled");
    }

    private void RemoveCircle() => _channelingCircleInstance?.Node.Destroy();
}

/// <summary>A healing kit: stars rise around the player for as long as he uses it.</summary>
public sealed class HealingKitQuickActionItemView : QuickActionItemView
{
    private ParticleEffect? _healingStreamEffectInstance;

    protected override void OnQuickActionItemActivated(EventQuickActionItemActivated e)
    {
        base.OnQuickActionItemActivated(e);
        EndStream();
        _healingStreamEffectInstance = Node.AddEffect(EffectLooks.Healing, new(0, .5f, 0), loops: true);
        _healingStreamEffectInstance.Play();
    }

    protected override void OnQuickActionItemDeactivated(EventQuickActionItemDeactivated e)
    {
        base.OnQuickActionItemDeactivated(e);
        EndStream();
    }

    /// <summary>Tells the player that his healing was cancelled. The event is also raised when he is fully healed, and then no message appears.</summary>
    protected override void OnQuickActionItemCancelled(EventQuickActionItemCancelled e)
    {
        base.OnQuickActionItemCancelled(e);
        if (Q.FP.TryGet(Owner, out Health health) && health.CurrentValue < health.GetMaxHealth(Q.FP, Owner)) ShowFeedback("Healing canceled");
    }

    private void EndStream()
    {
        _healingStreamEffectInstance?.StopWorldAndClean();
        _healingStreamEffectInstance = null;
    }
}

/// <summary>Shows pills in use. Pills go on healing after they are swallowed, so their stars hang on the player, and end when the healing ends.</summary>
public sealed class HealingPillsQuickActionItemView : QuickActionItemView
{
    protected override void OnQuickActionItemUsed(EventQuickActionItemUsed e)
    {
        base.OnQuickActionItemUsed(e);
        var stream = OwnerBody.AddEffect(EffectLooks.Healing, new(0, .5f, 0));
        var owner = Owner;
        stream.Duration = ((QuickActionItemHealingPillsConfig)Config).HealingDuration.ToFloat();
        stream.WhenFinished = WhenDone.Destroy;
        stream.Play();
        SimulationEvents.Subscribe<EventHealingOverTimeEnded>(stream, ended => { if (ended.Entity == owner) stream.Stop(); });
    }
}

/// <summary>An injection: its stars stay where the player used it, while he runs on.</summary>
public sealed class HealingShotQuickActionItemView : QuickActionItemView
{
    protected override void OnQuickActionItemUsed(EventQuickActionItemUsed e)
    {
        base.OnQuickActionItemUsed(e);
        var effect = new ParticleEffect { Look = EffectLooks.Healing, WhenFinished = WhenDone.Destroy };
        effect.Duration = ((QuickActionItemHealingPillsConfig)Config).HealingDuration.ToFloat();
        var up = Vector3.Transform(Vector3.UnitY, OwnerNode.Rotation);
        var place = OwnerNode.Position + up * .5f;
        Scenes.Add(new Node("Healing") { LocalPosition = place, LocalRotation = OwnerNode.Rotation, Components = { effect } });
        effect.Play();
    }
}
