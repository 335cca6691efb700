/*
 * Collects the testers' switches, numbers and buttons in one object, whose attributes give a panel
 * the group, name and order of each. Members pass their work on: some set values on managers or in
 * static fields, others send commands through MultiplayerManager, so that the simulation makes the
 * change. Many getters fall back to a neutral value while their manager is missing, but the
 * actions marked with an exclamation mark need it to exist. Where a change alters what another
 * property shows, Tell announces that property.
 */
using System.ComponentModel;

namespace Draskel.Client;

/// Its place in the group. Without one it comes first.
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Method)]
public sealed class SortAttribute(int priority) : Attribute
{
    public int Priority => priority;
}

/// What testers can change and do while the game runs. The panel shows each property and method in here, in groups.
public sealed class DebugOptions : INotifyPropertyChanged
{
    /// <summary>
    /// Attribute arguments must be compile-time constants, so these have to stay const. Members are
    /// grouped by this text, tags included.
    /// </summary>
    const string Cheat = "<color=green><b>CHEAT</b></color>", Debug = "<color=orange><b>DEBUG</b></color>", Config = "<color=green><b>CONFIG</b></color>";
    const string QuickPlay = "<color=cyan><b>QUICK_PLAY</b></color>", Spawn = "<color=yellow><b>SPAWN</b></color>", Save = "<color=cyan><b>SAVE</b></color>";

    /// Shows what is going on over the picture.
    public static bool showDebugInfo { get; set; }

    /// Of the area that is guessed ahead, around the player.
    public static int predictionCullingRadius { get; set; } = 15;

    /// How fast and how far the camera looks ahead.
    public static float cameraOffsetSpeed { get; set; } = 2;
    public static float cameraOffsetMaxDistance { get; set; } = 3;

    /// <summary>
    /// These hold what was typed until the matching button is pressed; setting them changes nothing
    /// in the game by itself.
    /// </summary>
    static int playerXPToAdd, playerXPToSet, eloToAddOrRemove;
    int indexSave;

    public event PropertyChangedEventHandler? PropertyChanged;

    /// <summary>
    /// The event and the selected save's index belong to the instance, so a listener has to
    /// subscribe to this one to hear of changes made through it.
    /// </summary>
    public static DebugOptions Current { get; } = new();

    [Category(Cheat), DisplayName("Immortal")]
    public bool _immortal
    {
        get => GameManager.Instance?.IsImmortalPlayer == true;
        set
        {
            GameManager.Instance!.IsImmortalPlayer = value;
            // The flag on GameManager is what the getter reads back; the command carries the same
            // value to the simulation. Both have to be set, or the panel and the simulation
            // disagree.
            MultiplayerManager.Send(new CommandPlayerSetImmortal { Owner = Q.Me, Immortal = value });
        }
    }

    [Category(Cheat), DisplayName("/Kill")] public void KillAllEnemies() => MultiplayerManager.Send(new KillAllEnemiesCommand { killer = Q.Me });
    [Category(Cheat)] public void Unalive() => MultiplayerManager.Send(new UnaliveCommand { entity = Q.Me });
    /// <summary>
    /// A number and the button that uses it have neighbouring priorities, here 100 and 101, which
    /// keeps them together in the group.
    /// </summary>
    [Category(Cheat), Sort(100)] public int xpToAdd { get => playerXPToAdd; set => playerXPToAdd = value; }
    [Category(Cheat), Sort(101)] public void AddXP() => LevelManager.Instance!.AddXPDirect(playerXPToAdd);
    [Category(Cheat), Sort(200)] public int xpToSet { get => playerXPToSet; set => playerXPToSet = value; }
    [Category(Cheat), Sort(201)] public void SetLevelXP() => LevelManager.Instance!.SetLevelWithXP(playerXPToSet);
    /// <summary>
    /// Replaces the amount rather than adding to it: entering 50 while 200 are held leaves 50.
    /// </summary>
    [Category(Cheat)] public int gold { get => ResourceManager.Instance?.gold.amount ?? 0; set => ResourceManager.Instance!.gold.Set(value); }
    [Category(Cheat), DisplayName("HC")] public int hardCurrency { get => ResourceManager.Instance?.hardCurrency.amount ?? 0; set => ResourceManager.Instance!.hardCurrency.Set(value); }
    [Category(Cheat)] public int scraps { get => ResourceManager.Instance?.scraps.amount ?? 0; set => ResourceManager.Instance!.scraps.Set(value); }
    [Category(Cheat), Sort(300)] public int eloToAdd { get => eloToAddOrRemove; set => eloToAddOrRemove = value; }
    [Category(Cheat), Sort(301)] public void AddElo() => SocialManager.Instance!.AddOrRemoveELO(eloToAddOrRemove);
    [Category(Cheat), Sort(302)] public int elo => SocialManager.Instance?.elo ?? 0;

