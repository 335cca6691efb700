namespace Draskel.Simulation;

public partial struct Health
{
    /// <summary>Sets the health to 0, by which others tell the living from the dead. A character that dies just after its revival stops recovering:
    /// otherwise, its body would get back its collider, and be in everybody's way and aim.</summary>
    internal void Die()
    {
        IsDead = true;
        CurrentValue = 0;
        IsRecoveringFromRevive = false;
    }

    /// <summary>The base value, what the skills add, and the points of worn armour.</summary>
    public readonly int GetMaxHealth(Frame frame, EntityHandle entity)
    {
        var max = MaxValue;
        if (frame.TryGet(entity, out PlayerCharacter character)) max += character.UpgradeStats_data.HealthModifier.ToInt();
        if (frame.Has<ArmorSlot>(entity))
        {
            ref var item = ref frame.Ref<ArmorSlot>(entity).ArmorInventoryItem;
            if (item.Data.Kind == ItemData.ARMOR && item.Data.Armor.IsInitialized && item.Config.Find(frame) is ArmorConfig armor)
                max += armor.GetArmor(item.Data.Armor);
        }

        return max;
    }
}
