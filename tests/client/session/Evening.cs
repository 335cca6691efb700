using System.Numerics;
using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>An evening of one player: his whole client, with a real relay and a second player. The mishaps may come in any order.</summary>
internal sealed class Evening : CableTest
{
    private const string Gun = "smg", Desert = "desert_FTUE";

    private const int Gold = 1000, MostMishaps = 8;

    /// <summary>How many entries at the end of <c>Mishaps</c> answer a question. An open question is often answered before anything else happens.</summary>
    private const int Answers = 3;

    /// <summary>Seconds until the next mishap.</summary>
    private static readonly float[] Pauses = [0, .1f, 1, 3, 3, 12, 12, 70];

    /// <summary><c>Happen</c> returns false if the mishap isn't possible now. Its number chooses among several possibilities.</summary>
    public static readonly (string Name, Func<Evening, int, bool> Happen)[] Mishaps =
    [
        ("he sets out with somebody", static (him, _) => him.SetOut(Desert, players: 2)),
        ("he sets out alone", static (him, _) => him.SetOut(Desert, players: 1)),
        ("he pays for a raid", static (him, number) => him.SetOut("scifi", players: number % 3)),
        ("he sets out for a match", static (him, number) => him.SetOut("arena", players: number % 3)),
        ("he finds a match", static (him, _) => him.FindMatch()),
        ("he plays without a relay", static (him, _) => him.SetOut(Desert, players: 0)),
        ("his line breaks", static (him, _) => him.Pull(isOut: true)),
        ("his line is back", static (him, _) => him.Pull(isOut: false)),
        ("his game is killed", static (him, _) => him.Restart(isKilled: true)),
        ("he closes the game", static (him, _) => him.Restart(isKilled: false)),
        ("the server ends", static (him, _) => him.EndServer(isKilled: false)),
        ("the server is killed", static (him, _) => him.EndServer(isKilled: true)),
        ("the server starts", static (him, _) => him.StartServer()),
        ("the server starts elsewhere", static (him, _) => him.Move()),
        ("the other one comes", static (him, _) => him.MeetStranger()),
        ("the other one leaves", static (him, _) => him.PartFromStranger()),
        ("the other one falls", static (him, _) => him.Fall(him.Other)),
        ("the other one flies out", static (him, _) => him.FlyOut(him.Other)),
        ("he drops his gun", static (him, _) => him.DropGun()),
        ("the other one gets his gun", static (him, _) => him.GiveGun()),
        ("he falls", static (him, _) => him.Fall(him.Own)),
        ("he flies out", static (him, _) => him.FlyOut(him.Own)),
        ("he leaves by the menu", static (him, _) => him.Leave()),
        ("he goes back to his raid", static (him, _) => him.Reply("Back to your raid")),
        ("he gives it up", static (him, _) => him.Reply("Give it up")),
        ("he presses a button", static (him, number) => him.PressAny(number)),
    ];

    /// <summary>What must hold once nothing more happens. <c>Fault</c> says what is wrong. Null: nothing is.</summary>
    private static readonly (string Name, Func<Evening, string?> Fault)[] Rules =
    [
        ("No error is logged", static him => him.Errors()),
        ("He is at home", static _ => IsAtHome ? null : Screen()),
        ("Nothing stands before him for ever", static _ => UIManager.Instance!.IsLoading || Question != null ? Screen() : null),
        ("No raid keeps his kit", static _ => Player.Belongings.Raids.Count > 0 ? Screen() : null),
        ("Nothing of his is there twice", static him => him.Twice()),
        ("Nothing of his is gone", static him => him.Gone()),
        ("He loses nothing without a reason", static him => him._mayLose || ForSale.Length == 0 ? null : string.Join(' ', ForSale)),
        ("He reads that he has lost something", static him => him._hasRead || ForSale.Length == 0 ? null : Screen()),
        ("His gold is his", static him => him.Money()),
        ("His squad sees what he wears", static _ => Worn == Shown ? null : $"{Worn}, not {Shown}"),
        ("\"Play\" leads into a raid", static him => him.CanPlay() ? null : Screen()),
    ];

    private readonly string[] _things;

