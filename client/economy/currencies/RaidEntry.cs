using System.Text.Json.Nodes;

namespace Draskel.Client;

/// What a raid costs. Whoever has led the squad there pays when it begins, and has it back if it is never played, or called off.
public sealed class RaidEntry : Component
{
    /// For the raid that he is in, or sets out for.
    int paid;
    bool hasBegun;

    public static int Price => GameManager.Instance!.PlayData.cost;
    public static bool CanPay => CanPayFor(GameManager.Instance!.PlayData);

    public static bool CanPayFor(PlayData raid) =>
        SocialManager.Instance is not { IsLeader: true } || ResourceManager.Instance!.gold.CanRemove(raid.cost);

    protected override void OnCreated()
    {
        GameManager.OnStateChange.Subscribe(this, state =>
        {
            // Who can't pay was stopped before; a squad that is already on its way isn't. Who comes back has paid.
            if (state == GameManager.State.Game && !MultiplayerManager.Instance!.IsReturning) Pay();
        });
        RaidEndManager.OnOver.Subscribe(this, end => Settle(isPlayed: end != RaidEnd.CalledOff));
        SaveManager.Keep(this, "RaidEntry", () => new JsonObject { ["Paid"] = paid, ["HasBegun"] = hasBegun },
            saved => (paid, hasBegun) = ((int?)saved?["Paid"] ?? 0, (bool?)saved?["HasBegun"] ?? false));
    }

    protected override void OnFrame()
    {
        if (paid == 0 || !Q.IsRunning) return;
        if (!Q.FV.RuntimeConfig.IsLobby) NoteBegin();
        else if (GameManager.Instance is { currentState: GameManager.State.Lobby } && RaidEndManager.Instance is { IsAwaited: false })
        {
            // He is home without an end: it has never begun, or it ended with the program, as he had chosen.
            Settle(isPlayed: hasBegun);
            SaveManager.Instance?.TrySave();
        }
    }

    void Pay()
    {
        // He may have left another one to the others on his way here.
        Settle(isPlayed: hasBegun);
        hasBegun = false;
        if (SocialManager.Instance!.PaysEntry && ResourceManager.Instance!.gold.TryRemove(Price)) paid = Price;
    }

    void NoteBegin()
    {
        if (hasBegun || !Q.FV.Global.Playing || Q.Own.IsNone) return;
        hasBegun = true;
        SaveManager.Instance?.TrySave();
    }

    void Settle(bool isPlayed)
    {
        if (!isPlayed && paid > 0) ResourceManager.Instance!.gold.Add(paid);
        paid = 0;
    }
}
