/*
 * Turns the events and the last frame of a raid into one result per character, and such a result
 * into a line of comma-separated text and back. OutcomeTracker.Record has to get the events from
 * the game's start onwards, because it notes the items that characters came with and adds up
 * experience and end times. ToOutcomes then joins these notes with the frame that it is given,
 * from which it reads fate, gold and finds.
 */
using System.Globalization;
using Draskel.Accounts;
using Draskel.Generation;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Raids;

/// <summary>What became of a character. <c>Playing</c>: it was still there when its raid was cut short.</summary>
public enum Fate { Dead, Out, Playing }

/// <summary>What a raid has brought to one of its characters. The dead bring home nothing but experience.</summary>
public sealed record Outcome(
    string Map, Fate Fate, int Coins, IReadOnlyList<string> Trinkets, IReadOnlyList<string> Things, bool HasKeyCard, int Xp, int Seconds)
{
    /// <summary>
    /// The order of these columns has to match the order in ToLine and the positions that FromLine
    /// reads.
    /// </summary>
    public const string Header = "map,end,coins,trinkets,things,keyCard,xp,seconds";

    public bool IsOut => Fate == Fate.Out;

    /// <summary>
    /// Coins alone are no finds: ToOutcomes keeps coin items out of both lists.
    /// </summary>
    public bool HasFinds => HasKeyCard || Trinkets.Count + Things.Count > 0;

    /// <summary>Names of items are separated by spaces: no name contains a space.</summary>
    public string ToLine() => string.Join(',',
        Map, Fate switch { Fate.Out => "out", Fate.Dead => "dead", _ => "playing" }, Text(Coins), string.Join(' ', Trinkets),
        string.Join(' ', Things), HasKeyCard ? 1 : 0, Text(Xp), Text(Seconds));

    /// <summary>
    /// Reverses ToLine. Nothing is quoted, so a comma in a name would shift the columns after it,
    /// and a line with fewer than eight columns throws. For example, "transit,out,120,,rope
    /// lamp,1,340,412" gives 120 coins, no trinkets, two things, a key card, 340 experience and 412
    /// seconds.
    /// </summary>
    public static Outcome FromLine(string line)
    {
        var parts = line.Split(',');
        // Case is ignored because ToLine writes fates in small letters.
        return new(parts[0], Enum.Parse<Fate>(parts[1], ignoreCase: true), Number(2), Names(3), Names(4), parts[5] == "1", Number(6), Number(7));

        int Number(int place) => int.Parse(parts[place], CultureInfo.InvariantCulture);
        // Without RemoveEmptyEntries, an empty column would become a list with one empty name, and
        // HasFinds would be true.
        string[] Names(int place) => parts[place].Split(' ', StringSplitOptions.RemoveEmptyEntries);
    }

    private static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);
}

/// <summary>Follows what the characters of a raid do and take.</summary>
public sealed class OutcomeTracker(PlayData mode, LevelData levels)
{
    /// <summary>
    /// Kept as fractions while adding up; ToOutcomes cuts the sum to a whole number.
    /// </summary>
    private readonly Dictionary<EntityHandle, float> _xp = [];
    /// <summary>
    /// When a character left or died for good. Whoever has no entry gets the raid's time so far in
    /// ToOutcomes.
    /// </summary>
    private readonly Dictionary<EntityHandle, int> _seconds = [];
    private readonly HashSet<EntityHandle> _opened = [];

    /// <summary>The ids of all items that characters came with.</summary>
    private readonly HashSet<int> _brought = [];