    /// <summary>The screens that the player has seen and the buttons that he has pressed at random, to explain a failure.</summary>
    private readonly List<string> _diary = [];
    private readonly List<(int Mishap, int Number)> _happened = [];
    private int _rooms;
    private double _seenAt = double.MinValue;
    private string _seen = "";

    /// <summary>Whether the player's game last showed his gun on him, or on the ground where he had dropped it.</summary>
    private bool _showsGun;
    private bool _hasServer = true, _mayLose, _hasRead, _hasWon, _isGiven, _isTaken, _isDropped, _wasKilled, _hadServerEnd, _isForgotten;

    public Evening(int seed) : base(raids: seed)
    {
        StartAtHome();
        ResourceManager.Instance!.Gold.Add(Gold - ResourceManager.Instance.Gold.Amount);
        TakeUp(Gun);
        SaveManager.Instance!.TrySaveNow();
        MeetAt(Cable.Port);
        _things = Things().Split(' ');
    }

    private static PlayerDataManager Player => PlayerDataManager.Instance!;
    private static DialogScreen? Question => UIManager.Instance.OrNone()?.GetScreen<DialogScreen>() is { IsOpen: true } dialog ? dialog : null;
    private static string Worn => ItemConfigs.ConfigOf(new LoadoutInfo(Q.Me, Q.FV).Weapon)?.ItemId ?? "";
    private static string Shown => SocialManager.Instance!.Squad.GetSquadMember(SocialManager.Instance.Account.Id)?.Loadout.WeaponId ?? "";
    private static string[] ForSale => [.. Player.Belongings.LostLoadouts.All.Where(static lost => !lost.IsRetrieved).SelectMany(static lost => lost.GetItems()).Select(Name)];

    private static bool IsInRaid => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby;

    public IReadOnlyList<(int Mishap, int Number)> Happened => _happened;

    private static bool IsRelayed => SessionRunner.Default?.Session is NetworkedSession;

    /// <summary>The true state of the player's raid: the relay's frame, or his own if his raid has no relay or the server has ended.</summary>
    private Frame Raid => IsInRaid && !IsRelayed || !_hasServer ? Q.FV : Truth;

    private EntityHandle Own => Find(isOther: false);
    private EntityHandle Other => Find(isOther: true);

    /// <summary>Whether the other player was seen in the raid within the last three seconds. This player's game notices only after a while that the other one
    /// has gone.</summary>
    private bool IsOtherThere => Clock.SinceStart < _seenAt + 3;

    /// <summary>Plays these steps. Returns the rule that is broken in the end, and how. Null: all rules hold.</summary>
    public (string Rule, string Fault)? Play(IEnumerable<(int Mishap, int Number)> steps)
    {
        try
        {
            foreach (var (mishap, number) in steps)
            {
                if (Question != null && mishap < Mishaps.Length - Answers && number % 2 == 0) continue;
                if (!Mishaps[mishap].Happen(this, number)) continue;
                _happened.Add((mishap, number));
                Pass(Pauses[number % Pauses.Length]);
                if (_happened.Count == MostMishaps) break;
            }
            ComeToRest();
        }
        catch (Exception error) when (error is Xunit.Sdk.XunitException or NullReferenceException or InvalidOperationException)
        {
            return ("Nothing throws or hangs", $"{error} {Screen()}");
        }
        foreach (var (name, find) in Rules) if (find(this) is { } fault) return (name, $"{fault} [{string.Join(", ", _diary)}]");
        return null;
    }

    public static string Describe((int Mishap, int Number) step) => $"{Mishaps[step.Mishap].Name} ({Pauses[step.Number % Pauses.Length]} s)";

    private static string Name(InventoryItem item) => ItemConfigs.ConfigOf(item)!.ItemId;

    /// <summary>The texts on the screen, to explain a failure.</summary>
    private static string Screen() => string.Join(" | ", Words().Where(static words => words.Length > 8).Distinct().TakeLast(12))
        + $" raids {PlayerDataManager.Instance?.Belongings.Raids.Count}, loading {UIManager.Instance.OrNone()?.IsLoading}";

    private string? Errors()
    {
        string[] errors = [.. Faults().Where(static fault => !fault.Contains("tick", StringComparison.OrdinalIgnoreCase))];
        return errors.Length == 0 ? null : string.Join('\n', errors.Take(3));
    }

