/*
 * Checks where pins stand, what they say and when they hide, together with the marks on the map
 * that belong to them. Most tests land with a mate and a rival, move characters or spawn pods
 * directly in the simulation, and let frames pass so that views, camera and pins can follow. Only
 * then do they compare states, anchors or covered rectangles, the latter with
 * ScreenPinController.RectOverlaps. Several tests that lead a character through many places also
 * count what they met there, so that they can't pass without having met the case in question.
 */
using System.Numerics;

namespace Draskel.Client.Tests;

/// <summary>Pins on the screen that lead players to mates, near rivals, pods with rewards, and noises.</summary>
public sealed class PinTests : SquadTest
{
    private static ScreenPinsManager Pins => ScreenPinsManager.Instance!;
    /// <summary>
    /// Each use looks the pin up again through the mate's view, so the state read is that of the
    /// present frame.
    /// </summary>
    private static SquadScreenPinController MatesPin => Pins.GetSquadPin(ViewOf(Mate).EntityView)!;
    private static EnemyScreenPinController FoesPin => Pins.GetEnemyPin(ViewOf(Foe).EntityView)!;

    [Fact]
    public void A_mate_out_of_the_picture_has_his_pin_at_that_edge_and_a_rival_only_while_he_is_near()
    {
        LandWithSquad();
        PutBeside(Mate, 2);
        Assert.Equal(PinState.InsideScreen, MatesPin.State);
        // The place of the name over the mate, kept to measure how far the pin moves once he is
        // out of the picture.
        var above = ((UiRect)MatesPin.Node).Anchored;

        PutBeside(Mate, 42);
        PutBeside(Foe, -60);
        var held = ((UiRect)MatesPin.Node).Anchored;
        Assert.Equal((PinState.Close, PinState.Far), (MatesPin.State, FoesPin.State));
        Assert.Equal(42, MatesPin.Distance, .5f);
        // Anchors count from the middle of the picture, so its right edge is at half of Room.X.
        // The pin has to stand more than 500 units to the right of the former name and still keep
        // its margin to that edge.
        Assert.True(held.X > above.X + 500 && held.X <= Pins.Room.X / 2 - MatesPin.ScreenMargin.X, $"{held} {above}");
        // Half of pi stands for straight to the right, with .3 of play, about 17 degrees.
        Assert.Equal(MathF.PI / 2, MatesPin.Direction, .3f);

        // The mate's pin stays at the edge of the picture, however far away he is.
        PutBeside(Mate, 60);
        Assert.Equal(held.Y, ((UiRect)MatesPin.Node).Anchored.Y, 1f);
        // At -60 the rival's pin was Far, at -15 it is Close, so the limit for rivals lies between
        // the two. The mate has a pin at 60 as well.
        PutBeside(Foe, -15);
        Assert.Equal(PinState.Close, FoesPin.State);
    }

    /// <summary>
    /// The part reaches 20 from its middle and the pin 10, so they are clear of each other at 30.
    /// From 25 the pin passes through the middle to -30, a way of 55; from 5 the way is 35. At 25
    /// with a height of 40 nothing overlaps, and the pin stays.
    /// </summary>
    [Theory]
    [InlineData(30, 0, 0)]      // only touches it
    [InlineData(25, 40, 0)]     // stands beside it
    [InlineData(25, 0, 55)]
    [InlineData(-25, 0, 55)]
    [InlineData(5, 0, 35)]
    public void A_pin_moves_towards_the_middle_until_it_is_clear_of_what_it_would_cover(float x, float y, float way)
    {
        StartAtHome();
        var (part, pin) = (new UiRect(At.Size(40, 40)), new UiRect(At.Middle(x, y, 20, 20)));
        HUDManager.Instance!.InRaidHUD.Node.Add(part);
        HUDManager.Instance.InRaidHUD.Node.Add(pin);
        // The starting x and y tell RectOverlaps which way the pin goes, so depth.X is the way
        // through to the far side: 55 from 25, and not the 5 that would lead outwards.
        // UnitsOfCanvas turns that depth into the units of Anchored. After each step the overlap
        // is asked for again, three times at most.
        for (var round = 0; round < 3 && ScreenPinController.RectOverlaps(part, pin, out var depth, x, y); round++)
            pin.Anchored -= new Vector2(MathF.Sign(x) * depth.X * ScreenPinsManager.UnitsOfCanvas, 0);
        Assert.Equal(way, Math.Abs(x - pin.Anchored.X), .01f);
    }

    /// <summary>A character who is in the picture has no pin at its edge, even if his name is outside the picture or under the HUD.</summary>
    [Fact]
    public void Nobody_who_is_seen_has_a_pin_at_the_edge()
    {
        LandWithSquad();
        var seen = 0;
        foreach (var way in (Vector3[])[new(0, 0, 1), new(0, 0, -1), new(1, 0, 0), new(-1, 0, 1)])
        {
            for (var steps = 3f; steps < 14; steps += .5f)
            {
                foreach (var one in (EntityHandle[])[Mate, Foe]) Q.FP.Ref<Transform3D>(one).Position = Here + (steps * way).ToFixed();
                Frame(2);
                // The chest, one unit above the feet, decides whether he counts as seen. Places
                // within .01 of an edge are left out, since a tiny difference there could tip the
                // state either way.
                var chest = CameraRig.Game.ToViewport(ViewOf(Mate).Node.Position + Vector3.UnitY);
                if (chest is not { X: > .01f and < .99f, Y: > .01f and < .99f }) continue;
                seen++;
                Assert.Equal((PinState.InsideScreen, PinState.InsideScreen), (MatesPin.State, FoesPin.State));
            }
        }
        // Of 88 places, 22 in each of four directions, at least 20 must have been in the picture
        // for the check to carry weight. At least 8 must have been outside, which shows that the
        // walk crossed the edge.
        Assert.InRange(seen, 20, 80);
    }

