using Draskel.Trials.Agents;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Raids;

/// <summary>How many characters fell, to whom and to which weapon, and how long each weapon was carried.</summary>
public sealed class Casualties
{
    private readonly HashSet<EntityHandle> _lying = [];

    /// <summary>How many characters went down, or died on the spot. A character that falls again counts again.</summary>
    public int Fallen => FelledBy.Enemies + FelledBy.Players + FelledBy.World;

    public DeathCauses FelledBy { get; } = new();

    /// <summary>How many characters fell to each kind of attacker: the one that hit them last. Characters that were helped up afterwards count, too.</summary>
    public SortedDictionary<string, int> Killers { get; } = [];

    public SortedDictionary<string, WeaponUse> Weapons { get; } = [];

    /// <summary>For each death, how many seconds into the raid it happened. Deaths of characters that are about to be revived are left out.</summary>
    public List<double> SecondsLived { get; } = [];

    public void Record(Frame frame, EventBase raised)
    {
        switch (raised)
        {
            case EventLastStandStarted fall when _lying.Add(fall.Source):
                Count(frame, frame.Ref<PlayerCharacter>(fall.Source).LastDamageSource);
                break;
            case EventKilled death when frame.Has<PlayerCharacter>(death.Character):
                if (_lying.Add(death.Character)) Count(frame, death.Killer);
                if (!death.HasActiveDefibrillator) SecondsLived.Add(frame.Global.TimeSpentInRaid.Raw / 65536.0);
                break;
            case EventRecoveredFromLastStand up: _lying.Remove(up.Source); break;
            case EventRevived up: _lying.Remove(up.Character); break;
        }
    }

    public void Look(Frame frame, double seconds)
    {
        if (!frame.Global.Playing) return;
        foreach (var character in frame.Each<PlayerCharacter, WeaponSlot>())
        {
            if (!frame.Ref<PlayerCharacter>(character).Extracted && !_lying.Contains(character) && WeaponOf(frame, character) is { } weapon)
                weapon.SecondsHeld += seconds;
        }
    }

    private void Count(Frame frame, EntityHandle source)
    {
        var killer = AgentWatch.KindOf(frame, source);
        Killers[killer] = Killers.GetValueOrDefault(killer) + 1;
        if (frame.Has<Enemy>(source))
        {
            FelledBy.Enemies++;
        }
        else if (frame.Has<PlayerLink>(source))
        {
            FelledBy.Players++;
            if (WeaponOf(frame, source) is { } weapon) weapon.Felled++;
        }
        else if (IsOfTeam(frame, source))
        {
            FelledBy.Players++;
        }
        else
        {
            FelledBy.World++;
        }
    }

    /// <summary>Whether the source of the damage is a device, drone or dog that a player has thrown, hacked or called.</summary>
    private static bool IsOfTeam(Frame frame, EntityHandle source) =>
        frame.TryGet(source, out AutomaticTurret turret) ? turret.TeamId >= 0 : frame.Has<Drone>(source) || frame.Has<Dog>(source);

    private WeaponUse? WeaponOf(Frame frame, EntityHandle character)
    {
        if (!frame.TryGet(character, out WeaponSlot slot) || slot.WeaponInventoryItem.Config.Find(frame) is not { } config) return null;
        if (!Weapons.TryGetValue(config.Name, out var use)) Weapons.Add(config.Name, use = new());
        return use;
    }

    public sealed class DeathCauses
    {
        public int Enemies { get; set; }
        public int Players { get; set; }

        /// <summary>Characters that fell to map turrets, mines, barrels, or the end of the raid's time.</summary>
        public int World { get; set; }
    }

    public sealed class WeaponUse
    {
        public int Felled { get; set; }
        public double SecondsHeld { get; set; }
    }
}