    /// The session keeps them.
    [Category(Cheat)]
    public void TransferItemsFromBagToStash()
    {
        // The backpack is read from the player's entity in the current frame, so nothing happens
        // unless a session is running and that entity still exists.
        if (Q.IsRunning && Q.FP.Exists(Q.Me)) PlayerDataManager.Instance!.Stash.AddInventoryItems(new LoadoutInfo(Q.Me, Q.FP).backpack);
    }

    /// <summary>
    /// Forwards to the static property, so a change here reaches code that reads the static one
    /// without an instance.
    /// </summary>
    [Category(Debug)] public int PredictionCullingRadius { get => predictionCullingRadius; set => predictionCullingRadius = value; }

    [Category(Debug), DisplayName("Debug Info")]
    public bool ShowDebugInfo
    {
        get => showDebugInfo;
        set
        {
            showDebugInfo = value;
            // Stored as a number, 1 or 0.
            Prefs.Set("debug_info", value ? 1 : 0);
        }
    }

    /// <summary>
    /// The value lives in a static member of SocialManager, so it can be read and set before that
    /// manager is created.
    /// </summary>
    [Category(Debug), DisplayName("AutoStart Timer")] public int AutoStartTimer { get => SocialManager.MaxTimeToFindMatch; set => SocialManager.MaxTimeToFindMatch = value; }
    [Category(Debug)] public void ToggleProfiler() => Profiler.Toggle();
    [Category(Debug)] public void SpawnRandomPattern() => AtPlayer(place => RaidManager.Instance!.SpawnRandomPattern(place));
    [Category(Debug)] public void SpawnDrop() => AtPlayer(place => RaidManager.Instance!.SpawnDrop(place));
    /// <summary>
    /// The 100 are added only in the first callback; the second one just writes to the log.
    /// </summary>
    [Category(Debug)] public void RewardHC() => Monetization.TryShowRewardedAd("test", () => ResourceManager.Instance!.hardCurrency.Add(100), () => Log.Info("Fail"));
    /// <summary>
    /// Inactive screens are included, so one that is open but hidden from view is told to hide too.
    /// </summary>
    [Category(Debug)] public void EmergencyClose() => Scenes.FindAll<UIScreen>(inactive: true).ForEach(screen => screen.Hide());
    [Category(Debug)] public void Disconnect() => MultiplayerManager.Instance!.OnDisconnectClick();
    [Category(Debug)] public void OpenBackpack() => UIManager.Instance!.ShowPopup<InventoryScreen>();
    [Category(Debug)] public void ShowDummyNotification() => UIManager.Notify(null, "Test", "Test", () => Log.Info("OnTap"));
    [Category(Debug)] public void Revive() => MultiplayerManager.Send(new CommandRevive { entityRef = Q.Me });

    [Category(Config)]
    public int AppVersionIndex
    {
        get => MultiplayerManager.Instance?.selectedAppVersion ?? 0;
        set
        {
            // Without a manager the new value is dropped and no change is announced.
            if (MultiplayerManager.Instance is not { } manager) return;
            // The upper limit is one past the count of custom versions: with 3 of them the index
            // runs from 0 to 4, and 9 becomes 4.
            manager.selectedAppVersion = Math.Clamp(value, 0, manager.CustomVersions.Length + 1);
            Tell(nameof(AppVersionIndex));
            // The version's text is read from the same manager as the index, so it has to be
            // announced along with it.
            Tell(nameof(AppVersion));
        }
    }

    [Category(Config)] public string AppVersion => MultiplayerManager.Instance?.AppVersion ?? "";
    [Category(Config)] public float ResolutionScaling { get => ScreenResolution.Instance?.scale ?? 1; set => ScreenResolution.Instance!.Scale = value; }
    [Category(Config)] public float FoV
    {
        get => CameraManager.Instance?.FieldOfView ?? 0;
        // The assignment is the argument, so FieldOfView is stored before SetFov runs, and the
        // getter then has the new value to read. With no camera manager the argument isn't
        // evaluated either, and nothing happens.
        set => CameraManager.Instance?.SetFov(CameraManager.Instance.FieldOfView = value, .125f);
    }
    [Category(Config)] public float AimJoystickFireThreshold { get => LocalInput.FireThreshold; set => LocalInput.FireThreshold = value; }
    [Category(Config)] public float CameraOffsetSpeed { get => cameraOffsetSpeed; set => cameraOffsetSpeed = value; }
    [Category(Config)] public float CameraOffsetMaxDistance { get => cameraOffsetMaxDistance; set => cameraOffsetMaxDistance = value; }