    /// <summary>Names the items that the player has more often than he should. Null: there are none. A lost item can be bought back even if another player has
    /// found it since then. If his game can't know that the other one has his gun (<c>_isForgotten</c>), he may have it, too. The basic pistol, which unarmed
    /// players get, may be kept from a raid.</summary>
    private string? Twice()
    {
        string[] has = Things().Split(' ');
        return Tell(thing => thing != "pistol_basic" && Of(has, thing) + Math.Max(Of(ForSale, thing), _isTaken && !_isForgotten && thing == Gun ? 1 : 0) > Of(_things, thing));
    }

    private string? Gone()
    {
        string[] has = [.. Things().Split(' '), .. ForSale];
        return Tell(thing => Of(has, thing) < Of(_things, thing) && !(thing == Gun && (_isGiven || (_isDropped && _hasWon))));
    }

    /// <summary>Returns the player's gold if it is wrong, or null. Gold may be missing only for the price of raids that he has played. If he has flown out, he
    /// may also have found some.</summary>
    private string? Money()
    {
        var (gold, price) = (ResourceManager.Instance!.Gold.Amount, GameAssets.Find<PlayData>("mode_scifi").Cost);
        return _hasWon || gold == Gold || (_mayLose && gold < Gold && (Gold - gold) % price == 0) ? null : $"{gold}";
    }

    private static int Of(string[] all, string thing) => all.Count(other => other == thing);

    private string? Tell(Func<string, bool> isWrong)
    {
        string[] wrong = [.. _things.Distinct().Where(isWrong)];
        return wrong.Length == 0 ? null : $"{string.Join(' ', wrong)}; he had {string.Join(' ', _things)}; he has {Things()}; for sale {string.Join(' ', ForSale)}";
    }

    private EntityHandle Find(bool isOther)
    {
        if (!Q.IsRunning || !_hasServer && IsRelayed || Raid.RuntimeConfig.IsLobby || !Raid.Global.Playing) return EntityHandle.None;
        foreach (var each in Raid.Each<PlayerLink>())
        {
            var link = Raid.Ref<PlayerLink>(each);
            if (!link.Player.IsNone && $"{link.Username}" == "Wim_" == isOther && !Raid.IsOutOfRaid(each)) return each;
        }
        return EntityHandle.None;
    }

    private bool Pull(bool isOut)
    {
        var isNews = Cable.IsOut != isOut;
        Cable.IsOut = isOut;
        return isNews;
    }

    private bool CanSetOut(string raid)
    {
        for (var i = 0; i < 10 && IsAtHome && !UIManager.Instance!.IsClear && Question == null; i++) Pass(.5f);
        if (!IsAtHome || !UIManager.Instance!.IsClear || MultiplayerManager.Instance!.Client is { IsEntering: true }) return false;
        PartFromStranger();
        _rooms++;
        _wasKilled = _hadServerEnd = false;
        SocialManager.Instance!.Choice.SelectRaid(raid);
        return true;
    }

    private bool FindMatch()
    {
        if (!CanSetOut("desert")) return false;
        var social = SocialManager.Instance!;
        Backend.IsCrowded = true;
        if (social.Matchmaking.IsUnarmed) Player.Belongings.EquipBest(EquipmentSlotType.Weapon);
        Pass(1);
        social.Matchmaking.SetReadyStatus(true);
        Pass(1);
        if (social.Matchmaking.IsInMatchmaking) FakeClient.Match($"room{_rooms}", GameManager.Instance!.PlayData.RaidId, (FakeClient)social.Client, Backend.Enter($"Wim{_rooms}"));
        Backend.IsCrowded = false;
        MeetStranger();
        return true;
    }

    private bool SetOut(string raid, int players)
    {
        if (!CanSetOut(raid)) return false;
        if (players == 0) _mayLose = true;
        if (players == 0) MultiplayerManager.Instance!.ConnectToSessionGame("", 1);
        else MultiplayerManager.Instance!.ConnectToSessionGame($"room{_rooms}", "", players, MultiplayerManager.SessionMode.Networked);
        if (players == 2) MeetStranger();
        return true;
    }

