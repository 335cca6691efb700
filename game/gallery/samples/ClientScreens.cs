using System.Text.Json.Nodes;
using Draskel.Engine;
using Draskel.Engine.Themes;
using Draskel.Online;
using Draskel.Publisher;

namespace Draskel.Client.Gallery.Samples;

/// <summary>The game's own screens. Most of them are open over the headquarters of a player who has carried out two keycards.</summary>
internal static class ClientScreens
{
    [Scene("look/screen-splash")]
    private static Node Splash() => new()
    {
        LoadingCover.Build("Splash", slider: new() { Look = SliderLook.Bar, Color = Theme.Accent, Value = .6f, Interactable = false }),
    };

    [Scene("look/loading")]
    private static Node Loading() => new() { LoadingCover.Build("Loading") };

    [Scene("look/screen-dialog")]
    private static Node Dialog() => Open(static () => DialogScreen.Show(DialogScreen.DialogType.Error, "Your save",
        "Your last save was damaged (it is kept as \"unreadable_2031-05-04_12-30-11-250_save.json\"). The one before it was loaded.",
        Nothing, null));

    [Scene("look/screen-question")]
    private static Node Question() => Open(static () => DialogScreen.Show(DialogScreen.DialogType.Info, "Leave the squad?",
        "The others go on without you.", Nothing, Nothing, "Leave", "Stay"));

    /// <summary>A dialogue on its second page.</summary>
    [Scene("look/talk")]
    private static Node Talk() => Open(static () =>
    {
        DialogueManager.Instance!.DisplayDialogue(new()
        {
            FullScreen = true, Speaker = Dialogue.SpeakerName.Mentor,
            Texts = ["Sit down. This one is not like the others.", "Nobody has come back from the laboratory yet.", "Take somebody along."],
        }, skipPrevious: true);
        DialogueUIFullManager.Instance!.NextDialogue();
        DialogueUIFullManager.Instance.CanInteract();
    });

    [Scene("look/settings")]
    private static Node Settings() => Open(static () => UIManager.Instance!.ShowPopup<SettingsScreen>());

    [Scene("look/maps")]
    private static Node Raids() => Open(static () => UIManager.Instance!.ShowPopup<RaidSelectionScreen>());

    /// <summary>The real headquarters of an experienced player. It takes five seconds to get there.</summary>
    [Scene("look/headquarters")]
    private static Node Headquarters() => ComeHome(1_221);

    /// <summary>The player has just come home with a keycard, which opens the next map.</summary>
    [Scene("look/new-map")]
    private static Node NewMap() => ComeHome(1_221, static () =>
    {
        GameManager.Instance!.UnlockWorld("rome");
        GameManager.Instance.EndSearch(hasKeyCard: true);
        FTUEDialogueMissionManager.Instance!.AnnounceMaps();
    });

    /// <summary>The builder is at work, and a screen shows what he builds.</summary>
    [Scene("look/buildings")]
    private static Node NextBuilding() => ComeHome(120, static () =>
    {
        var manager = BuildingsManager.Instance!;
        CameraManager.Instance!.SetCameraPriorityTo(MapCamera.Find(BuildingsManager.BuildingMissionBoardId)!, null, 0);
        BuildingPurchaseScreen.Show(manager.Buildings.GetPriorityBuilding()!);
    });

    /// <summary>The finished mission board.</summary>
    [Scene("look/mission-board")]
    private static Node MissionBoard() => ComeHome(1_221, static () =>
        CameraManager.Instance!.SetCameraPriorityTo(MapCamera.Find(BuildingsManager.BuildingMissionBoardId)!, null, 0));

    [Scene("look/level-up")]
    private static Node LevelUp() => Open(static () =>
    {
        Prosper(2);
        LevelManager.Instance!.AddXPDirect(200);
    });

    /// <summary>The player has learnt to dash, is still learning to have more health, and looks at the next skills.</summary>
    [Scene("look/skills")]
    private static Node Skills() => Open(static () =>
    {
        var manager = Prosper(2);
        var screen = UIManager.Instance!.GetScreen<SkillTreeScreen>()!;
        var track = manager.Skills.GetCurrentSkillTreeLinear(UpgradeTree.TypeSkillTree.Player)!.Upgrades;
        track[0].UpgradeLink.SetLevelUpgrade(1);
        manager.TryUpgrade(track[1], out _);
        screen.Show();
    });

    [Scene("look/skill")]
    private static Node Skill() => Open(static () =>
    {
        var manager = Prosper(2);
        var screen = UIManager.Instance!.GetScreen<SkillTreeScreen>()!;
        var track = manager.Skills.GetCurrentSkillTreeLinear(UpgradeTree.TypeSkillTree.Player)!.Upgrades;
        foreach (var upgrade in track[..2]) upgrade.UpgradeLink.SetLevelUpgrade(1);
        screen.Show();
        screen.Shown!.Run(LookAt(screen, track[2].IdUpgrade));
    });

