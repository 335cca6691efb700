namespace Draskel.Client;

/// <summary>Carries out the calls that are written in <c>content/</c>, such as "Tutorial.SetIndexStory FirstRaid". If a call fails, that is logged, and the
/// other calls are still made.</summary>
public static class StoryCalls
{
    /// <summary>Makes these calls, some after a delay. Delayed calls are dropped if <c>owner</c> is gone by then.</summary>
    public static void Raise(this Component owner, string[]? calls)
    {
        foreach (var text in calls ?? [])
        {
            var call = StoryCall.Read(text, GameAssets.All);
            if (call.Delay > 0) owner.Invoke(() => Make(call), call.Delay);
            else Make(call);
        }
    }

    private static void Make(StoryCall call)
    {
        if (TargetOf(call) is not { } target) return;
        try { call.Operation.Invoke(target, call.Arguments); }
        catch (Exception e) { Log.Exception(e.InnerException ?? e); }
    }

    /// <summary>The object that carries out the call. Null: it doesn't exist where the player is now.</summary>
    private static object? TargetOf(StoryCall call) => call.Operation.DeclaringType switch
    {
        var type when type == typeof(IFtueCalls) => FTUEDialogueMissionManager.Instance,
        var type when type == typeof(IGateCalls) => Scenes.Find<ListStaticColliders>(),
        _ => Scenes.Find<ManageTutorial>(),
    };
}
