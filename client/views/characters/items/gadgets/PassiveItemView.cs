namespace Draskel.Client;

/// <summary>An item that works while it is worn. The view shows when it takes effect. Its handlers are called for its own slot's events only.</summary>
public class PassiveItemView : CarriedItemView
{
    public bool IsRelevantItem(EntityHandle owner, int slotIndex) => owner == Owner && this == slotIndex switch
    {
        1 => OwnerNode.Get<PlayerView>()?.PassiveItemView1,
        2 => OwnerNode.Get<PlayerView>()?.PassiveItemView2,
        _ => null,
    };

    protected override void OnStarted()
    {
        base.OnStarted();
        SimulationEvents.Subscribe<EventPassiveItemTriggered>(this, e =>
        {
            if (IsRelevantItem(e.Owner, e.SlotIndex)) OnPassiveItemTriggered(e);
        });
    }

    /// <summary>Plays the sound in the world instead of on this view: an item with <c>DestroyOnUse</c> is used up by its effect, and its view vanishes at
    /// once.</summary>
    protected virtual void OnPassiveItemTriggered(EventPassiveItemTriggered e) =>
        Data.Sounds.OnTriggeredAudioClips.PlayAt(OwnerNode.Position);
}

public sealed class DasherBootsPassiveItemView : PassiveItemView;
public sealed class ScouterPassiveItemView : PassiveItemView;

public sealed class DefibrillatorPassiveItemView : PassiveItemView
{
    /// <summary>The words "Second chance!". They stand above the ring that counts the owner's last seconds, which may still hang over him.</summary>
    private readonly FloatingText _feedback = new() { Large = true, Color = new(96, 224, 112), Offset = new(0, -84) };

    protected override void OnPassiveItemTriggered(EventPassiveItemTriggered e)
    {
        base.OnPassiveItemTriggered(e);
        _feedback.Spawn(OwnerNode.Position + Vector3.UnitY * 2, "Second chance!");
    }
}

public sealed class ReloadBootsPassiveItemView : PassiveItemView
{
    protected override void OnPassiveItemTriggered(EventPassiveItemTriggered e)
    {
        base.OnPassiveItemTriggered(e);
        if (!IsLocal) return;
        DamageNumbersDisplayer.Instance?.DisplayAction("Instant reload!", OwnerNode.Position + Vector3.UnitY * 2.5f, OwnerNode);
    }
}

public abstract class PeriodicSpawnerPassiveItemView : PassiveItemView
{
    protected override void OnStarted()
    {
        base.OnStarted();
        SimulationEvents.Subscribe<EventPassiveItemSubEntitySpawned>(this, e =>
        {
            if (IsRelevantItem(e.Owner, e.SlotIndex)) OnPassiveItemSubEntitySpawned(e);
        });
    }

    protected abstract void OnPassiveItemSubEntitySpawned(EventPassiveItemSubEntitySpawned e);
}

public sealed class SatelliteSupportPassiveItemView : PeriodicSpawnerPassiveItemView
{
    protected override void OnPassiveItemSubEntitySpawned(EventPassiveItemSubEntitySpawned e)
    {
        if (!Q.FP.TryGet(e.SubEntity, out Projectile missile)) return;
        MissileMark.Show(missile, IsAlly ? ShotLooks.Ours : ImpactZoneDisplayer.Danger);
    }
}