    [Scene("look/skills-stash")]
    private static Node StashSkills() => Open(static () =>
    {
        var manager = Prosper(2);
        manager.TryUpgrade(manager.Skills.GetCurrentSkillTree(UpgradeTree.TypeSkillTree.StashPlayer)!.Categories[0].Upgrades[1], out _);
        UIManager.Instance!.GetScreen<SkillTreeScreen>()!.Show(UpgradeTree.TypeSkillTree.StashPlayer);
    });

    [Scene("look/shop")]
    private static Node Shop() => Open(static () => GoShopping());

    /// <summary>The details of an item in the shop, which open when the player taps on the offer.</summary>
    [Scene("look/offer")]
    private static Node Offer() => Open(static () =>
    {
        var offer = GoShopping().GetCategoryUI(ShopCategory.Weapon)!.Slots[1];
        offer.Invoke(() => ItemDetailView.Open(offer.Face, offer.Slot!.Item, isPeek: false, offer.CopyBuyButton()), .6f);
    });

    /// <summary>The player has bought the first three deals, and has scrolled to the end of the shop.</summary>
    [Scene("look/exchange")]
    private static Node Exchange() => Open(static () =>
    {
        var screen = GoShopping();
        var manager = ShopManager.Instance!;
        foreach (var deal in manager.Shop.GetShopInventory(ShopCategory.DailyDeal)!.ItemSlot.Take(3)) manager.TryBuyItem(deal.Item, out _);
        screen.Run(ToTheEnd(screen));
    });

    /// <summary>Four steps are reached, and two free rewards taken.</summary>
    [Scene("look/battle-pass")]
    private static Node BattlePass() => Open(static () => ShowPass());

    /// <summary>Some missions are done, and the reward of one is taken.</summary>
    [Scene("look/battle-pass-missions")]
    private static Node PassMissions() => Open(static () =>
    {
        var screen = ShowPass();
        var missions = MissionManager.Instance!.Missions;
        for (var i = 0; i < 24; i++) missions.Tell(new EnemyKilled(default));
        for (var i = 0; i < 3; i++) missions.Tell(new CrateOpened(CrateType.Solo));
        missions.Tell(new Extracted());
        missions.GetBattlePassMission()[0].CollectMission();
        screen.DisplayMission(true);
    });

    [Scene("look/matchmaking")]
    private static Node Matchmaking() => Open(static () => UIManager.Instance!.ShowPopup<MatchmakingScreen>());

    /// <summary>Four friends are online, two are offline, and two more players have asked for friendship.</summary>
    [Scene("look/social")]
    private static Node Friends()
    {
        SocialManager.Connect = Crowded;
        return Open(static () => UIManager.Instance!.ShowPopup<SocialScreen>());
    }

    [Scene("look/disconnected")]
    private static Node Disconnected() =>
        Open(static () => new MultiplayerManager().AskToReturn(new("desert", "", DateTime.Now) { HasBegun = true }, new(SecondsLeft: 49, Fate: [])));

    [Scene("look/screen-play")]
    private static Node Play() => Open(static () => UIManager.Instance!.ShowPopup<PlayScreen>());

    [Scene("look/screen-name")]
    private static Node Name() => Open(static () => UIManager.Instance!.ShowPopup<ChooseNameScreen>());

    [Scene("look/screen-help")]
    private static Node Help() =>
        Open(static () => UIManager.Instance!.GetScreen<HelperScreen>()!.DisplayHelper(HelperScreen.TypeHelper.Controls));

    [Scene("look/screen-report")]
    private static Node Report() => Open(static () => Troubleshooter.Instance!.ShowScreen());

    [Scene("look/screen-options")]
    private static Node Options() => Open(DebugPanel.Show);

    [Scene("look/screen-privacy")]
    private static Node Privacy() => Open(static () => QZCore.Umbrella.GDPR.OnPrivacyButtonClicked());

    [Scene("look/screen-ad")]
    private static Node Ad() => Open(static () => Monetization.TryShowRewardedAd("sample", null, null));

    [Scene("look/messages")]
    private static Node Notices() => Open(static () =>
    {
        UIManager.Toast("Only the leader can change the map");
        UIManager.Notify(null, "Ranger is online", "Tap to invite them to your squad", null);
    });

    [Scene("look/screen-widgets")]
    private static Node Widgets() => Open(static () =>
    {
        var lines = new UiRect("Lines", At.Full(24)) { new Row { Vertical = true, Spacing = 8 } };
        Scenes.Add(new UiRect { new Canvas(), new UiRect(At.Size(688, 280)) { new Plate(), lines }, SelectedPlayDataDisplay.Build() });
        Content.New(nameof(StatPod), lines).Get<StatPod>()!.SetStat("Damage", 12.5f, "", 2);
        Content.New(nameof(StatPod), lines).Get<StatPod>()!.SetStat("Reload", 3, "s", -1.5f);
        Content.New(nameof(XpDetails), lines).Get<XpDetails>()!.SetDetails(120, "Enemies defeated");
        Content.New(nameof(UnlockFeatureUI), UIManager.Instance!.Node).Get<UnlockFeatureUI>()!.ShowUnlockFeature("Shop", 60);
        Scenes.Find<SelectedPlayDataDisplay>()!.NotificationDotController.NotificationCount = 1;
    });

