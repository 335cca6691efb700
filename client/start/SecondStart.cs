namespace Draskel.Client;

/// What a second start with the same profile shows: two games would overwrite each other's progress.
static class SecondStart
{
    [Scene(GameScenes.SecondStart)]
    static Node Build()
    {
        var (cover, dialog) = (Cover.Build("Splash"), DialogScreen.Build());
        cover.InChildren<Text>()!.Value = "";
        return new() { cover, dialog, new Node { new Opening { Dialog = dialog.Get<DialogScreen>()! } } };
    }

    sealed class Opening : Component
    {
        public required DialogScreen Dialog { get; init; }

        protected override void OnStarted()
        {
            Dialog.Setup(DialogScreen.DialogType.Info, "Draskel is running already",
                "Close this window, and play on in the other one. Two players at one machine need a profile each.", null, null);
            Dialog.AllowOverlayClose = false;
            Dialog.Show();
        }
    }
}
