/*
 * Holds a character's looks and turns its skills into health, backpack and pocket space.
 * ApplyUpgradeSkillTree reads UpgradeStatsData, which must therefore be filled before the call.
 */
namespace Draskel.Simulation;

public partial struct PlayerCharacter
{
    /// <summary>
    /// Draws from the frame's shared random numbers, so moving this call changes the later draws.
    /// </summary>
    public void Init(Frame frame) => StrafeSide = frame.RNG.Next(-1, 1);

    /// <summary>
    /// The event takes hideHelmet last, unlike this method; mind the order, as the compiler won't
    /// notice swapped values of the same type.
    /// </summary>
    public void SetLooks(Frame frame, EntityHandle entity, bool gender, bool hideHelmet, int skinTone, int hairColor, int hairStyle)
    {
        Gender = gender;
        HideHelmet = hideHelmet;
        SkinToneIndex = skinTone;
        HairColorIndex = hairColor;
        HairStyleIndex = hairStyle;
        frame.Events.CosmeticsChanged(entity, gender, skinTone, hairColor, hairStyle, hideHelmet);
    }

    /// <summary>Applies the character's skills. Each call enlarges the backpack once more.</summary>
    public void ApplyUpgradeSkillTree(Frame frame, EntityHandle entity)
    {
        if (frame.Has<Health>(entity))
        {
            ref var health = ref frame.Ref<Health>(entity);
            // Fills health up whatever it was, even from 0.
            health.CurrentValue = health.GetMaxHealth(frame, entity);
            frame.Events.UpdateMaxHealth(entity, health.CurrentValue);
        }

        if (!frame.Has<Inventory>(entity)) return;
        frame.Ref<Inventory>(entity).ResizePlayerInventoryWithUpgrade(UpgradeStatsData.BackpackSlotModifier);
        if (UpgradeStatsData.PocketSlotUnlock == 0 || frame.GameplaySettings is not { } settings) return;

        // A better skill enlarges the existing pocket instead of replacing it, since items may lie in it.
        if (!frame.Has<Inventory>(PocketSlots)) PocketSlots = frame.Create(settings.PocketPrototype.Id);
        // Asked again because the pocket just created may lack an Inventory.
        if (frame.Has<Inventory>(PocketSlots)) frame.Ref<Inventory>(PocketSlots).ResizeInventory(UpgradeStatsData.PocketSlotUnlock, 3);
    }
}