    private bool MeetStranger()
    {
        if (Stranger != null || !_hasServer || _rooms == 0 || IsInRaid && Raid == Q.FV) return false;
        Stranger = new(Port, $"stranger{Clock.Frame}") { IsReady = true, Room = $"room{_rooms}" };
        return true;
    }

    private bool PartFromStranger()
    {
        if (Stranger == null) return false;
        Stranger.Leave();
        Stranger = null;
        return true;
    }

    private bool Restart(bool isKilled)
    {
        var wasOut = Cable.IsOut;
        if (isKilled) Forget(ref _wasKilled);
        else
        {
            Engine.Engine.Close();
            Carry();
        }
        Kill(Save);
        Carry();
        Cable.IsOut = wasOut;
        UntilTheRelay(static () => IsAtHome);
        return true;
    }

    private bool EndServer(bool isKilled)
    {
        if (!_hasServer) return false;
        var wasOut = Cable.IsOut;
        Forget(ref _hadServerEnd);

        // The other one has flown out with the player's gun, but the player's game still showed it as his: the tick in which it left him hadn't come yet. Now
        // nobody can tell the game any more, and he gets back what it showed.
        _isForgotten |= _isTaken && _showsGun;
        Cable.IsOut |= isKilled;
        EndRelay();
        Carry();
        Cable.IsOut = wasOut;
        _hasServer = false;
        PartFromStranger();
        return true;
    }

    /// <summary>Sets <c>mishap</c> to true, which is <c>_wasKilled</c> or <c>_hadServerEnd</c>. After both mishaps, the player has what his game knew last, which
    /// may be only what he had brought.</summary>
    private void Forget(ref bool mishap)
    {
        mishap = true;
        _isForgotten |= _wasKilled && _hadServerEnd;
    }

    private static bool ShowsGun()
    {
        if (new LoadoutInfo(Q.Own, Q.FV).Items.Any(static item => Name(item) == Gun)) return true;
        foreach (var thing in Q.FV.Each<Pickable>())
            if (Q.FV.Ref<Pickable>(thing).Source == Q.Own && Name(Q.FV.Ref<Pickable>(thing).InventoryItem) == Gun) return true;
        return false;
    }

    private bool StartServer()
    {
        if (_hasServer) return false;
        StartRelay();
        Cable.Relay = Port;
        _hasServer = true;
        return true;
    }

    private bool Move()
    {
        EndServer(isKilled: true);
        StartRelay();
        Cable.Dispose();
        Cable = new(Port) { IsOut = Cable.IsOut };
        _hasServer = true;
        MeetAt(Cable.Port);
        return true;
    }

    private bool Fall(EntityHandle who)
    {
        if (who.IsNone) return false;
        _mayLose |= who == Own;
        Raid.Ref<Health>(who) = Raid.Ref<Health>(who) with { CurrentValue = 0, IsDead = true };
        return true;
    }

    private bool FlyOut(EntityHandle who)
    {
        if (who.IsNone) return false;
        foreach (ref var item in Raid.Heap.List(Raid.Ref<Inventory>(who).InventoryItems))
            if (who == Other && Name(item) == Gun) (_isTaken, _isForgotten) = (true, false);
        _hasWon |= who == Own;
        return Raid.Ref<PlayerCharacter>(who).Extracted = true;
    }

    private bool DropGun()
    {
        if (!HasBegun || Worn != Gun || Cable.IsOut) return false;
        MultiplayerManager.Send(new DropSlotInventoryItemCommand { Owner = Q.Me, SlotType = EquipmentSlotType.Weapon });
        _isDropped = true;
        Pass(2);
        return true;
    }

    /// <summary>The player drops his gun, and the other one picks it up.</summary>
    private bool GiveGun()
    {
        if (Other.IsNone) return false;
        DropGun();
        if (Other.IsNone) return false;
        foreach (var thing in Raid.Each<Pickable>())
        {
            if (Raid.Ref<Pickable>(thing).InventoryItem is var item && ItemConfigs.ConfigOf(item)?.ItemId != Gun) continue;
            Raid.Heap.List(Raid.Ref<Inventory>(Other).InventoryItems).Add(item);
            Raid.Destroy(thing);
            return _isGiven = true;
        }
        return false;
    }

