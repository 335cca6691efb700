namespace Draskel.Client;

/// <summary>Shows why the game can't be played, in place of the game.</summary>
public static class StartupError
{
    private static string _title = "", _words = "";

    /// <summary>Checks the files for the first picture. All others are checked while that is shown. Null: nothing is damaged.</summary>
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

    /// <summary>Shows the innermost failure: those around it only say when the file was read.</summary>
    public static void TellDamage(Exception failure)
    {
        while (failure is TypeInitializationException or AggregateException && failure.InnerException is { } inner) failure = inner;
        TellDamage(failure.Message);
    }

    public static void TellDamage(string what)
    {
        Tell("Draskel is damaged", $"Please install it again: a file of the game is missing or can't be read. Your progress is safe.\n\n{what}");
    }

    /// <summary>Refuses a second game with the same profile: the two would overwrite each other's progress.</summary>
    public static void TellSecond() => Tell("Draskel is running already",
        "Close this window, and play on in the other one. Two players at one machine need a profile each: --profile NAME.");

    /// <summary>Says that the saves can't be read. Usually an administrator has played here once, and owns their folder.</summary>
    public static void TellLocked(string why) => Tell("Your progress is out of reach",
        $"Draskel may not read the folder that it lies in. Give it back to your own account, and start again.\n\n{why}");

    private static void Tell(string what, string cure)
    {
        _title = what;
        _words = cure;
        Log.Warn($"{_title}. {_words}");
        Scenes.Load(GameScenes.NoStart);
    }

    [Scene(GameScenes.NoStart)]
    private static Node Build()
    {
        var cover = LoadingCover.IsWhole ? LoadingCover.Build("Splash") : new UiRect("Splash", At.Full());
        var dialog = DialogScreen.Build();
        if (cover.InChildren<Text>() is { } loading) loading.Value = "";
        return new() { cover, dialog, new Node { new StartupDialog { Dialog = dialog.Get<DialogScreen>()!, Title = _title, Words = _words } } };
    }

    private sealed class StartupDialog : Component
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