    public void Record(Frame frame, EventBase raised)
    {
        switch (raised)
        {
            case EventOnGameStart:
                foreach (var character in frame.Each<PlayerCharacter>())
                    _brought.UnionWith(ItemsOf(frame, character).Select(item => item.InstanceId));
                break;
            case EventKilled death when frame.TryGet(death.Character, out Enemy enemy):
                Learn(death.Killer, enemy.Config.Find(frame)?.Xp ?? 0);
                break;
            // A death with an active defibrillator isn't final, so it yields neither experience
            // nor an end time.
            case EventKilled death when frame.Has<PlayerCharacter>(death.Character) && !death.HasActiveDefibrillator:
                Learn(death.Killer, XPType.KillPlayer);
                _seconds[death.Character] = frame.Global.TimeSpentInRaid.ToInt();
                break;
            case EventRecoverAlly help: Learn(help.Source, XPType.RevivePlayer); break;
            // The event's box is credited to the character nearest to it, and only at its first
            // opening, since Add returns false afterwards.
            case EventContainerOpened box when _opened.Add(box.Container): Learn(NearestTo(frame, box.Container), XPType.Container); break;
            case EventPlayerCommittedExtraction left:
                Learn(left.PlayerEntity, XPType.Extract);
                _seconds[left.PlayerEntity] = frame.Global.TimeSpentInRaid.ToInt();
                break;
        }
    }

    public IEnumerable<Outcome> ToOutcomes(Frame frame)
    {
        foreach (var character in Characters(frame))
        {
            var isOut = frame.Ref<PlayerCharacter>(character).Extracted;
            // Stays empty for characters that didn't get out. Items are told apart by instance id,
            // so a found rifle counts even if the character brought another of the same kind.
            ItemConfig[] found =
            [
                .. ItemsOf(frame, character).Where(item => isOut && !_brought.Contains(item.InstanceId))
                    .Select(item => item.Config.Find(frame)).OfType<ItemConfig>(),
            ];
            yield return new Outcome(
                mode.RaidId, isOut ? Fate.Out : frame.Ref<Health>(character).IsDead ? Fate.Dead : Fate.Playing,
                isOut ? frame.Ref<PlayerLink>(character).Gold : 0,
                [.. found.OfType<TrinketConfig>().Select(item => item.Name)],
                [.. found.Where(item => item is not (TrinketConfig or CoinConfig or KeyCardConfig)).Select(item => item.Name)],
                found.Any(item => item is KeyCardConfig), (int)_xp.GetValueOrDefault(character),
                _seconds.GetValueOrDefault(character, frame.Global.TimeSpentInRaid.ToInt()));
        }
    }

    /// <summary>
    /// The mode's own value comes first, then that of the level data; if neither has one, the deed
    /// brings 0.
    /// </summary>
    private void Learn(EntityHandle character, XPType deed) =>
        Learn(character, (mode.GetDataXP(deed) ?? levels.GetDataXP(deed))?.Xp ?? 0);

    /// <summary>
    /// The character may also be a killer that is no player character. Such entries are never read,
    /// as ToOutcomes looks up characters only.
    /// </summary>
    private void Learn(EntityHandle character, float xp) => _xp[character] = _xp.GetValueOrDefault(character) + xp;

    private static List<EntityHandle> Characters(Frame frame)
    {
        var all = new List<EntityHandle>();
        foreach (var character in frame.Each<PlayerCharacter, PlayerLink>()) all.Add(character);
        return all;
    }

    private static EntityHandle NearestTo(Frame frame, EntityHandle thing) => Characters(frame).MinBy(
        character => FixedVector3.Distance(frame.Ref<Transform3D>(character).Position, frame.Ref<Transform3D>(thing).Position).Raw);

    /// <summary>The items in a character's backpack and those that it wears, except its outfit and its drone.</summary>
    private static List<InventoryItem> ItemsOf(Frame frame, EntityHandle character)
    {
        List<InventoryItem> items = [];
        if (frame.TryGet(character, out Inventory bag)) items.AddRange(frame.Heap.List(bag.InventoryItems).Span);
        Add<WeaponSlot>();
        Add<ArmorSlot>();
        Add<PassiveItemSlot1>();
        Add<PassiveItemSlot2>();
        Add<QuickActionItemSlot1>();
        Add<QuickActionItemSlot2>();
        return items;

        void Add<T>() where T : unmanaged, IEquipmentSlot<T>
        {
            // The var pattern always matches and merely names the item, so Has and IsNull decide
            // what is added.
            if (frame.Has<T>(character) && T.ItemOf(ref frame.Ref<T>(character)) is var item && !item.IsNull()) items.Add(item);
        }
    }
}