    [Fact]
    public void A_mate_who_was_finished_off_keeps_his_pin()
    {
        LandWithSquad();
        StrikeDown(Mate, Foe);
        // The mate is laid down first. The signal then starts the execution directly, without any
        // input from the rival.
        Simulation.GameFrame.get_Signals(Q.FP).OnExecutionStarted(Foe, Mate, GameAssets.All.All.OfType<ExecutionConfig>().First());
        Pass(.5f);
        Assert.False(MatesPin.IsDue);
        // The pin is hidden while the execution runs. The length of that depends on the config
        // found, so the test waits for the death itself and counts two seconds from there.
        Until(() => Q.FV.Ref<Health>(Mate).IsDead, "His end");
        Pass(2);
        Assert.True(MatesPin.IsDue);
    }

    [Theory]
    [InlineData("defibrillator", false)]
    [InlineData("scouter", true)]
    public void Only_who_does_not_come_back_has_a_skull(string worn, bool isLost)
    {
        LandWithSquad();
        // Without charges, StrikeDown kills him at once instead of leaving him down. What he wears
        // is then all that differs between the two cases.
        Q.FP.Ref<LastStand>(Mate).CurrentCharges = 0;
        var item = Item(worn);
        Simulation.EquipmentSlots.Set(ref Q.FP.Ref<PassiveItemSlot1>(Mate), Q.FP, ref item, sendEvent: true);
        StrikeDown(Mate, Foe);
        Assert.Equal((true, isLost), ((bool)Q.FV.Ref<Health>(Mate).IsDead, MatesPin.IsLost));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_pod_with_the_card_is_found_from_anywhere_until_the_player_has_one_or_none_is_left(bool leavesFriendsCard)
    {
        LandWithSquad();
        var pod = Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("box_keycard"), Here + new FixedVector3(0, 0, 2), 0);
        var card = Item("keycard");
        // The card is in the pod before the next frame runs, so the pin finds a pod that already
        // holds it.
        Q.FP.Ref<Inventory>(pod).AddWhole(Q.FP, ref card);
        Frame(3);
        var pin = Assert.Single(Pins.Node.AllInChildren<ContainerDropPinController>());
        Assert.True(pin.HasKeyCard);

        Send(new InteractCommand { Interactable = pod });
        Pass(1.5f);
        Assert.True(Q.FP.Ref<Container>(pod).AlreadyOpen);
        // An open pod doesn't end the search: the card is still there to be taken, so both the pin
        // and the sign on the map remain.
        Assert.NotEmpty(Pins.Node.AllInChildren<ContainerDropPinController>());
        Assert.Equal(1, SignsOnMap());

        // The handles are collected first, because destroying entities inside the walk over them
        // would change what is being walked over.
        List<EntityHandle> lying = [];
        foreach (var item in Q.FP.Each<Pickable>()) lying.Add(item);
        var own = Item("keycard");
        // Either the player gets a card of his own while the other one stays on the ground, or
        // everything on the ground is destroyed. Both have to end the search within .2 s, which is
        // 12 frames.
        if (leavesFriendsCard) Q.FP.Ref<Inventory>(Q.Me).AddWhole(Q.FP, ref own);
        else foreach (var item in lying) Q.FP.Destroy(item);
        Pass(.2f);
        Assert.Empty(Pins.Node.AllInChildren<ContainerDropPinController>());
        Assert.Equal(0, SignsOnMap());
    }

