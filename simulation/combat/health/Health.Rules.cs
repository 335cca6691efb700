namespace Draskel.Simulation;

public partial struct Health
{
    /// <summary>Kills the character. Its health becomes 0, since some rules check only that. If it had just been revived, it stops recovering: otherwise, its
    /// body would get its collider back, and be in everybody's way and aim.</summary>
    internal void Die()
    {
        IsDead = true;
        CurrentValue = 0;
        IsRecoveringFromRevive = false;
    }

    /// <summary>The entity's full health: its base value, what the skills add, and the points of worn armour.</summary>
    public readonly int GetMaxHealth(Frame frame, EntityHandle entity)
    {
        var max = MaxValue;
        if (frame.TryGet(entity, out PlayerCharacter character)) max += character.UpgradeStatsData.HealthModifier.ToInt();
        if (frame.Has<ArmorSlot>(entity))
        {
            ref var item = ref frame.Ref<ArmorSlot>(entity).ArmorInventoryItem;
            if (item.Data.Kind == ItemData.ArmorKind && item.Data.Armor.IsInitialized && item.Config.Find(frame) is ArmorConfig armor)
                max += armor.GetArmor(item.Data.Armor);
        }

        return max;
    }
}
