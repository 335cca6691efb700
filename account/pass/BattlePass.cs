using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>The player's battle pass, with the points that he has and the rewards that he has collected.</summary>
public sealed class BattlePass
{
    public enum StateBP { NoStarted = 0, OnGoing = 1, Pause = 2, End = 3 }

    internal BattlePass(BattlePassData data)
    {
        Data = data;
        ListStep = [.. data.ListStep.Select(step => new StepBattlePass(this, step))];
    }

    public event Action? OnXpAdded;
    public event Action? OnXpReset;

    public BattlePassData Data { get; }
    public string IdBattlePass => Data.Name;
    public StateBP CurrentState { get; internal set; }
    public IReadOnlyList<StepBattlePass> ListStep { get; }
    public int XPBattlePass { get; private set; }
    public int MaxXP => ListStep[^1].XPNeeded;

    /// <summary>All steps are reached, so further points would be lost.</summary>
    public bool IsComplete => XPBattlePass >= MaxXP;

    /// <summary>How many steps are reached.</summary>
    public int GetLevelBattlePass()
    {
        var level = 0;
        while (level < ListStep.Count && !ListStep[level].IsLocked) level++;
        return level;
    }

    /// <summary>How many rewards the player has earned and not collected.</summary>
    public int GetAvailableRewardCount() => ListStep.Take(GetLevelBattlePass()).Sum(step => step.GetAvailableRewardCount());

    /// <summary>Adds points. Before the pass begins, they are lost. Once it is over, they come from missions that were completed in time, so they
    /// count.</summary>
    public void AddXP(int xp)
    {
        if (CurrentState == StateBP.NoStarted) return;
        XPBattlePass = Math.Min(XPBattlePass + xp, MaxXP);
        OnXpAdded?.Invoke();
    }

    public void ResetXP()
    {
        XPBattlePass = 0;
        OnXpReset?.Invoke();
    }

    public void Reset()
    {
        foreach (var reward in ListStep.SelectMany(step => step.Rewards)) reward.IsCollected = false;
        ResetXP();
    }

    internal JsonObject ToSave() => new()
    {
        ["IDBattlePass"] = IdBattlePass, ["CurrentXP"] = XPBattlePass,
        ["ListStep"] = new JsonArray([.. ListStep.Select(step => new JsonObject
        {
            ["FreeReward"] = new JsonObject { ["IsCollected"] = step.FreeReward.IsCollected },
            ["PremiumReward"] = new JsonObject { ["IsCollected"] = step.PremiumReward.IsCollected },
        })]),
    };

    /// <summary>Restores each step by its place in the list, whichever pass the record was written for. Designers may have taken out the last steps since
    /// then.</summary>
    internal void FromSave(JsonObject saved)
    {
        XPBattlePass = Math.Min((int?)saved["CurrentXP"] ?? 0, MaxXP);
        var steps = saved["ListStep"]!.AsArray();
        for (var i = 0; i < Math.Min(steps.Count, ListStep.Count); i++)
        {
            ListStep[i].FreeReward.IsCollected = (bool)steps[i]!["FreeReward"]!["IsCollected"]!;
            ListStep[i].PremiumReward.IsCollected = (bool)steps[i]!["PremiumReward"]!["IsCollected"]!;
        }
    }
}