    /// <summary>Supplies in the picture have no pin that could name the sign.</summary>
    [Fact]
    public void Of_several_pins_at_the_edge_the_one_of_the_nearest_supplies_is_named()
    {
        LandWithSquad();
        // The pod at 2 is in the picture and must not count. The one at 60 is spawned before the
        // one at 40, so neither the smallest distance alone nor the order of spawning gives the
        // right answer.
        foreach (var away in (int[])[2, 60, 40])
            Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("box_drop"), Here + new FixedVector3(away, 0, 0), 0);
        Frame(5);
        Assert.Equal(40, Pins.NearestSuppliesAtEdge!.Distance, 2f);
    }

    /// <summary>Another player takes the keycard to which a pin leads. Unless the player's own pod is still to come, he reads who has the card: otherwise, the
    /// pin would vanish without a reason, while the gauge still shows the card as earned.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]    // the player's own pod is still to come
    public void Who_seeks_a_key_card_is_told_who_has_it_and_led_to_it_again_when_that_one_falls(bool isLast)
    {
        LandWithSquad();
        var marker = Scenes.FindAll<GoalDisplay>().Single().Markers.Single(static marker => marker.RewardIcon.Sprite == Sprite.Of(Engine.Themes.Icon.KeyCard));
        // The team's score decides whether its own pod is still to come: at marker.Amount it has
        // been earned, one point below it is pending.
        Q.FP.Heap.List(Q.FP.Global.Teams)[Q.FP.Ref<PlayerLink>(Q.Me).TeamId].Score = marker.Amount - (isLast ? 0 : 1);
        var told = 0;
        // Counts the messages about a keycard over the whole test, while the list of entries tells
        // only what is shown at one moment.
        AnnouncementFeedUI.OnFeedInfoDisplayed.Subscribe(marker, (_, kind, _) => told += kind == AnnouncementFeedUI.TypeFeedInfo.KeyCard ? 1 : 0);
        PickableSystem.CreatePickable(Q.FP, Q.Me, Item("keycard"));
        Pass(1);
        Assert.Equal((false, 1, 1), (marker.IsLost, Led, SignsOnMap()));

        // The rival is put right onto the card and takes it by himself. From then on Lying returns
        // the empty handle.
        Q.FP.Ref<Transform3D>(Foe).Position = Q.FP.Ref<Transform3D>(Lying()).Position;
        Until(() => Lying().IsNone, "The rival's hand");
        Frame(2);
        var news = HUDManager.Instance!.AnnouncementDisplayer.AnnouncementUI.Entries.OfType<AnnouncementFeedInfo>();
        Assert.Equal(isLast, news.Any(static entry => entry.TextInfo.Value == $"{GameManager.Instance!.GetName(Foe)} has the keycard"));
        // Pin and sign vanish in both cases. The goal counts as lost only if no pod of the
        // player's own can still bring a card.
        Assert.Equal((isLast, 0, 0), (marker.IsLost, Led, SignsOnMap()));

        // The rival drops and takes the card again and again: no further message comes.
        for (var times = 0; times < 2; times++)
        {
            ref var bag = ref Q.FP.Ref<Inventory>(Foe);
            bag.DropItem(Q.FP, Q.FP.Heap.List(bag.InventoryItems).Span.ToArray().Single(static item => item.Config.Find(Q.FP) is KeyCardConfig));
            // The rival leaves the card by 20 units, so it lies free for a second until the next
            // lines put him back onto it.
            Q.FP.Ref<Transform3D>(Foe).Position = Here + new FixedVector3(0, 0, 20);
            Pass(1);
            Q.FP.Ref<Transform3D>(Foe).Position = Q.FP.Ref<Transform3D>(Lying()).Position;
            Until(() => Lying().IsNone, "The rival's hand again");
            Frame(2);
        }
        // He has taken the card three times by now: once before the loop and twice in it. That
        // makes one message, or none while the own pod is pending.
        Assert.Equal(isLast ? 1 : 0, told);

        // Without charges the rival dies for good and his card falls. The pin has to return, and a
        // goal that was marked as lost must be open again.
        Q.FP.Ref<LastStand>(Foe).CurrentCharges = 0;
        Send(new UnaliveCommand { Entity = Foe });
        Until(() => !Lying().IsNone, "The card");
        Frame(2);
        Assert.Equal((false, 1), (marker.IsLost, Led));

        // Passes over other pickables and returns the first keycard on the ground. If there is
        // none, the result is the default handle, whose IsNone is true.
        static EntityHandle Lying()
        {
            foreach (var item in Q.FP.Each<Pickable>())
                if (Q.FP.Ref<Pickable>(item).InventoryItem.Config.Find(Q.FP) is KeyCardConfig) return item;
            return default;
        }
    }

    /// <summary>In his pocket a player's keycard is safe from rivals, so it is where he puts it.</summary>
    [Fact]
    public void Who_has_put_his_key_card_into_his_pocket_seeks_no_other()
    {
        LandWithSquad();
        var marker = Scenes.FindAll<GoalDisplay>().Single().Markers.Single(static marker => marker.RewardIcon.Sprite == Sprite.Of(Engine.Themes.Icon.KeyCard));
        // At this score the player's own pod is no longer pending, so nothing but the card in his
        // pocket can keep the goal from counting as lost.
        Q.FP.Heap.List(Q.FP.Global.Teams)[Q.FP.Ref<PlayerLink>(Q.Me).TeamId].Score = marker.Amount;
        ref var own = ref Q.FP.Ref<PlayerCharacter>(Q.Me);
        own.UpgradeStatsData.PocketSlotUnlock = 1;
        own.ApplyUpgradeSkillTree(Q.FP, Q.Me);
        // The pocket comes with the upgrade, so its handle is read after ApplyUpgradeSkillTree and
        // not before.
        var pocket = own.PocketSlots;
        var card = Item("keycard");
        Assert.True(Q.FP.Ref<Inventory>(Q.Me).AddWhole(Q.FP, ref card));
        // The card has to be in the bag first, because the command moves it from there, named by
        // its InstanceId.
        Send(new MoveInventoryItemCommand { SourceInventory = Q.Me, TargetInventory = pocket, InstanceId = card.InstanceId });
        Assert.Single(Q.FP.Heap.List(Q.FP.Ref<Inventory>(pocket).InventoryItems).Span.ToArray());
        Assert.Equal((false, false), (marker.IsLost, KeyCards.AreSought(Q.FV)));
    }

    private static int SignsOnMap()
    {
        // The marks are brought up to date first, since the callers ask while the map is closed.
        HUDManager.Instance!.Map.UpdateMap();
        return HUDManager.Instance.Map.Marks.Count(static mark => mark.Icon == Engine.Themes.Icon.KeyCard);
    }

    private static int Led => Pins.Node.AllInChildren<ContainerDropPinController>().Count(static pin => pin.HasKeyCard);

    /// <summary>The team earns a supply pod by a kill in the middle of a tick, as in real raids.</summary>
    [Fact]
    public void The_news_of_an_earned_pod_flies_its_icon_into_the_pods_pin()
    {
        LandWithSquad();
        AnnouncementFeedInfo? news = null;
        AnnouncementFeedUI.OnFeedInfoDisplayed.Subscribe(this, (_, type, entry) =>
        {
            if (type == AnnouncementFeedUI.TypeFeedInfo.SupplyDrop) news = (AnnouncementFeedInfo)entry;
        });
        var pod = Q.FP.RuntimeConfig.KillStreakConfigs.First(step => Q.FP.FindAsset<ScoreStreakConfig>(step.Action.Id)!.Type == TypeScoreStreak.DropPod);
        // One point is missing to the pod, and the enemy has 1 health left. The fire therefore
        // kills him with its first damage, and the score reaches the pod's while the simulation is
        // working, not between two frames.
        Q.FP.Heap.List(Q.FP.Global.Teams)[Q.FP.Ref<PlayerLink>(Q.Me).TeamId].Score = pod.Score - 1;
        var enemy = Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("enemy_fodder"), Here + new FixedVector3(3, 0, 0), 0);
        Q.FP.Ref<Health>(enemy).CurrentValue = 1;
        Simulation.GameFrame.get_Signals(Q.FP).OnDamageOverTime(new DamageOverTimeInfo
        {
            Source = Q.Me, Target = enemy, Element = Element.Fire, ValuePerSecond = 20, Duration = 3, StartFrame = Q.FP.Clock,
        });
        Until(() => news != null, "The news");
        // After 224 frames, or 3.5 s, the icon has left the news and hangs two levels below the
        // pin's node. Two more seconds, and it is gone.
        Frame(64 * 7 / 2);
        var pin = Assert.Single(Pins.Node.AllInChildren<ContainerDropPinController>());
        Assert.Same(pin.Node, news!.Icon.Parent!.Parent);
        Frame(64 * 2);
        Assert.False(news.Icon.Alive());
    }

    [Fact]
    public void A_pin_keeps_clear_of_the_left_stick_only_until_the_player_walks_with_keys()
    {
        LandWithSquad();
        var stick = PlayerControlsManager.Instance!.MovementJoystick.Background;
        // Far to the left and behind, so that his pin is drawn towards the lower left, where the
        // stick is.
        Q.FP.Ref<Transform3D>(Mate).Position = Here + new Vector3(-40, 0, -40).ToFixed();
        Frame(5);
        Assert.False(ScreenPinController.RectOverlaps(stick, MatesPin.Covered, out _, 0, 0));
        var above = ((UiRect)MatesPin.Node).Anchored.Y;

        // The key stays held for 30 frames. Once the player walks with keys, the stick no longer
        // claims its place: the pin sinks by at least 200 units, but not past the lower edge at
        // minus half of Room.Y.
        Input.Keys.Add(Key.W);
        Frame(30);
        Assert.InRange(((UiRect)MatesPin.Node).Anchored.Y, -Pins.Room.Y / 2, above - 200);
    }

    [Fact]
    public void Pins_of_what_lies_in_one_direction_cover_neither_each_other_nor_a_button()
    {
        LandWithSquad();
        PutBeside(Mate, -40);
        // Three pods lie in nearly the same direction as the mate, so four pins compete for one
        // stretch of the left edge.
        foreach (var (x, z) in ((int, int)[])[(-40, -25), (-44, -28), (-38, -25)])
        {
            var pod = Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("box_keycard"), Here + new Vector3(x, 0, z).ToFixed(), 0);
            var card = Item("keycard");
            Q.FP.Ref<Inventory>(pod).AddWhole(Q.FP, ref card);
        }
        Pass(1);
        var shown = Pins.Node.AllInChildren<ScreenPinController>().Where(static pin => pin is { State: PinState.Close, IsLocal: false });
        // The rectangles are taken once into an array, so other != pin leaves out just the pin
        // itself. Parts outside the active tree are skipped below, as they cover nothing.
        UiRect[] pins = [.. shown.Select(static pin => pin.Covered)];
        Assert.Equal(4, pins.Length);
        foreach (var pin in pins)
            Assert.DoesNotContain(pins.Concat(Pins.UIElementsToAvoid.Where(static part => part.ActiveInTree)),
                other => other != pin && ScreenPinController.RectOverlaps(other, pin, out _, 0, 0));
    }

    [Fact]
    public void What_a_mate_calls_is_covered_by_no_other_pin_however_long_it_is()
    {
        LandWithSquad();
        PutBeside(Mate, 40);
        // Both pods lie almost in line with the mate, one on each side of him, so their pins are
        // his next neighbours when his own grows.
        foreach (var z in (int[])[-1, 2]) Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("box_drop"), Here + new Vector3(30, 0, z).ToFixed(), 0);
        Pass(1);
        var calm = MatesPin.Covered.Size.X;
        SimulationEvents.Raise(new EventPlayerBarked { Source = Mate, BarkType = BarkType.NeedHealing });
        Frame(3);
        // A query and not a list: it runs again at each use, so the count and the overlaps are
        // both taken from the pins as they stand after the call.
        var shown = Pins.Node.AllInChildren<ScreenPinController>().Where(static pin => pin is { State: PinState.Close, IsLocal: false, IsDue: true });
        Assert.Equal(3, shown.Count());
        // Shows that the call really widened the pin, by more than 40 units. Otherwise the others
        // would be clear of it without having made room.
        Assert.True(MatesPin.Covered.Size.X > calm + 40);
        Assert.DoesNotContain(shown, static pin => pin != MatesPin && ScreenPinController.RectOverlaps(MatesPin.Covered, pin.Covered, out _, 0, 0));
    }

    [Fact]
    public void The_seconds_until_the_helicopter_comes_stay_clear_of_a_mates_name()
    {
        LandWithSquad();
        var exit = Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("extraction"), Here, 180);
        // The exit has to belong to the player's team and be waiting before his command can start
        // the countdown, so the order of these steps matters.
        Q.FP.Ref<Extraction>(exit).TeamId = Q.FP.Ref<PlayerLink>(Q.Me).TeamId;
        Frame(3);
        Q.FP.Ref<Extraction>(exit).SetState(Q.FP, exit, ExtractionState.Waiting);
        Frame(3);
        Send(new TriggerExtractionCommand { ExtractionEntity = exit });
        Pass(8);    // until the pilot has finished speaking
        for (var z = -1f; z <= 2; z++)
        {
            // He stands at four places half a unit beside the player, for 1.2 s each, so that the
            // name can settle before it is measured.
            Q.FP.Ref<Transform3D>(Mate).Position = Here + new Vector3(.5f, 0, z).ToFixed();
            Pass(1.2f);
            Assert.True(Pins.Countdown.Active);
            Assert.False(ScreenPinController.RectOverlaps(MatesPin.Covered, Pins.Countdown, out var depth, 0, 0), $"{z}: {depth}");
        }

        // Now the player himself is down, and the notice about help must be clear of the countdown
        // too. Its words are checked first, since an empty pill would prove nothing.
        StrikeDown(Q.Me);
        Pass(1);
        var help = Scenes.Find<ReviveAvailabilityNotice>()!;
        Assert.NotEqual("", help.Words);
        Assert.False(ScreenPinController.RectOverlaps(help.Pill, Pins.Countdown, out _, 0, 0));
    }

    [Fact]
    public void A_pin_without_room_on_its_side_goes_the_other_way_and_not_out_of_the_picture()
    {
        LandWithSquad();
        var hud = HUDManager.Instance!.InRaidHUD.Node;
        // Eleven bars, each 60 high and 60 from the next, close the left side without a gap from
        // -60 up to 540. Pins.Avoid is what makes pins keep off them.
        for (var y = -60; y <= 540; y += 60) hud.Add(Pins.Avoid(new UiRect(At.Left(230, y, 420, 60))));
        Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("box_drop"), Here + new Vector3(-40, 0, -3).ToFixed(), 0);
        Pass(1);
        var pod = Assert.Single(Pins.Node.AllInChildren<ContainerDropPinController>());
        Assert.Equal(PinState.Close, pod.State);
        // The pod lies to the left, so its pin belongs on the blocked side. As there is no room
        // upwards, it has to end up below the lowest bar and above the lower edge.
        Assert.InRange(((UiRect)pod.Node).Anchored.Y, -Pins.Room.Y / 2, -60);
    }

    /// <summary>A player who aims down stands right below the HUD, since the camera moves towards the aim.</summary>
    [Fact]
    public void A_pin_steps_aside_for_the_players_own_figure()
    {
        LandWithSquad();
        // The pod lies 30 straight ahead, so its pin wants the upper edge right above the player's
        // figure.
        Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("box_drop"), Here + new Vector3(0, 0, 30).ToFixed(), 0);
        // This offset lifts the figure high into the picture without any aiming. The range from
        // 200 to 430 further down confirms that it did.
        CameraManager.Instance!.GetCameraSetting(CameraManager.CameraType.Main).Camera!.Offset = new(0, 14.1f, -10);
        Pass(1);
        var (own, pod) = (Pins.GetSquadPin(GameManager.Instance!.LocalView!)!, Assert.Single(Pins.Node.AllInChildren<ContainerDropPinController>()));
        Assert.InRange(((UiRect)own.Node).Anchored.Y, 200, 430);
        Assert.Equal(PinState.Close, pod.State);
        Assert.False(ScreenPinController.RectOverlaps(own.Covered, pod.Covered, out _, 0, 0));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]    // a message of the player's own figure
    public void What_he_cannot_do_is_told_below_his_feet_while_the_gauge_is_over_his_head(bool isFeedback)
    {
        LandWithSquad();
        CameraManager.Instance!.GetCameraSetting(CameraManager.CameraType.Main).Camera!.Offset = new(0, 14.1f, -10);
        Pass(1);
        // Two ways lead to the same hint: feedback on the player's own figure, and an event about
        // something he can't interact with.
        if (isFeedback) Own.TryShowFeedback("Healing canceled", "", colorGradient: null, priority: 0);
        else SimulationEvents.Raise(new EventCantInteract { Actor = Q.Me, Reason = "Inventory is full" });
        Frame(2);
        Assert.True(Pins.Hint.Active);
        Assert.False(Pins.IsCovered(Pins.Hint));
        // The player's pin is over his head, so the hint must be lower than that, but no more than
        // 100 units below the middle of the picture.
        Assert.InRange(Pins.Hint.Anchored.Y, -100, ((UiRect)Pins.GetSquadPin(Own.EntityView)!.Node).Anchored.Y);
    }

    [Fact]
    public void A_pin_leaves_a_mates_name_readable()
    {
        LandWithSquad();
        Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("box_drop"), Here + new Vector3(30, 0, 4).ToFixed(), 0);
        var seen = 0;
        // Walks a grid: z climbs by 1 up to 6, then x grows by .5 and z falls back to -2. The
        // first column starts at 0, which makes 7 + 13 * 9 = 124 places.
        for (var (x, z) = (6f, 0f); x < 13; (x, z) = z < 6 ? (x, z + 1) : (x + .5f, -2))
        {
            Q.FP.Ref<Transform3D>(Mate).Position = Here + new Vector3(x, 0, z).ToFixed();
            Frame(3);
            // Where the mate's name is hidden or he is out of the picture, there is nothing to
            // read. The count after the loop makes sure that some places remained.
            if (MatesPin is not { State: PinState.InsideScreen, IsDue: true }) continue;
            seen++;
            var pod = Assert.Single(Pins.Node.AllInChildren<ContainerDropPinController>());
            Assert.Equal(PinState.Close, pod.State);
            Assert.False(ScreenPinController.RectOverlaps(MatesPin.Covered, pod.Covered, out _, 0, 0), $"At {x}, {z}");
        }
        Assert.NotEqual(0, seen);
    }

    [Fact]
    public void A_pin_leaves_the_name_of_what_is_offered_readable()
    {
        LandWithSquad();
        var offer = InteractionPrompts.Instance!.ContextualActionButton;
        offer.Show("Open", "Something with a long name", 0, static () => { });
        // From the far left to straight behind the player, in nine steps, so the mate's pin
        // wanders along the lower edge towards the offer.
        for (var x = -40; x <= 0; x += 5)
        {
            Q.FP.Ref<Transform3D>(Mate).Position = Here + new Vector3(x, 0, -30).ToFixed();
            Pass(.1f);
            Assert.Equal(PinState.Close, MatesPin.State);
            Assert.False(ScreenPinController.RectOverlaps(offer.Room, MatesPin.Covered, out _, 0, 0), $"From {x}");
        }
    }

    /// <summary>The mate walks towards the lower edge of the picture, where the buttons are. His name has to give way there, or hide.</summary>
    [Fact]
    public void A_mates_name_never_lies_upon_buttons()
    {
        LandWithSquad();
        var first = InteractionPrompts.Instance!.ContextualActionButton;
        var second = InteractionPrompts.Instance.SecondContextualActionButton;
        var hidden = 0;
        first.Show("Loot", "", 0, static () => { });
        second.Show("Equip", "Shotgun", 0, static () => { });
        // Leads him down the picture in 22 steps, from 1 to 11.5 units behind the player.
        for (var z = -1f; z > -12; z -= .5f)
        {
            Q.FP.Ref<Transform3D>(Mate).Position = Here + new Vector3(0, 0, z).ToFixed();
            Pass(.1f);
            // He may hide his name or move it, but it must not lie on a button by more than .01 in
            // both directions. A thinner overlap counts as touching.
            if (!MatesPin.IsDue) hidden++;
            else
                foreach (var button in (UiRect[])[first.Room, second.Room])
                    Assert.False(ScreenPinController.RectOverlaps(button, MatesPin.Covered, out var depth, 0, 0) && Math.Min(depth.X, depth.Y) > .01f, $"From {z}");
        }
        // At least one hidden name shows that the walk reached places where moving aside was no
        // longer enough.
        Assert.NotEqual(0, hidden);
    }

    [Fact]
    public void A_pin_finds_no_room_between_the_radio_and_a_missions_progress_and_goes_past_both()
    {
        LandWithSquad();
        Pass(6);
        DialogueManager.Instance!.DisplayDialogue(new() { Text = "Extraction is open. Call it when you are ready to hold the ground." }, skipPrevious: true);
        Scenes.Find<MissionUIProgress>()!.DisplayMissionProgress("Defeat 25 enemies", 13, 25);
        Pass(.8f);
        // Eleven steps from the far left to straight ahead carry the pin along the upper edge,
        // where radio and mission progress stand.
        for (var x = -40; x <= 0; x += 4)
        {
            Q.FP.Ref<Transform3D>(Mate).Position = Here + new Vector3(x, 0, 30).ToFixed();
            Pass(.1f);
            Assert.Equal(PinState.Close, MatesPin.State);
            // Middle is checked along with the parts to avoid, so the pin can't escape by slipping
            // into the middle instead. Overlaps up to .01 in either direction count as touching.
            Assert.DoesNotContain(Pins.UIElementsToAvoid.Concat(Pins.Middle).Where(static part => part.ActiveInTree),
                part => ScreenPinController.RectOverlaps(part, MatesPin.Covered, out var depth, 0, 0) && Math.Min(depth.X, depth.Y) > .01f);
        }
    }

    [Theory]
    [InlineData(false, 2.5f)]
    [InlineData(true, 2)]    // "RELOADING..." stands above the name
    public void A_name_that_would_peep_out_under_the_gauge_is_left_out(bool isReloading, float from)
    {
        LandWithSquad();
        HUDManager.Instance!.AnnouncementDisplayer.CleanAnnouncement();
        List<float> covered = [];
        for (var z = 1f; z < 7; z += .5f)
        {
            Q.FP.Ref<Transform3D>(Mate).Position = Here + new Vector3(0, 0, z).ToFixed();
            Q.FP.Ref<PlayerCharacter>(Mate).IsReloading = isReloading;
            Frame(2);
            // In the picture and yet not due means that the name was left out. Only the first such
            // z is compared: the line about reloading makes the text taller, so it meets the gauge
            // at 2 instead of 2.5.
            if (MatesPin is { State: PinState.InsideScreen, IsDue: false }) covered.Add(z);
        }
        Assert.NotEmpty(covered);
        Assert.Equal(from, covered[0]);
    }

    [Fact]
    public void A_mates_name_and_the_players_own_reload_give_way_to_what_he_is_told_over_his_head()
    {
        LandWithSquad();
        Q.FP.Ref<Transform3D>(Mate).Position = Here + new Vector3(.8f, 0, 0).ToFixed();
        Pass(1.2f);
        Assert.True(MatesPin.IsDue);
        SimulationEvents.Raise(new EventCantInteract { Actor = Q.Me, Reason = "Already in use by another player" });
        Frame(2);
        var own = Pins.GetSquadPin(Own.EntityView)!;
        // The message takes the place over the player's head, so the mate's name hides and the
        // player's own pin falls silent. Four seconds later the message is over and both are back.
        Assert.Equal((false, true), (MatesPin.IsDue, own.IsSilent));
        Pass(4);
        Assert.Equal((true, false), (MatesPin.IsDue, own.IsSilent));
        // Feedback on the player's own figure has to clear the place just as the event did.
        Own.TryShowFeedback("Healing canceled", "", colorGradient: null, priority: 0);
        Frame(2);
        Assert.Equal((false, true), (MatesPin.IsDue, own.IsSilent));
    }

    [Fact]
    public void Who_is_down_reads_what_he_cannot_do_above_the_ring_of_his_last_seconds()
    {
        LandWithSquad();
        StrikeDown(Q.Me);
        HUDManager.Instance!.AnnouncementDisplayer.CleanAnnouncement();
        Frame();
        SimulationEvents.Raise(new EventQuickActionFailed { Owner = Q.Me, Reason = "Can't use this now" });
        Frame(2);
        // Single also makes sure that no second countdown is visible.
        var ring = (UiRect)Scenes.FindAll<LastStandDeathCountdownView>().Single(static view => view.IsVisible).Node;
        // Turns the ring's upper edge into anchor units. Viewport heights run from 0 to 1 and
        // anchors start in the middle, so a height of .6 becomes .1 of Room.Y.
        var top = (CameraRig.Game.ToViewport(ring.ToWorld(new(0, ring.Size.Y / 2, 0))).Y - .5f) * Pins.Room.Y;
        // Subtracting half the height gives the hint's lower edge. It must not dip into the ring
        // and may stand at most 60 units above it.
        Assert.InRange(Pins.Hint.Anchored.Y - Pins.Hint.Size.Y / 2, top, top + 60);
    }

    /// <summary>The countdown must stand right above the fallen mate, also near the edge of the picture, where the camera sees him from the side.</summary>
    [Fact]
    public void A_fallen_mates_seconds_are_counted_once_and_right_above_him()
    {
        LandWithSquad();
        StrikeDown(Mate);
        var death = ViewOf(Mate).Node.InChildren<LastStandDeathCountdownView>(inactive: true)!;
        var (above, atEdge) = (0, 0);
        for (var x = 1f; x < 16; x++)
        {
            Q.FP.Ref<Transform3D>(Mate).Position = Here + new Vector3(x, 0, 0).ToFixed();
            Pass(.4f);
            // Exactly one of the two is there at any place: the ring over him, or the pin at the
            // edge. Both at once would count his seconds twice, neither would hide them.
            Assert.NotEqual(death.IsVisible, MatesPin.State == PinState.Close);
            if (!death.IsVisible)
            {
                atEdge++;
                continue;
            }
            above++;
            var (ring, feet) = (CameraRig.Game.ToViewport(death.Node.Position), CameraRig.Game.ToViewport(ViewOf(Mate).Node.Position));
            // The difference in viewport width times Room.X gives units of the canvas, of which 40
            // are allowed to either side.
            Assert.InRange(MathF.Abs(ring.X - feet.X) * Pins.Room.X, 0, 40);
            Assert.True(ring.Y > feet.Y);
        }
        // The 15 places split into those with the ring and those with the pin. At least four of
        // each show that he was followed across the edge.
        Assert.True(above > 3 && atEdge > 3, $"{above} {atEdge}");
    }

    [Fact]
    public void A_mates_name_doesnt_lie_upon_the_players_own_reload()
    {
        LandWithSquad();
        Q.FP.Ref<Transform3D>(Mate).Position = Here + new Vector3(.5f, 0, 0).ToFixed();
        // The second false matters as well: the name has to return when the reload is over.
        foreach (var isReloading in new[] { false, true, false })
        {
            Q.FP.Ref<PlayerCharacter>(Q.Me).IsReloading = isReloading;
            Frame(2);
            Assert.Equal(!isReloading, MatesPin.IsDue);
        }
    }

    [Fact]
    public void A_helpers_name_leaves_the_ring_of_who_is_down_in_sight()
    {
        LandWithSquad();
        StrikeDown(Q.Me);
        // With .3 and .4 he is half a unit away, so his name would lie on the ring and has to
        // hide. Two units aside it may be shown again.
        Q.FP.Ref<Transform3D>(Mate).Position = Here + new Vector3(.3f, 0, -.4f).ToFixed();
        Pass(.5f);
        Assert.False(MatesPin.IsDue);
        Q.FP.Ref<Transform3D>(Mate).Position = Here + new Vector3(2, 0, 0).ToFixed();
        Pass(.5f);
        Assert.True(MatesPin.IsDue);
    }

    [Fact]
    public void The_players_own_reload_is_written_at_his_feet_while_something_covers_his_head()
    {
        LandWithSquad();
        var (own, gauge) = (Pins.GetSquadPin(Own.EntityView)!, new UiRect("Gauge", At.Size(560, 60)));
        // HideNamesUnder registers the gauge as something that covers names, besides returning it
        // to be added to the HUD.
        HUDManager.Instance!.InRaidHUD.Node.Add(Pins.HideNamesUnder(gauge));
        foreach (var isCovered in new[] { true, false })
        {
            // The gauge is 60 high, so 30 above the pin's anchor its lower edge just reaches that
            // anchor. At 200 above, 170 units are free, and the text goes back over his head.
            gauge.Anchored = ((UiRect)own.Node).Anchored + new Vector2(0, isCovered ? 30 : 200);
            Frame(2);
            Assert.Equal(isCovered, own.IsLow);
        }
    }

    [Fact]
    public void Of_many_supplies_only_the_nearest_are_pointed_out()
    {
        LandWithSquad();
        // Distance counts, not the side: of 44, 38, 26, 32 and 40 the three smallest are 26, 32
        // and 38. The pods at 40 and 44 get no pin that is due, although 44 was spawned first.
        foreach (var x in (int[])[-44, -38, 26, 32, 40])
            Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("box_drop"), Here + new Vector3(x, 0, 0).ToFixed(), 0);
        Pass(.5f);
        var shown = Pins.Node.AllInChildren<ContainerDropPinController>().Where(static pin => pin.IsDue).Select(static pin => pin.Distance);
        Assert.Equal([26, 32, 38], shown.Order().Select(static distance => MathF.Round(distance)));
    }

    [Theory]
    [InlineData("streak_pod", "Supply Drop", "Supply Drop", "50 kills reward: yours")]
    [InlineData("streak_gold", "Golden pod", "Golden pod", "50 kills reward: your golden pod")]
    [InlineData("streak_key", "Keycard", "Keycard", "50 kills reward: yours")]
    [InlineData("streak_key", "Supply Drop", "Keycard", "50 kills reward: yours", false)]    // all maps are open to the player
    public void A_pod_its_pin_and_the_news_say_which_reward_it_is(string reward, string title, string name, string news, bool seeksCard = true)
    {
        LandWithSquad();
        // Has to be set before the reward is played. A player who seeks no card reads Supply Drop
        // on the pin, while the pod itself is still named Keycard.
        Q.FP.GetPlayerData(Q.FP.Ref<PlayerLink>(Q.Me).Player)!.SeeksKeyCard = seeksCard;
        // Plays the reward directly and passes 50 as the number of kills that the news names, so
        // nobody has to be killed.
        Q.FP.FindAsset<ScoreStreakConfig>(AssetGuid.Of(reward))!.OnActionPlay(Q.FP, Q.FP.Heap.List(Q.FP.Global.Teams)[0], 50);
        Pass(.5f);
        Assert.Equal(title, Assert.Single(Pins.Node.AllInChildren<ContainerDropPinController>()).Title);
        Assert.Equal(name, Assert.Single(Scenes.FindAll<ItemContainerDropView>()).Name);
        Assert.Contains(HUDManager.Instance!.AnnouncementDisplayer.AnnouncementUI.Entries.OfType<AnnouncementFeedInfo>(), entry => entry.ContextInfo.Value == news);
    }

    [Fact]
    public void Noises_near_by_are_pointed_to_for_a_moment_and_those_far_off_are_not()
    {
        LandWithSquad();
        // One noise at 30 and one at 51: a single pin shows that the limit lies between them.
        foreach (var distance in (float[])[30, 51])
            SimulationEvents.Raise(new EventBarrelExploded { Position = Here + new Vector3(distance, 0, 0).ToFixed() });
        Frame(2);
        Assert.Single(Pins.Node.AllInChildren<EventScreenPinController>());
        Pass(4);
        Assert.Empty(Pins.Node.AllInChildren<EventScreenPinController>());
    }

    [Fact]
    public void The_map_shows_mates_and_pods_and_the_way_out_only_while_it_can_be_used()
    {
        LandWithSquad();
        var map = HUDManager.Instance!.Map;
        Strike(Key.M);
        Assert.True(map.IsShown);
        Pass(.3f);
        foreach (var part in (Component[])[HUDManager.Instance.GoalDisplay, HUDManager.Instance.Node.InChildren<AmmoDisplayer>()!])
            Assert.False(ScreenPinController.RectOverlaps((UiRect)part.Node, map.Panel, out _, 0, 0), part.GetType().Name);
        var before = map.Marks.Count;
        // One mark to begin with, so that the exit can be recognised below as exactly one more.
        Assert.Equal(1, before);

        // Writing the state is enough. The open map takes it up with the next frame.
        foreach (var exit in Q.FP.Each<Extraction>()) Q.FP.Ref<Extraction>(exit).State = ExtractionState.Waiting;
        Frame();
        Assert.Equal(before + 1, map.Marks.Count);

        // Escape closes only the map, which lies on top: the settings stay closed.
        Strike(Key.Escape);
        Assert.Equal((false, false), (map.IsShown, UIManager.Instance!.UIOpen));
    }

    /// <summary>Players look at the map while they walk and fight, so it must not get in their way.</summary>
    [Fact]
    public void The_map_covers_neither_the_player_nor_his_offers_takes_presses_and_makes_room_for_bag_and_calls()
    {
        LandWithSquad();
        var map = HUDManager.Instance!.Map;
        Strike(Key.M);
        Pass(.3f);
        var own = Pins.GetSquadPin(GameManager.Instance!.LocalView!)!.Covered;
        foreach (var part in (UiRect[])[own, (UiRect)InteractionPrompts.Instance!.ContextualActionButton.Node])
            Assert.False(ScreenPinController.RectOverlaps(part, map.Panel, out _, 0, 0), part.Name);
        // Something in the UI must answer at the panel's pixel, so that a press on the map ends
        // there and doesn't reach the game behind it.
        Assert.NotNull(UiHits.Front(PixelOf(map.Panel.Get<CustomGraphic>()!)));

        foreach (var key in (Key[])[Key.B, Key.Tab])
        {
            // Opening the calls or the bag closes the map, and closing them doesn't bring it back,
            // so the second round has to open it again.
            if (!map.IsShown) Strike(Key.M);
            Strike(key);
            Pass(.5f);
            Strike(key);
            Assert.False(map.IsShown);
            Pass(.5f);
        }
    }

    [Fact]
    public void The_map_shows_in_which_house_a_mate_is_though_it_was_closed_when_he_went_in()
    {
        LandWithSquad();
        Strike(Key.M);
        // Opened and closed once, so that the map has already been in use and is closed while the
        // mate goes in.
        Strike(Key.M);
        PutBeside(Mate, 40);
        var house = Here.ToVector() + new Vector3(40, 0, 0);
        // Each pass overwrites the one before, so the last door found becomes his interior. The
        // mark is expected where he was put, 40 units along x.
        foreach (var door in Q.FP.Each<Door>()) Q.FP.Ref<PlayerLink>(Mate).Interior = door;
        Frame(3);
        Strike(Key.M);
        var mark = Assert.Single(HUDManager.Instance!.Map.Marks, static mark => mark.Icon == Engine.Themes.Icon.House);
        Assert.Equal((house.X, house.Z), (mark.X, mark.Z));
    }

    /// <summary>A wall belongs to a team as players do, and "dies" when its time is over.</summary>
    [Fact]
    public void A_wall_that_a_player_sets_up_is_never_taken_for_a_player()
    {
        LandWithSquad();
        Strike(Key.M);
        var marks = HUDManager.Instance!.Map.Marks.Count;
        foreach (var owner in (EntityHandle[])[Mate, Foe])
        {
            var wall = Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("thrown_wall"), Here + new FixedVector3(0, 0, 6), 0);
            // The wall gets the team of the mate in one round and that of the rival in the other,
            // so it resembles each kind of player once.
            Q.FP.Ref<PlayerLink>(wall).TeamId = Q.FP.Ref<PlayerLink>(owner).TeamId;
            Frame(3);
            Assert.Equal(marks, HUDManager.Instance.Map.Marks.Count);
            StrikeDown(wall);
            Assert.True(Q.FV.Ref<Health>(wall).IsDead);
        }
        Assert.Equal(marks, HUDManager.Instance.Map.Marks.Count);
        // The end of a wall must not raise a pin as the event of a player could.
        Assert.Empty(Pins.Node.AllInChildren<EventScreenPinController>());
    }

    [Fact]
    public void The_map_shows_where_the_boss_is_until_he_is_dead()
    {
        LandWithSquad();
        var boss = Q.FV.SpawnAt(AssetGuid.Of("boss_juggernaut"), Here + new FixedVector3(20, 0, 0), 0);
        Strike(Key.M);
        Assert.Single(HUDManager.Instance!.Map.Marks, static mark => mark.Icon == Engine.Themes.Icon.Skull);
        // The flag alone is written, without a fight, and one frame has to be enough for the open
        // map to drop the skull.
        Q.FV.Ref<Health>(boss).IsDead = true;
        Frame();
        Assert.DoesNotContain(HUDManager.Instance.Map.Marks, static mark => mark.Icon == Engine.Themes.Icon.Skull);
    }

    [Fact]
    public void A_call_is_one_press_and_everybody_sees_who_it_is_from()
    {
        LandWithSquad();
        var barks = new List<BarkType>();
        SimulationEvents.Subscribe<EventPlayerBarked>(barks, barked => barks.Add(barked.BarkType));
        var panel = HUDManager.Instance!.Node.InChildren<BarkingWidgetController>()!;
        Strike(Key.B);
        Pass(.5f);
        Click(panel.Node.AllInChildren<JuicyButton>().Single(button => button.Caption == "Help!"));
        Frame(3);
        Assert.Equal([BarkType.Help], barks);
        Assert.False(panel.IsShown);

        Strike(Key.B);
        Assert.True(panel.IsShown);
        // Left alone, the panel closes by itself within 3.1 s.
        Pass(3.1f);
        Assert.False(panel.IsShown);

        // Escape closes the panel without a call.
        Strike(Key.B);
        Pass(.5f);
        Strike(Key.Escape);
        Pass(.5f);
        // The count is still 1, so neither the panel's own closing nor Escape made a call. UIOpen
        // tells that Escape went no further than the panel.
        Assert.Equal((1, false, false), (barks.Count, panel.IsShown, UIManager.Instance!.UIOpen));
    }

    [Fact]
    public void At_home_a_pin_leads_to_the_next_building_while_that_is_out_of_the_picture_and_it_stays_there()
    {
        StartAtHome();
        Until(() => BuildingsManager.Instance!.IsNextBuilding(BuildingsManager.BuildingShopId), "The next building");
        Frame(2);
        var pin = Assert.Single(HUDManager.Instance!.BuildingPins.AllInChildren<BuildingPinController>());
        var seen = CameraRig.Game.ToViewport(MapPoint.Find(BuildingsManager.BuildingShopId)!.Position);
        // The expected state follows from where the camera shows the building. A margin of .05 on
        // both sides still counts as inside: 1.04 is InsideScreen, 1.06 is Close.
        Assert.Equal(seen.X is > -.05f and < 1.05f ? PinState.InsideScreen : PinState.Close, pin.State);

        StartRaid();
        // The HUD goes on into the raid, so the pins of buildings have to be taken away when it
        // starts.
        Assert.Empty(HUDManager.Instance.BuildingPins.AllInChildren<BuildingPinController>());
    }
}