    private bool Leave()
    {
        if (!IsInRaid || UIManager.Instance!.IsCovered || Question != null) return false;
        _hasRead = true;
        _mayLose |= HasBegun;
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        return true;
    }

    private bool Reply(string caption)
    {
        if (!Asks(caption)) return false;
        Press(caption);
        return true;
    }

    /// <summary>Presses a button as a finger would: none that is covered.</summary>
    private bool PressAny(int number)
    {
        Button[] buttons = [.. Scenes.FindAll<Button>().Where(static button => button.Interactable && IsAt(UiCamera.ToScreen(button.Node.Position), button.Node))];
        if (buttons.Length == 0) return false;
        var button = buttons[number % buttons.Length];
        _mayLose |= HasBegun;
        _diary.Add($"\"{(button.Caption.Length > 0 ? button.Caption : button.Node.Name)}\"");
        Press(UiCamera.ToScreen(button.Node.Position), framesAfter: 2);
        return true;
    }

    private static bool IsAt(Vector2 pixel, Node button)
    {
        for (Node? node = UiHits.Front(pixel); node != null; node = node.Parent) if (node == button) return true;
        return false;
    }

    /// <summary>Server and connection work again, the player answers all questions, and the helicopter brings him home. He leaves a match by the menu.</summary>
    private void ComeToRest()
    {
        StartServer();
        Cable.IsOut = false;
        for (var i = 0; i < 90 && (i < 5 || !IsAtHome || !UIManager.Instance!.IsClear || Player.Belongings.Raids.Count > 0); i++)
        {
            Pass(2);

            // Raids whose server has moved can't be asked about any more. They expire here.
            if (i == 30 && IsAtHome) TurnClock(ReconnectInformation.Lifetime);
            foreach (var caption in (string[])["Give it up", "OK!", "Continue", "Keep waiting"])
                if (Scenes.FindAll<Button>().FirstOrDefault(button => button.Caption == caption) is { } button) button.Clicked.Raise();
            if (IsAtHome && UIManager.Instance!.GetVisibleScreen() is { CanClose: true } page && page != Question) page.Hide();
            if (i > 10 && HasBegun && !Own.IsNone) FlyOut(Own);
            if (i > 20) Leave();
        }
    }

    private bool CanPlay()
    {
        UIManager.Instance!.HideAll();
        Frame(30);
        if (Worn == "") Player.Belongings.EquipBest(EquipmentSlotType.Weapon);
        Frame(30);
        SocialManager.Instance!.Choice.SelectRaid("desert_FTUE");
        HUDManager.Instance!.TryDeploy(forcing: true);
        for (var i = 0; i < 10 && !HasBegun; i++) Pass(2);
        return HasBegun;
    }

    /// <summary>Also notes when the player may lose items. The other player can take them only while both characters are in the raid and this player is
    /// away.</summary>
    protected override void Carry()
    {
        base.Carry();
        _hasRead |= UIManager.Instance.OrNone()?.GetScreen<HUDGameOver>() is { IsOpen: true }
            || Question != null && Words().Any(static words => words.Contains(RaidEndManager.KitIsLost, StringComparison.Ordinal));
        if (IsInRaid && IsRelayed && !Q.Own.IsNone) _showsGun = ShowsGun();
        if (Clock.Frame % 16 != 0) return;
        Note();
        if (!Other.IsNone) _seenAt = Clock.SinceStart;
        _mayLose |= (IsAtHome || Cable.IsOut) && !Own.IsNone && IsOtherThere;

        // Enemies can kill the player at any time.
        _mayLose |= HasBegun && Q.FV.IsDead(Q.Me);
    }

    private void Note()
    {
        var page = UIManager.Instance.OrNone()?.GetVisibleScreen()?.GetType().Name;
        var sight = $"{(IsAtHome ? "home" : HasBegun ? "raid" : "between")} {page} {RaidEndManager.Instance.OrNone()?.Last?.End}".TrimEnd();
        if (sight != _seen) _diary.Add($"{Clock.SinceStart:0} {_seen = sight}");
    }

    /// <summary>The logged errors have been checked by a rule already.</summary>
    public override void Dispose()
    {
        Faults();
        base.Dispose();
    }
}
