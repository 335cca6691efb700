using System.Numerics;
using Draskel.Engine.Models;

namespace Draskel.Client.Tests;

/// <summary>The headquarters' people, buildings and buttons, and room for more.</summary>
public sealed class HomeTests : PlayedTest
{
    private static Buildings Buildings => BuildingsManager.Instance!.Buildings;

    private static NPCView? Person(NPCRole role) => NPCManager.Instance!.GetNPCData(role)!.View.OrNone();

    [Fact]
    public void Home_can_have_a_way_to_any_screen_also_to_one_without_a_lesson() =>
        Assert.All(Enum.GetValues<ScreenType>(), screen => Assert.Equal(HUDManager.WayTo(screen), HUDManager.Way(screen).Type));

    [Fact]
    public void Each_large_screen_has_a_place_at_home_with_a_picture_of_its_own()
    {
        StartAtHome();
        var places = Scenes.FindAll<HomeMenuButton>();
        foreach (var screen in Enum.GetValues<ScreenType>().Except([ScreenType.Other, ScreenType.SelectRaid]))
        {
            Assert.True(UIManager.Instance!.GetScreen(screen) != null,
                $"There is no screen {screen}. Write TypeScreen = ScreenType.{screen} where the screen is made, and list it in Screens() of its subject.");
            Assert.True(places.Count(place => place.Screen == screen) == 1, $"Nothing at home leads to {screen}. Write a HomePlace.Build in HUDManager.Lobby.cs.");
        }
        Assert.All(places, place => Assert.True(places.Count(other => other.Number == place.Number) == 1, $"{place.Screen} lies over another place. Give it the next number."));
        Assert.All(places, static place => Assert.True(Catalogues.Models.Has(place.Picture), $"{place.Screen} has the picture \"{place.Picture}\", which isn't in art/."));
    }

    /// <summary>On a slow line, the player is back in the settings before the server has taken his new name.</summary>
    [Fact]
    public void Settings_show_a_name_that_the_server_takes_later()
    {
        StartAtHome();
        var settings = UIManager.Instance!.GetScreen<SettingsScreen>()!;
        settings.Show();
        Frame(20);
        Await(SocialManager.Instance!.TrySetUsername("Nova"));
        Assert.Contains(settings.Node.AllInChildren<JuicyButton>(), static button => button.Caption == "Nova");
    }

    /// <summary>A lesson blocks all other buttons. The settings must still open: otherwise, the player could neither change the volume nor quit.</summary>
    [Fact]
    public void Settings_open_also_while_a_lesson_points_to_a_button()
    {
        StartAtHome();
        var (hud, settings) = (HUDManager.Instance!, UIManager.Instance!.GetScreen<SettingsScreen>()!);
        hud.DisplayTutorialButton(HUDManager.ButtonType.PlayButton, true);
        var play = hud.TutorialButton(HUDManager.ButtonType.PlayButton)!;
        Until(() => play.IsShown && !UIManager.Instance!.IsLoading, "The lesson");
        foreach (var isOpen in (bool[])[true, false])
        {
            Input.Keys.Add(Key.Escape);
            Frame();
            Input.Keys.Clear();
            Frame(30);
            Assert.Equal((isOpen, !isOpen), (settings.IsOpen, play.IsShown));
        }
    }

    [Fact]
    public void There_is_room_at_home_for_ways_to_more_screens()
    {
        StartAtHome();
        var card = (UiRect)Scenes.Find<LostLoadoutCard>()!.Node;
        UiRect[] places = [.. Enumerable.Range(0, 8).Select(static number => HomeMenuButton.Build(number, "More", "crown", ScreenType.StashScreen))];
        foreach (var place in places) card.Parent!.Add(place);
        Frame(2);
        for (var i = 0; i < places.Length; i++)
            Assert.All([card, .. places[..i]], other => Assert.False(ScreenPinController.RectOverlaps(other, places[i], out _, 0, 0), $"{i} lies on {other.Name}."));
    }

