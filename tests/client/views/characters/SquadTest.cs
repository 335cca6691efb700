/*
 * Starts a raid, takes the agents from the other players and then steps the simulation while
 * destroying enemies before each frame. LandWithSquad has to run first, because the properties and
 * lookups read the running raid through Q and GameManager. Tests then let time go by with Pass,
 * since a bare Frame leaves enemies in place.
 */
using System.Numerics;

namespace Draskel.Client.Tests;

/// <summary>A raid of squads in which nothing happens by itself: no bot thinks, and no enemy lives.</summary>
public abstract class SquadTest : SteeredTest
{
    protected static PlayerView Own => ViewOf(Q.Me);
    protected static CharacterView Rig => Own.CharacterView;
    protected static EntityHandle Mate => GameManager.Instance!.GetPlayerViewsTeam()[0].Entity;
    /// <summary>
    /// Throws when the raid has no player outside the local team.
    /// </summary>
    protected static EntityHandle Foe => Q.Players.First(other => !GameManager.Instance!.IsInSameTeamAsLocal(other));
    protected static CameraManager.CameraType Camera => CameraManager.Instance!.GetCurrentCameraSetting().CameraType;

    protected void LandWithSquad(string mode = "desert")
    {
        StartRaid(mode);
        // The list is complete before the loop starts changing these entities' components.
        foreach (var bot in Q.Players.Where(other => other != Q.Me).ToList())
        {
            Q.FP.Remove<HFSMAgent>(bot);
            // Without its agent a bot makes no new choice, but a path already begun could still
            // carry it along.
            Q.FP.Ref<NavMeshPathfinder>(bot).Stop(Q.FP, bot);
        }
        Pass(3);
        Sweep();

        // The raid's random modifier may be a truce.
        Q.FP.Global.Friendly = false;
    }

    protected void Pass(float seconds)
    {
        // Time is counted at 64 frames a second and rounded up: .8 gives 51.2, hence 52 frames.
        for (var i = 0; i < seconds * 64; i++)
        {
            // Enemies are gathered first, so that none is destroyed while the frame's components
            // are being enumerated.
            List<EntityHandle> enemies = [];
            foreach (var enemy in Q.FP.Each<Enemy>()) enemies.Add(enemy);
            foreach (var enemy in enemies) Q.FP.Destroy(enemy);
            Frame();
        }
    }

    protected void Equip(string id, EquipmentSlotType slot) =>
        Send(new EquipNewInventoryItemCommand { Owner = Q.Me, SlotType = slot, InventoryItem = Item(id) });

    /// <summary>Takes all of the victim's health, and returns once he has fallen.</summary>
    protected void StrikeDown(EntityHandle victim, EntityHandle source = default)
    {
        var hit = new DamageInfo { Target = victim, Source = source, Value = 5000, IsDirectDamage = true };
        Simulation.GameFrame.get_Signals(Q.FP).OnDamage(hit);
        Pass(.8f);
    }

    protected void PutBeside(EntityHandle character, float distance = 1)
    {
        Q.FP.Ref<Transform3D>(character).Position = Here + new Vector3(distance, 0, 0).ToFixed();
        Frame(3);
    }

    protected static PlayerView ViewOf(EntityHandle character) => GameManager.Instance!.GetPlayerView(character)!;
    protected static string StateOf(EntityHandle character) => ViewOf(character).CharacterView.Animator.StateOf();
    protected static bool IsArmed(CharacterView rig) => rig.IKController.Enabled && rig.WeaponView!.Node.Active;
}
