using Draskel.Accounts;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Moves;

// The player's raids, from the start to the return home. What each kind of end must cost him is calculated here from what lies in the raid, without the rules
// that are being tested.
public sealed partial class ItemMoveTrial
{
    private static readonly string[] Boxes = ["box_crate", "box_small", "box_solo", "box_safe"];

    private Stay _stay;
    private string _raid = "";
    private EntityHandle[] _raidBoxes = [];

    /// <summary>All that the player has brought into the raid and can lose there, and the part of it that he wears, which he can buy back.</summary>
    private InventoryItem[] _brought = [], _gear = [];

    /// <summary><c>Decided</c>: the raid is over for the player, and only its end is still shown.</summary>
    private enum Stay { Home, Raid, Decided }

    private void GoHome()
    {
        _account.Enter(Belongings.SessionKind.Home, _seed++);
        _stay = Stay.Home;
    }

    private void GoIntoRaid()
    {
        var hadWeapon = !ItemCounter.WornBy(_account)[(int)EquipmentSlotType.Weapon].IsNull();
        _raid = $"{_seed}";
        _account.Enter(Belongings.SessionKind.Raid, _seed++);
        if (_random.Next(8) == 0)
        {
            // One raid of eight is called off at once, as if no other player had come.
            _account.Settle(RaidEnd.CalledOff);
            GoHome();
            return;
        }

        _raidBoxes =
        [
            .. Boxes.Select((name, place) => _account.Frame.SpawnAt(AssetGuid.Of(name), new FixedVector3((place * 2) - 3, 0, 2), 0)),
        ];
        foreach (var box in _raidBoxes) Fill(box);

        var worn = ItemCounter.WornBy(_account);
        if (!hadWeapon)
        {
            // A player without a weapon is given one, which he can't buy back.
            _ledger.Enter(New(_content.Find<ItemConfig>("pistol_basic")!));
            worn[(int)EquipmentSlotType.Weapon] = default;
        }

        _gear = [.. worn.Where(static item => !item.IsNull() && item.Type != ItemType.Outfit)];
        _brought = [.. _gear, .. ItemCounter.In(_account.Frame, _account.Character)];
        _account.Frame.Global.Playing = true;
        _account.Step();
        _stay = Stay.Raid;
    }

    private void Fill(EntityHandle box)
    {
        _account.Frame.Ref<Container>(box).OpeningTimer = 0;
        for (var i = 0; i < 5; i++)
        {
            var config = One(_items);
            if (config.ItemType == ItemType.Outfit) continue;
            var id = _account.Frame.NextItemId();
            var item = InventoryItem.FromConfig(config, config.ItemType, id, _random.Next(1, config.MaxStackSize + 1));
            for (var level = _random.Next(4); level > 0; level--) item = item.Improved();
            _ledger.Enter(item);
            if (!_account.Frame.Ref<Inventory>(box).AddWhole(_account.Frame, ref item)) _ledger.Enter(item, -1);
        }
    }

    /// <summary>Gets the player out of the raid. He keeps all that he wears and carries, with its upgrades.</summary>
    private void Extract()
    {
        var frame = _account.Frame;
        var me = _account.Character;
        InventoryItem[] carried = [.. ItemCounter.In(frame, me), .. ItemCounter.In(frame, _account.Pocket)];
        Keep(_ledger, ItemCounter.WornBy(_account));
        _ledger.Enter("gold", frame.Ref<PlayerLink>(me).Gold);
        foreach (var item in carried) Bring(item);
        CountLevels("won", carried);

        _account.Settle(RaidEnd.Won);
        _stay = Stay.Decided;
        Save();
    }

    /// <summary>Enters an item that the player gets at home: from a raid, from the shop or as a reward. Coins and trinkets turn into gold there.</summary>
    private void Bring(InventoryItem item)
    {
        switch (_account.Rules.ConfigOf(item))
        {
            case CoinConfig: _ledger.Enter("gold", item.StackSize); break;
            case TrinketConfig trinket: _ledger.Enter("gold", trinket.ResourceAmount); break;
            default: _ledger.Enter(item); break;
        }
    }

    /// <summary>The player dies in the raid or leaves it, and loses everything that he has there except his outfit.</summary>
    private void Lose(string end)
    {
        var worn = ItemCounter.WornBy(_account);
        CountLevels(end, [.. worn, .. ItemCounter.In(_account.Frame, _account.Character), .. ItemCounter.In(_account.Frame, _account.Pocket)]);
        Keep(_ledger, OutfitLeft);
        if (_brought.Length > 0) _ledger.Lost[_raid] = _gear;
        _account.Settle(RaidEnd.Fallen);
    }

    private void LeaveRaid()
    {
        Lose("left");
        GoHome();
    }

    /// <summary>Adds up the upgrades of <c>items</c>, separately for each kind of end that a raid can have.</summary>
    private void CountLevels(string end, InventoryItem[] items)
    {
        var levels = items.Sum(item => _account.Rules.ConfigOf(item) is { } config ? ItemLevels.LevelOf(item, config) ?? 0 : 0);
        _counts[$"levels {end}"] = _counts.GetValueOrDefault($"levels {end}") + levels;
    }

    /// <summary>The player's connection breaks, and he is back before anything else has happened.</summary>
    private string LoseConnection()
    {
        if (_account.UnderWay.Count > 0) return "kept his line";
        _account.LoseConnection();
        if (_random.Next(2) == 0) Save();
        _account.ComeBack();
        return "lost his line and came back";
    }

    private string Die()
    {
        if (Revival.IsAtHand(_account.Frame, _account.Character)) return "got up again";
        for (var tick = 0; !_account.Frame.Ref<Health>(_account.Character).IsDead; tick++)
        {
            if (tick == 600) return "couldn't die";
            if (tick % 60 == 0) _account.Send(new UnaliveCommand { Entity = _account.Character });
            _account.Step();
        }

        Lose("lost");
        _stay = Stay.Decided;
        return "died";
    }
}