    [Fact]
    public void The_shop_opens_with_the_second_level_and_its_keeper_and_the_builder_go_to_work()
    {
        StartAtHome();
        Until(() => Person(NPCRole.Shopkeeper) != null && Buildings.IsNextBuilding(BuildingsManager.BuildingShopId), "The next building");
        Assert.Null(Person(NPCRole.Builder));
        Assert.Equal(NPCManager.NPCState.Working, Person(NPCRole.Mentor)!.CurrentState);
        Assert.Equal(NPCManager.NPCState.Waiting, Person(NPCRole.Shopkeeper)!.CurrentState);
        var opened = new List<string>();
        BuildingsManager.OnBuildingUnlocked.Subscribe(null, building => opened.Add(building.Id));

        LevelManager.Instance!.AddXPDirect(100);
        Assert.Equal([BuildingsManager.BuildingShopId], opened);
        Until(() => Person(NPCRole.Builder) != null, "The builder");
        Frame(10);
        Assert.Equal(NPCManager.NPCState.Working, Person(NPCRole.Shopkeeper)!.CurrentState);
        AssertAt("HQ_Shop_working", NPCRole.Shopkeeper);
        AssertAt("HQ_MissionBoard_waiting", NPCRole.Builder);

        // After a raid each person is back in place, and there only once.
        StartRaid();
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome && Person(NPCRole.Builder) != null, "The way home");
        Frame(60);
        Assert.True(Buildings.IsOpen(BuildingsManager.BuildingShopId));
        Assert.Equal(3, Q.FV.Count<NPC>());
    }

    /// <summary>The mission board waits for a visit to the shop, and then perhaps for a level. The player makes that visit at home, in sight of the sign.</summary>
    [Fact]
    public void A_buildings_sign_asks_for_nothing_that_is_done()
    {
        StartAtHome();
        Until(() => Buildings.IsNextBuilding(BuildingsManager.BuildingShopId), "The next building");
        LevelManager.Instance!.AddXPDirect(100);
        var sign = Scenes.FindAll<BuildingSign>().Single(static sign => sign.Name == "Mission board");
        GameManager.Instance!.SetStoryIndex((int)Chapter.Shopping);
        Assert.Equal("Visit the shop", sign.Note);
        GameManager.Instance.SetStoryIndex((int)Chapter.Over);
        Assert.Equal("Reach level 3", sign.Note);
    }

    /// <summary>The player reaches the level for a building during a raid, as he reaches most levels. The building opens when he comes home, and he is shown
    /// it.</summary>
    [Fact]
    public void What_has_opened_meanwhile_is_shown_when_the_player_comes_home()
    {
        StartAtHome();
        Until(() => Buildings.IsNextBuilding(BuildingsManager.BuildingShopId), "The next building");
        StartRaid();
        LevelManager.Instance!.AddXPDirect(100);
        UIManager.Instance!.HideAll();
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");
        Until(() => MapCamera.Find(BuildingsManager.BuildingShopId) is { Priority: > 0 }, "A look at the shop");
        Assert.False(UIManager.Instance.IsUIOpen() || UIManager.Instance.LoadingScreen.Active);
        Until(() => MapPoint.Find(BuildingsManager.BuildingShopId)!.AllInChildren<ParticleEffect>().Any(static sparks => sparks.IsPlaying), "Its sparks");
        Until(() => !BuildingsManager.Instance!.HasBuildingToFocus, "The way back");
        Assert.Equal(CameraManager.CameraType.Lobby, CameraManager.Instance!.GetCurrentCameraSetting().CameraType);
    }

    [Fact]
    public void A_building_that_was_shown_is_no_news_after_a_crash()
    {
        StartAtHome();
        Until(() => Buildings.IsNextBuilding(BuildingsManager.BuildingShopId), "The next building");
        StartRaid();
        LevelManager.Instance!.AddXPDirect(100);
        UIManager.Instance!.HideAll();
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => BuildingsManager.Instance!.HasBuildingToFocus, "The shop");
        Frame(2);
        InitializationManager.Instance!.ReloadGame(save: false);
        Until(() => !IsAtHome, "The restart");
        Until(() => IsAtHome && Buildings.Here.Count > 0, "The next start");
        Assert.False(BuildingsManager.Instance!.HasBuildingToFocus);
    }

    /// <summary>At the end of a raid, the player presses F or Enter again and again. These presses must not start the next raid before he has seen his home.
    /// <para>Enter presses the button with the focus ring. So the ring must not move to another button, such as the one that removes a friend from the
    /// squad.</para></summary>
    [Theory]
    [InlineData(Key.F)]
    [InlineData(Key.Enter)]
    public void Who_hammers_his_way_through_the_end_of_a_raid_sees_home_before_he_plays_again(Key key)
    {
        StartAtHome();
        var pressed = 0;
        Scenes.Find<PlayButton>()!.Clicked.Subscribe(null, () => pressed++);
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() =>
        {
            Hammer();
            return IsAtHome && !UIManager.Instance!.LoadingScreen.Active;
        }, "The way home");
        for (var i = 0; i < 30; i++) Hammer();
        var level = UIManager.Instance!.GetScreen<LevelUpScreen>()!;
        level.Show();
        Until(() =>
        {
            Hammer();
            return !level.IsOpen;
        }, "The end of the new level");
        for (var i = 0; i < 30; i++) Hammer();
        Assert.Equal((0, false), (pressed, UIManager.Instance.IsUIOpen()));
        for (var i = 0; i < 60; i++) Hammer();
        Assert.NotEqual(0, pressed);

        void Hammer()
        {
            if (!Input.Keys.Remove(key)) Input.Keys.Add(key);
            Frame();
        }
    }

    /// <summary>The headquarters start again while the player is already there, as when he gives up a raid to which his connection broke.</summary>
    [Fact]
    public void Who_comes_home_from_home_finds_each_building_pointed_out_once()
    {
        StartAtHome();
        Until(static () => Pins().Length > 0, "The next building's pin");
        var before = Pins();
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Frame(2);
        Until(static () => IsAtHome && Pins().Length > 0, "Home again");
        Frame(64);
        Assert.Equal(before.Length, Pins().Length);

        static BuildingPinController[] Pins() => Scenes.FindAll<BuildingPinController>();
    }

    [Fact]
    public void The_builder_walks_to_his_next_building_and_looks_at_it()
    {
        StartAtHome();
        LevelManager.Instance!.AddXPDirect(100);
        Until(() => Person(NPCRole.Builder) != null, "The builder");
        var builder = Person(NPCRole.Builder)!.EntityView.Entity;
        MultiplayerManager.Send(new TeleportEntityCommand
        {
            Entity = builder, Position = new(8, 0, 1), Rotation = FixedQuaternion.Euler(0, 200, 0),
        });
        Frame(10);

        BuildingsManager.Instance!.ManageBuilderNPC();
        Frame(30);
        Assert.Equal("Move", Person(NPCRole.Builder)!.CharacterView.Animator.StateOf());
        Until(() => Person(NPCRole.Builder)!.CharacterView.Animator.StateOf() == "WaitingIdle", "His arrival");
        Frame(30);
        var spot = MapPoint.Find("HQ_MissionBoard_waiting")!;
        Assert.True(Vector3.Distance(spot.Forward, Person(NPCRole.Builder)!.Node.Forward) < .1f);
        Assert.True(Vector3.Distance(spot.Position, Person(NPCRole.Builder)!.Node.Position) < 1.1f);
    }

    [Fact]
    public void Buildings_are_shown_one_after_the_other_and_one_without_a_camera_holds_nobody_up()
    {
        StartAtHome();
        Until(() => Buildings.Here.Count > 0, "The buildings");
        var seen = new List<string>();
        BuildingsManager.Instance!.OnFocusBuildingEnd.Subscribe(null, building => seen.Add(building.Id));

        foreach (var building in Buildings.Here) BuildingsManager.Instance.FocusOnBuilding(building);
        Until(() => !BuildingsManager.Instance.HasBuildingToFocus, "The last one");

        Assert.Equal(["HQ_Command", "HQ_MissionBoard", "HQ_Shop"], seen);
    }

    [Fact]
    public void A_sign_tells_what_its_building_still_needs()
    {
        StartAtHome();
        Until(() => Buildings.IsNextBuilding(BuildingsManager.BuildingShopId), "The next building");
        CameraManager.Instance!.SetCameraPriorityTo(MapCamera.Find(BuildingsManager.BuildingShopId)!, null, 0);

        // Waits until the splash screen has gone.
        Frame(120);

        var place = CameraRig.Game!.ToViewport(MapPoint.Find(BuildingsManager.BuildingShopId)!.Position);
        Press(new Vector2(place.X, place.Y) * Device.Window);

        Assert.True(UIManager.Instance!.GetScreen<BuildingPurchaseScreen>()!.IsOpen);
        var shop = Buildings.Here.Single(building => building.Id == BuildingsManager.BuildingShopId);
        Assert.Contains(shop.Description, Words());
    }

    /// <summary>The shop waits for a raid on the second map, and for a level. The player reads from the start that he has to raid that map. He reads of the
    /// level only after that.</summary>
    [Theory]
    [InlineData(Chapter.Loadout, 0, "Raid the second map")]
    [InlineData(Chapter.KeyCard, 100, "Raid the second map")]
    [InlineData(Chapter.Shopping, 0, "Reach level 2")]
    public void A_building_names_the_last_thing_that_it_waits_for_from_the_start(Chapter chapter, int xp, string need)
    {
        StartAtHome();
        GameManager.Instance!.SetStoryIndex((int)chapter);
        LevelManager.Instance!.AddXPDirect(xp);
        Until(() => Buildings.IsNextBuilding(BuildingsManager.BuildingShopId), "The next building");
        var way = Scenes.FindAll<WaitBuildingDone>().Single(static way => way.IdToBuild == BuildingsManager.BuildingShopId);
        way.CheckIfCanDisplay();
        Assert.Equal(need, way.TextLevel.Value);

        Until(static () => UIManager.Instance is { IsLoading: false }, "The end of the splash screen");

        // Closes the screens that a new level has opened.
        UIManager.Instance!.HideAll();
        Frame(20);
        Press(UiCamera.ToScreen(way.LockObj.Position));
        var asked = UIManager.Instance!.GetScreen<BuildingPurchaseScreen>()!.Node.AllInChildren<CustomGraphic>().Select(static need => need.Node.Name);
        Assert.Contains(chapter == Chapter.Shopping ? "Reach level 2" : need, asked);
    }

    /// <summary>A player without a weapon in his hand learns at his first press on "Play" that he can't go, and not only after he has read how a raid
    /// works.</summary>
    [Fact]
    public void Whoever_sets_out_with_empty_hands_hears_of_that_before_anything_is_explained()
    {
        StartAtHome();
        var (screens, own) = (UIManager.Instance!, PlayerDataManager.Instance!);
        own.Stash.AddInventoryItems([ItemConfigs.Make(GameAssets.Find<ItemConfig>("rifle"))]);
        MultiplayerManager.Send(new RemoveEquippedItemCommand { Owner = Q.Me, SlotType = EquipmentSlotType.Weapon });
        Until(() => SocialManager.Instance!.Matchmaking.IsUnarmed, "Empty hands");

        HUDManager.Instance!.TryDeploy();
        Frame(2);
        Assert.Equal((true, false), (screens.GetScreen<DialogScreen>()!.IsOpen, screens.GetScreen<HelperScreen>()!.IsOpen));

        screens.HideAll();
        own.Belongings.EquipBest(EquipmentSlotType.Weapon);
        Until(() => !SocialManager.Instance!.Matchmaking.IsUnarmed, "The rifle");
        HUDManager.Instance.TryDeploy();
        Frame(2);
        Assert.Equal((false, true), (screens.GetScreen<DialogScreen>()!.IsOpen, screens.GetScreen<HelperScreen>()!.IsOpen));

        // The player hasn't learnt to dash yet.
        string[] taught = [.. Words()];
        Assert.Contains("Walk", taught);
        Assert.DoesNotContain("Dash", taught);
    }

    /// <summary>Only that page leads into the easier first raid.</summary>
    [Fact]
    public void Whoever_closes_the_page_before_his_first_raid_reads_it_at_the_next_press()
    {
        StartAtHome();
        var page = UIManager.Instance!.GetScreen<HelperScreen>()!;
        for (var press = 0; press < 2; press++)
        {
            HUDManager.Instance!.TryDeploy();
            Frame(2);
            Assert.True(page.IsOpen);
            page.Hide();
            Frame(2);
        }
    }

    /// <summary>The window becomes narrower while a lesson shows the button of a new building. Beyond the new edge the player couldn't press the button, and
    /// the lesson would never end.</summary>
    [Fact]
    public void The_way_to_a_new_building_finds_its_place_also_when_the_window_becomes_narrower_meanwhile()
    {
        Input.Window = new(2560, 1080);
        StartAtHome();
        Frame(20);
        var way = Scenes.FindAll<WaitBuildingDone>().Single(static way => way.IdToBuild == BuildingsManager.BuildingShopId).ParentObj;
        var place = way.Anchored;
        BuildingsManager.OnBuildingUnlocked.Raise(Buildings.Here.Single(static building => building.Id == BuildingsManager.BuildingShopId));
        Until(static () => UIManager.Instance!.AnimationIconOngoing, "The news");
        Input.Window = new(1920, 1080);
        Until(static () => !UIManager.Instance!.AnimationIconOngoing, "Its place");
        Assert.Equal(place, way.Anchored);
    }

    /// <summary>The next building has a pin at the edge of the screen, and no sign while the pin is shown. In a wide window both would have room, but the
    /// buttons in the corner would cover the sign.</summary>
    [Theory]
    [InlineData(1920)]
    [InlineData(2560)]
    public void The_next_buildings_pin_at_the_edge_tells_of_it_in_place_of_its_sign(int width)
    {
        Input.Window = new(width, 1080);
        StartAtHome();
        Until(() => Buildings.IsNextBuilding(BuildingsManager.BuildingShopId), "The next building");
        Frame(120);
        Assert.Equal(PinState.Close, Scenes.Find<BuildingPinController>()!.State);
        Assert.Empty(Scenes.FindAll<BuildingSign>());
        Press(UiCamera.ToScreen(Scenes.Find<BuildingPinController>()!.Node.Position));
        Assert.True(UIManager.Instance!.GetScreen<BuildingPurchaseScreen>()!.IsOpen);
    }

    private void Press(Vector2 pixel) => Press(pixel, framesAfter: 20);

    private static void AssertAt(string point, NPCRole role) =>
        Assert.Equal(MapPoint.Find(point)!.Position, Q.FV.Ref<Transform3D>(Person(role)!.EntityView.Entity).Position.ToVector());
}