    private static void Nothing() { }

    private static FakeClient Crowded()
    {
        var backend = new FakeBackend(MainThread.Post);
        var me = backend.Connect();
        me.Login(DeviceKey.Read());
        me.ChangeNames("NOVA", "Nova");
        foreach (var name in new[] { "Mara", "Okoro", "Juno", "Pike", "Sol", "Wren", "Ines", "Tomoe" })
        {
            var friend = backend.Enter(name);
            friend.AddFriends([], ["NOVA"]);
            if (name is not ("Ines" or "Tomoe")) me.AddFriends([friend.Session!.UserId], []);
            if (name is "Sol" or "Wren") friend.Close();
        }
        return backend.Connect();
    }

    internal static Node ComeHome(int xp, Action? then = null)
    {
        Files.Folder = Directory.CreateTempSubdirectory("draskel-screens-").FullName;
        var save = new SaveObject
        {
            Save =
            {
                ["gold"] = new JsonObject { ["amount"] = 24_650 }, ["hardCurrency"] = new JsonObject { ["amount"] = 310 },
                ["scraps"] = new JsonObject { ["amount"] = 1_284 }, ["CurrentXP"] = xp,
            },
        };
        Files.Replace(GameSettings.Instance.SaveFileName, save.Write());
        return new() { new Node { new Cue(() =>
        {
            Prefs.Set("avoid_ftue", 1);
            Scenes.Load(GameScenes.Start);
            if (then != null) Scenes.KeepAlive(new Node { new Cue(then, after: 5) });
        }) } };
    }

    private static IEnumerator<Wait> LookAt(SkillTreeScreen screen, string upgrade)
    {
        yield return Wait.Seconds(.7f);
        screen.Shown!.GetUIUpgrade(upgrade)!.ClickOnUpgrade();
    }

    private static ShopUI GoShopping()
    {
        Prosper(2);
        ShopManager.Instance!.Shop.RefreshShop();
        var screen = UIManager.Instance!.GetScreen<ShopUI>()!;
        screen.Show();
        return screen;
    }

    private static IEnumerator<Wait> ToTheEnd(UIScreen screen)
    {
        yield return Wait.EndOfFrame;
        screen.Node.InChildren<ScrollArea>()!.Normalized = new(1, 0);
    }

    /// <summary>Gives the player a level, and money as after a few raids.</summary>
    private static SkillTreeManager Prosper(int level)
    {
        var money = ResourceManager.Instance!;
        money.Gold.Set(24_650);
        money.HardCurrency.Set(310);
        money.Scraps.Set(1_284);
        var levels = LevelManager.Instance!.Levels;
        levels.Restore(levels.LevelData.GetMaxXP(level - 2));
        return SkillTreeManager.Instance!;
    }

    private static Node Open(Action open) => Open(open, new Node
    {
        new Node { new Landscape { Map = "lobby" } },
        new Node { LocalPosition = new(0, 4.5f, -9), LocalEuler = new(18, 0, 0), Components = { new Camera() } },
    });

    /// <summary>Builds a scene with all screens of the game, and calls <c>open</c> to show one. <c>world</c>: what is seen behind the screens, with its
    /// camera.</summary>
    public static Node Open(Action open, Node world)
    {
        // Saves into a temporary folder, so that clicks in this scene don't change the player's own settings.
        Files.Folder = Directory.CreateTempSubdirectory("draskel-screens-").FullName;
        return new() { Services.Build(), MainScene.Build(new()), world, new Node { new Opening { Open = open } } };
    }

    /// <summary>Opens the screen one frame later, when all managers have started.</summary>
    private sealed class Opening : Component
    {
        public required Action Open { get; init; }

        protected override void OnStarted() => Invoke(Begin, 0);

        private void Begin()
        {
            foreach (var world in new[] { "apo", "rome" })
            {
                GameManager.Instance!.UnlockWorld(world);
                GameManager.Instance.UpdateHasSeenNewWorld(world);
            }
            SocialManager.Instance!.Choice.SelectRaid("apo");
            UIManager.Instance!.HideLoading();
            Open();
        }
    }

    private static BattlePassScreen ShowPass()
    {
        Prosper(3);
        var passes = BattlePassManager.Instance!.Passes;
        var screen = UIManager.Instance!.GetScreen<BattlePassScreen>()!;
        BuildingsManager.Instance!.Buildings.SetStateBuilding(BuildingsManager.BuildingMissionBoardId, Building.BuildingState.Open);
        passes.TryAddXP(520);
        foreach (var step in passes.Current.ListStep.Take(2)) passes.Collect(step.FreeReward);
        screen.Show();
        return screen;
    }
}
