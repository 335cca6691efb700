using static Draskel.Client.AnnouncementFeedUI;
using static Draskel.Client.CameraManager;

namespace Draskel.Client;

// Shows how a character goes down, dies and comes back. All of this waits until it is confirmed, since no event takes back a wrong prediction.
public sealed partial class PlayerView
{
    private const float CameraSeconds = .25f;

    /// <summary>The character has died for good, and his death was shown.</summary>
    private bool _securityDeath;

    /// <summary>The name of the local player's last attacker that has one. The attacker may be gone before poison or wounds kill the player.</summary>
    private string _hitBy = "";

    /// <summary>The local player lies on the ground, or lay there until he died.</summary>
    private bool _wasDown;

    /// <summary>The local player has died for good in a raid for loot. <c>RaidEndManager</c> raises this and <c>OnExtractLocalPlayer</c>, because no view may
    /// decide what the player loses.</summary>
    public static Notice OnDieLocalPlayer { get; } = new();
    public static Notice OnKillOtherPlayer { get; } = new();

    private void HearFalls(EntityEvents own)
    {
        own.HearTrue<EventKilled>(static e => e.Character, e => Die(isFinal: !e.HasActiveDefibrillator));
        own.HearTrue<EventReviveStarted>(static e => e.Character, _ => _reviveBuildUpEffect.Play());
        own.HearTrue<EventRevived>(static e => e.Character, _ => WakeUp());
        own.HearTrue<EventRecoveredFromRevive>(static e => e.Character, _ =>
        {
            ShowForwardPointer();
            HandOverControls(true);
            OfferAgain();
        });
        own.HearTrue<EventDamaged>(static e => e.DamageInfo.Target, e =>
        {
            if (IsLocal && NameOf(e.DamageInfo.Source) is { Length: > 0 } name) _hitBy = name;
        });
        own.HearTrue<EventLastStandStarted>(static e => e.Source, _ => GoDown());
        own.HearTrue<EventStartedRecoveringFromLastStand>(static e => e.Source, _ => HideMarkers());
        own.HearTrue<EventStoppedRecoveringFromLastStand>(static e => e.Source, _ => MarkIfDown());
        own.HearTrue<EventRecoveredFromLastStand>(static e => e.Source, _ =>
        {
            HideMarkers();
            _wasDown = false;
            if (IsLocal) Tracking.TrackEvent("Raid_Player_Revived");
        });
        own.HearTrue<EventGotUpAfterLastStand>(static e => e.Source, _ => OfferAgain());

        // Offers the help again when the player stops helping. He may also have walked or shot when he pressed the button, which ends the help at once.
        own.HearTrue<EventStoppedAssistingCharacterInLastStand>(static e => e.Source, _ => OfferAgain());

        // Offers the action again if the simulation has refused it. The player may have pressed the button too early: in the verified frame, he was still too
        // far away.
        own.HearTrue<EventCantInteract>(static e => e.Actor, _ => OfferAgain());
    }

    /// <summary>Offers the local player again all actions for what he touches. Colliders report a contact only once, and he may have been down or busy
    /// then.</summary>
    internal void OfferAgain()
    {
        if (!IsLocal) return;
        InteractionPrompts.Instance?.HideContextualActionButton();
        foreach (var other in _reach.Contacts)
        {
            other.Node.Get<UsableView>()?.OfferAgain();
            other.Node.Get<PerkScoreStreakPickable>()?.Offer();
        }

        // Players who are down can't wait, so they come last: the last offer replaces the others.
        foreach (var other in _reach.Contacts)
            if (other.Node.Get<PlayerView>() is { } beside) OfferHelpOrEnd(beside.Entity);
    }

    private void GoDown()
    {
        MarkIfDown();
        if (IsLocal)
        {
            _wasDown = true;
            InteractionPrompts.Instance?.HideContextualActionButton();
            Tracking.TrackEvent("Raid_Player_Down");
        }
        else if (IsMate)
        {
            const string words = " is down!";
            Announce(TypeFeedInfo.AllyDown, words, Entity);

            // Shows a second message if the local player's backpack is open and covers the announcement. His mate can't wait until he closes it.
            if (UIManager.Instance is { UIOpen: true }) UIManager.Toast(GameManager.Instance!.GetName(Entity) + words);
        }
    }

    private void MarkIfDown()
    {
        var verified = Q.FV;
        if (IsLocal || !verified.Has<PlayerLink>(Q.Me)) return;
        if (!verified.IsDown(Entity) || verified.IsDead(Entity)) return;

        // In a cease-fire, nobody can finish off an opponent.
        if (!IsMate && verified.Global.Friendly) return;
        (IsMate ? _assistFeedback : _executeFeedback).Active = true;

        // Offers the local player to help this character up or to finish it off. If the two touched already, the colliders report no new contact.
        foreach (var other in _reach.Contacts) other.Node.Get<PlayerView>()?.OfferHelpOrEnd(Entity);
    }

    private void HideMarkers()
    {
        _executeFeedback.Active = _assistFeedback.Active = false;
        InteractionPrompts.Instance?.HideContextualActionButton(Entity);

        // The offer to help this character has replaced other offers. Shows those again, unless the local player is busy helping the character up.
        if (Q.FV.TryGet(Entity, out LastStand stand) && stand.IsActive && Q.IsMe(stand.AssistingEntity)) return;
        foreach (var other in _reach.Contacts) other.Node.Get<PlayerView>()?.OfferAgain();
    }

