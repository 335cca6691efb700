namespace Draskel.Simulation;

/// <summary>Carries out players' commands for their own characters, such as changed looks and skills, and equips bots at the raid's start.</summary>
public sealed class PlayerSystem : EntitySystem<PlayerCharacter>, IAdded<PlayerCharacter>, ISignalOnGameStart
{
    public void OnAdded(Frame frame, EntityHandle entity, ref PlayerCharacter character) => character.Init(frame);

    public void OnGameStart(Frame frame)
    {
        foreach (var bot in frame.Each<PlayerCharacter, HFSMAgent>()) BotLoadout.Give(frame, bot);
    }

    public override void BeforeEntities(Frame frame)
    {
        foreach (var entity in frame.Each<PlayerLink>())
        {
            if (frame.GetPlayerCommand(frame.Ref<PlayerLink>(entity).Player) is { } command) Apply(frame, entity, command);
        }
    }

    public override void Update(Frame frame, EntityHandle entity, ref PlayerCharacter character)
    {
        // Counts how long a bot hasn't aimed: it reloads after a while, as players do.
        if (!character.IsTryingToUseWeapon && frame.Has<HFSMAgent>(entity)) character.PostAimingTimer += frame.DeltaTime;
    }

    /// <summary>Whether the sender may set the character's position after an animation. Players may for their own characters, and leaders also for
    /// bots.</summary>
    private static bool SpeaksFor(Frame frame, EntityHandle sender, EntityHandle character) =>
        character == sender
        || (frame.TryGet(character, out PlayerLink link) && link.Player.IsNone && frame.Ref<PlayerLink>(sender).IsLeader(frame));

    /// <summary>Carries out a player's command. <c>entity</c>: his own character, the only one that most commands may change.</summary>
    private static void Apply(Frame frame, EntityHandle entity, Command command)
    {
        switch (command)
        {
            case UpdatePlayerCosmeticsCommand looks when frame.Has<PlayerCharacter>(entity):
                frame.Ref<PlayerCharacter>(entity).SetLooks(
                    frame, entity, looks.Gender, looks.HideHelmet, looks.SkinToneIndex, looks.HairColorIndex, looks.HairStyleIndex);
                break;
            case PlayerBagOpenedCommand opened when opened.Owner == entity:
                frame.Signals.OnPlayerBagOpened(entity);
                frame.Events.PlayerBagOpened(entity);
                break;
            case PlayerBagClosedCommand closed when closed.Owner == entity:
                frame.Signals.OnPlayerBagClosed(entity);
                frame.Events.PlayerBagClosed(entity);
                break;
            case UpgradeStatsCommand stats when frame.Has<PlayerCharacter>(entity):
                ref var character = ref frame.Ref<PlayerCharacter>(entity);
                character.UpgradeStatsData = stats.Upgrades;
                character.ApplyUpgradeSkillTree(frame, entity);
                break;
            case ResyncEntityAnimatorTransform resync when SpeaksFor(frame, entity, resync.Entity):
                ExecutionSystem.StepBack(frame, resync.Entity, resync.Position);
                break;
            case CommandPlayerSetImmortal immortal when immortal.Owner == entity && frame.Has<Target>(entity):
                frame.Ref<Target>(entity).IsActive = !immortal.Immortal;
                break;
        }
    }
}
