namespace Draskel.Client;

/// What is shown instead of a game that can't be played: only why.
public static class StartupError
{
    static string title = "", words = "";

    /// In what the first picture needs. All else is found out while it is shown. None if it is whole.
    public static string? FindDamage()
    {
        if (!LoadingCover.IsWhole) return "A picture is missing in content/pictures.";
        try
        {
            _ = GameSettings.Instance;
            return null;
        }
        catch (Exception e) when (e is IOException or InvalidDataException)
        {
            return e.Message;
        }
    }

    /// What stands around the failure says only when the file was read.
    public static void TellDamage(Exception failure)
    {
        while (failure is TypeInitializationException or AggregateException && failure.InnerException is { } inner) failure = inner;
        TellDamage(failure.Message);
    }

    public static void TellDamage(string what)
    {
        Tell("Draskel is damaged", $"Please install it again: a file of the game is missing or can't be read. Your progress is safe.\n\n{what}");
    }

    /// Two games would overwrite each other's progress.
    public static void TellSecond() => Tell("Draskel is running already",
        "Close this window, and play on in the other one. Two players at one machine need a profile each: --profile NAME.");

    /// Usually an administrator has played here once, and the folder is his.
    public static void TellLocked(string why) => Tell("Your progress is out of reach",
        $"Draskel may not read the folder that it lies in. Give it back to your own account, and start again.\n\n{why}");

    static void Tell(string what, string cure)
    {
        (title, words) = (what, cure);
        Log.Warn($"{title}. {words}");
        Scenes.Load(GameScenes.NoStart);
    }

    [Scene(GameScenes.NoStart)]
    static Node Build()
    {
        var (cover, dialog) = (LoadingCover.IsWhole ? LoadingCover.Build("Splash") : new UiRect("Splash", At.Full()), DialogScreen.Build());
        if (cover.InChildren<Text>() is { } loading) loading.Value = "";
        return new() { cover, dialog, new Node { new Opening { Dialog = dialog.Get<DialogScreen>()!, Title = title, Words = words } } };
    }

    sealed class Opening : Component
    {
        public required DialogScreen Dialog { get; init; }
        public required string Title { get; init; }
        public required string Words { get; init; }

        protected override void OnStarted()
        {
            Dialog.Setup(DialogScreen.DialogType.Info, Title, Words, null, null);
            Dialog.AllowOverlayClose = false;
            Dialog.Show();
        }
    }
}