    private void Die(bool isFinal)
    {
        if (_securityDeath) return;
        if (IsMate) Announce(TypeFeedInfo.AllyDie, " has been killed");
        if (GameManager.Instance?.PlayDataInfo.CurrentPlayData is { GameMode: not (GameMode.Raid or GameMode.FTUE) }) return;

        HideMarkers();
        EndStun();
        AnnounceKill(LastAttacker);
        LieDead(isFinal);
    }

    /// <summary>Shows the character as dead. Also called if he had already died when this view was created.</summary>
    private void LieDead(bool isFinal)
    {
        _securityDeath = isFinal;
        LieStill();
        if (!IsLocal) return;
        NameKiller();
        HandOverControls(false);
        LookThrough(CameraType.Contextual);
        if (isFinal) InteractionPrompts.Instance?.HideContextualActionButton();
    }

    /// <summary>Names the killer on the page that the local player sees after his death.</summary>
    internal void NameKiller()
    {
        if (UIManager.Instance?.GetScreen<HUDGameOver>() is not { } page) return;
        if (LastAttacker.IsNone && RaidSystem.IsTimeUp(Q.FV))
        {
            page.SetKiller("the fallout");
            return;
        }
        var killer = NameOf(LastAttacker) is { Length: > 0 } name ? name : _hitBy;
        page.SetKiller(killer, isHelpless: _wasDown && ReviveAvailabilityNotice.HasLostHelp(Q.FV));
    }

    private void LieStill()
    {
        CharacterView.HeadController.Enabled = ForwardPointer.Active = _ring.Enabled = false;
        CharacterView.HeadController.CloseEyes();
    }

    private EntityHandle LastAttacker => Q.FV.TryGet(Entity, out PlayerCharacter character) ? character.LastDamageSource : EntityHandle.None;

    private void AnnounceKill(EntityHandle killer)
    {
        if (!IsLocal && GameManager.Instance is { } game && game.GetName(killer) is { Length: > 0 } name)
            Feeds?.KillFeedUI.DisplayFeedInfo(TypeFeedInfo.Killed, [name, game.GetName(Entity)]);
        if (Q.IsMe(killer) && !IsLocal) OnKillOtherPlayer.Raise();
    }

    /// <summary>The name of an attacker, such as "Wim (Sniper Rifle)", "Wim (Dog)" or "Wim and Elsa (Turret)", or the kind of enemy or device.</summary>
    private static string NameOf(EntityHandle killer)
    {
        if (EntityViews.Find(killer)?.Node is not { } node) return "";
        var name = GameManager.Instance!.GetName;
        return node.Get<RaidObjectView>() switch
        {
            EnemyView enemy => enemy.DisplayName,
            DogView dog => $"{name(dog.Owner)} (Dog)",
            DroneView drone => $"{name(drone.Owner)} (Drone)",
            AutomaticTurretView => SquadOf(killer) is { Length: > 0 } squad ? $"{squad} (Turret)" : "Turret",
            ExplosiveBarrelView => "Barrel",
            MineView => "Mine",
            _ => node.Get<PlayerView>()?.CharacterView.WeaponView is { } weapon ? $"{name(killer)} ({weapon.Name})" : name(killer),
        };
    }

    /// <summary>The names of the squad that set up or hacked a turret. Empty for a turret that belongs to the map.</summary>
    private static string SquadOf(EntityHandle turret) => !Q.FV.TryGetSide(turret, out var team) ? ""
        : string.Join(" and ", Q.Players.Where(player => Q.FV.IsOfTeam(player, team)).Select(GameManager.Instance!.GetName));

    private void WakeUp()
    {
        _reviveBuildUpEffect.Stop();
        _reviveNovaEffect.Play();
        CharacterView.HeadController.OpenEyes();
        CharacterView.HeadController.Enabled = _ring.Enabled = true;
        if (!IsLocal) return;
        LookThrough(CameraType.Main);
        _impulseSource.Generate();
    }

    private void HandOverControls(bool active)
    {
        if (!IsLocal || PlayerControlsManager.Instance is not { } controls) return;
        if (active) controls.UnblockControl();
        else controls.BlockControl(-1);
        controls.ResetControls();
    }

    private static AnnouncementDisplayer? Feeds => HUDManager.Instance?.AnnouncementDisplayer;

    /// <summary>Whether this is another player in the local player's team.</summary>
    private bool IsMate => !IsLocal && GameManager.Instance?.IsInSameTeamAsLocal(Entity) == true;

    /// <summary>Shows the local player an announcement that begins with this character's name.</summary>
    private void Announce(TypeFeedInfo type, string words, EntityHandle subject = default) =>
        Feeds?.AnnouncementUI.DisplayFeedInfo(type, [GameManager.Instance?.GetName(Entity) + words], subject);

    private static void LookThrough(CameraType camera, Node? target = null, float seconds = CameraSeconds) =>
        CameraManager.Instance?.SetCameraPriorityTo(camera, target, seconds);
}