    /// <summary>
    /// The text is the raid's id and need not match the button's name: Deathmatch, for one, selects
    /// "arena".
    /// </summary>
    [Category(QuickPlay), DisplayName("Apo")] public void PlayApo() => SocialManager.Instance!.SelectRaid("apo");
    [Category(QuickPlay), DisplayName("Rome")] public void PlayRome() => SocialManager.Instance!.SelectRaid("rome");
    [Category(QuickPlay), DisplayName("Constru")] public void PlayConstru() => SocialManager.Instance!.SelectRaid("constru");
    [Category(QuickPlay), DisplayName("Resi")] public void PlayResi() => SocialManager.Instance!.SelectRaid("resi");
    [Category(QuickPlay), DisplayName("Scifi")] public void PlayScifi() => SocialManager.Instance!.SelectRaid("scifi");
    [Category(QuickPlay), DisplayName("Deathmatch")] public void PlayDeathmatch() => SocialManager.Instance!.SelectRaid("arena");

    /// <summary>
    /// The text names an entity prototype, which SpawnEnemy turns into an asset id. The enemy
    /// appears at the player's own position.
    /// </summary>
    [Category(Spawn), DisplayName("Fodder")] public void SpawnFodder() => SpawnEnemy("enemy_fodder");
    [Category(Spawn), DisplayName("MediumFodder")] public void SpawnMediumFodder() => SpawnEnemy("enemy_medium");
    [Category(Spawn), DisplayName("HardFodder")] public void SpawnHardFodder() => SpawnEnemy("enemy_hard");
    [Category(Spawn), DisplayName("Pistol")] public void SpawnPistol() => SpawnEnemy("enemy_pistol");
    [Category(Spawn), DisplayName("BurstRifle")] public void SpawnBurstRifle() => SpawnEnemy("enemy_burst");
    [Category(Spawn), DisplayName("Grenade")] public void SpawnGrenade() => SpawnEnemy("enemy_grenade");
    [Category(Spawn), DisplayName("Shotgun")] public void SpawnShotgun() => SpawnEnemy("enemy_shotgun");
    [Category(Spawn), DisplayName("Sniper")] public void SpawnSniper() => SpawnEnemy("enemy_sniper");
    [Category(Spawn), DisplayName("Brute")] public void SpawnBrute() => SpawnEnemy("enemy_brute");
    [Category(Spawn), DisplayName("Missile")] public void SpawnMissile() => SpawnEnemy("enemy_missile");

    [Category(Save), DisplayName("Delete Current Save")] public void DeleteSave() => SaveManager.Instance!.Delete();

    [Category(Save), DisplayName("BackUP Current Save")]
    public void BackUPSave()
    {
        SaveManager.Instance!.AddManualSave(move: false);
        // The list of saves may have changed, and with it the text at the selected index, for
        // example from "No Save" to the first entry.
        Tell(nameof(SelectedSave));
    }

    /// <summary>
    /// Reads the list anew each time. The index is kept within it here because saves can disappear
    /// after it was set: with index 2 and two saves left, the last one is shown. A missing or empty
    /// list gives "No Save".
    /// </summary>
    [Category(Save)] public string SelectedSave => SaveManager.Instance?.GetManualSave() is { Length: > 0 } saves ? saves[Math.Min(indexSave, saves.Length - 1)] : "No Save";

    /// Goes round; below zero it is the first.
    [Category(Save)]
    public int IndexSave
    {
        get => indexSave;
        set
        {
            // With 3 saves, 3 becomes 0 and 4 becomes 1, while -1 keeps its sign in the remainder
            // and is raised to 0. The inner Max avoids a division by zero when there are no saves.
            indexSave = Math.Max(0, value % Math.Max(1, SaveManager.Instance!.GetManualSave().Length));
            Tell(nameof(SelectedSave));
        }
    }

    [Category(Save), DisplayName("Delete Selected Save")]
    public void DeleteSelectSave()
    {
        SaveManager.Instance!.DeleteSave(SelectedSave);
        // The index stays as it was, so the entry that moved into the deleted one's place is
        // selected next, or the last one if the end was deleted.
        Tell(nameof(SelectedSave));
    }

    [Category(Save), DisplayName("Load Selected Save")] public void LoadSelectedSave() => SaveManager.Instance!.LoadSaveManual(SelectedSave);

    /// <summary>
    /// Pass the name with nameof, so that renaming a property can't leave listeners with an old
    /// name. Does nothing while nobody listens.
    /// </summary>
    void Tell(string property) => PropertyChanged?.Invoke(this, new(property));

    /// <summary>
    /// The enemy isn't created here: the command carries its asset id and position, and the
    /// simulation acts on it.
    /// </summary>
    static void SpawnEnemy(string prototype) => AtPlayer(place => MultiplayerManager.Send(new SpawnEntityCommand { entityPrototype = AssetGuid.Of(prototype), position = place }));

    static void AtPlayer(Action<FixedVector3> action)
    {
        // Checks that a session runs before touching its frame. If there is none, or the player
        // has no transform, the action is skipped without a message, so a button that seems dead
        // in the lobby is behaving as written.
        if (Q.IsRunning && Q.FP.TryGet(Q.Me, out Transform3D place)) action(place.Position);
    }
}
