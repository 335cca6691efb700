using System.Text.Json.Nodes;

namespace Draskel.Client;

/// What a raid costs. Whoever has led the squad there pays when it begins, and has it back if it is never played, or called off.
public sealed class RaidEntry : Component
{
    /// For the raid that he is in, or sets out for.
    Entry last;

    /// For those that he has left behind, until their relays have said whether they count as played.
    readonly List<Entry> undecided = [];

    /// `Raid`: the relay's name for it.
    readonly record struct Entry(int Paid = 0, bool HasBegun = false, string Raid = "");

    public static int Price => GameManager.Instance!.PlayData.cost;
    public static bool CanPay => CanPayFor(GameManager.Instance!.PlayData);

    public static bool CanPayFor(PlayData raid) =>
        SocialManager.Instance is not { Squad.IsLeader: true } || ResourceManager.Instance!.gold.CanRemove(raid.cost);

    protected override void OnCreated()
    {
        GameManager.OnStateChange.Subscribe(this, state =>
        {
            // Who can't pay was stopped before; a squad that is already on its way isn't. Who comes back has paid.
            if (state == GameManager.State.Game && !MultiplayerManager.Instance!.IsReturning) Pay();
        });
        RaidEndManager.OnOver.Subscribe(this, End);
        SaveManager.Keep(this, "RaidEntry", Write, Read);
    }

    protected override void OnFrame()
    {
        if (!Q.IsRunning || (last.Paid == 0 && undecided.Count == 0)) return;
        if (!Q.FV.RuntimeConfig.IsLobby) NoteBegin();
        else if (GameManager.Instance is { currentState: GameManager.State.Lobby } && RaidEndManager.Instance is { IsAwaited: false }) SettleAtHome();
    }

    void Pay()
    {
        // He may have left another one to the others on his way here.
        SetAside();
        Settle(last, isPlayed: last.HasBegun);
        last = new(SocialManager.Instance!.Matchmaking.PaysEntry && ResourceManager.Instance!.gold.TryRemove(Price) ? Price : 0);
    }

    void NoteBegin()
    {
        if (last.Raid == "" && RaidEndManager.Instance?.Open is { Raid: not "" } raid) last = last with { Raid = raid.Raid };
        if (last.HasBegun || !Q.FV.Global.Playing || Q.Own.IsNone) return;
        last = last with { HasBegun = true };
        SaveManager.Instance?.TrySave();
    }

    void End(RaidEnd end)
    {
        var raid = RaidEndManager.Instance!.Open?.Raid;
        var left = undecided.FindIndex(entry => entry.Raid == raid);
        Settle(left < 0 ? last : undecided[left], isPlayed: end != RaidEnd.CalledOff);
        if (left < 0) last = default;
        else undecided.RemoveAt(left);
    }

    /// He is home without an end: it has never begun, or it ended with the program, as he had chosen.
    void SettleAtHome()
    {
        SetAside();
        Entry[] over = [last, .. undecided.Where(static entry => !IsAside(entry))];
        if (!over.Any(static entry => entry.Paid > 0)) return;
        foreach (var entry in over) Settle(entry, isPlayed: entry.HasBegun);
        last = default;
        undecided.RemoveAll(over.Contains);
        SaveManager.Instance?.TrySave();
    }

    void SetAside()
    {
        if (last.Paid == 0 || !IsAside(last)) return;
        undecided.Add(last);
        last = default;
    }

    static bool IsAside(Entry entry) => entry.Raid != "" && OpenRaid.Aside.Any(raid => raid.Raid == entry.Raid);

    static void Settle(Entry entry, bool isPlayed)
    {
        if (!isPlayed && entry.Paid > 0) ResourceManager.Instance!.gold.Add(entry.Paid);
    }

    JsonObject Write()
    {
        var saved = Write(last);
        if (undecided.Count > 0) saved["Undecided"] = new JsonArray([.. undecided.Select(Write)]);
        return saved;
    }

    void Read(JsonNode? saved)
    {
        last = ReadEntry(saved);
        undecided.Clear();
        undecided.AddRange((saved?["Undecided"] as JsonArray ?? []).Select(ReadEntry));
    }

    static JsonObject Write(Entry entry) => new() { ["Paid"] = entry.Paid, ["HasBegun"] = entry.HasBegun, ["Raid"] = entry.Raid };

    static Entry ReadEntry(JsonNode? saved) => new((int?)saved?["Paid"] ?? 0, (bool?)saved?["HasBegun"] ?? false, (string?)saved?["Raid"] ?? "");
}
