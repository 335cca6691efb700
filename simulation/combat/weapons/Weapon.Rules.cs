namespace Draskel.Simulation;

public partial struct Weapon
{
    /// Seconds, with what the holder's skills and gear save.
    public readonly Fixed GetReloadDuration(Frame frame)
    {
        var duration = Config.Find(frame)?.ReloadDuration ?? 0;
        if (frame.Has<PlayerCharacter>(Owner))
            duration += duration.Percent(frame.Ref<PlayerCharacter>(Owner).UpgradeStats_data.ReloadSpeedModifier);
        if (frame.Has<PassiveItemSlot_1>(Owner))
            duration -= Saved(frame, duration, frame.Ref<PassiveItemSlot_1>(Owner).PassiveInventoryItem);
        if (frame.Has<PassiveItemSlot_2>(Owner))
            duration -= Saved(frame, duration, frame.Ref<PassiveItemSlot_2>(Owner).PassiveInventoryItem);
        return duration;
    }

    private static Fixed Saved(Frame frame, Fixed duration, in InventoryItem item) =>
        item.Config.Find(frame) is PassiveItemConfig config ? duration.Percent(config.BonusReloadSpeedPercentage) : 0;
}
