using System.Numerics;
using static Draskel.Client.CameraManager;

namespace Draskel.Client.Tests;

/// <summary>How the views of characters show what happens to them in a raid.</summary>
public sealed class PlayerViewTests : SquadTest
{
    private static string Offer => InteractionPrompts.Instance!.ContextualActionButton is { IsShown: true } button ? button.ActionText : "";
    private static bool IsOver => UIManager.Instance!.GetScreen<HUDGameOver>()!.IsOpen;

    private static string Marker(EntityHandle character) => ViewOf(character).Node.InChildren<WorldSprite>()?.Sprite!.Name ?? "";
    private static float Xp(string id) => LevelManager.Instance!.GetXPBonus().Where(line => line.IdBonus == id).Sum(line => line.Xp);
    private static Blend BlendOf(Renderer renderer) => renderer.SharedMaterials[0].Blend;

    private static bool IsSeen(EntityHandle character) => ViewOf(character).CharacterView.Node.ActiveInTree;

    private void Hide(EntityHandle character, InvisibilityType type)
    {
        Q.FP.Ref<Target>(character).AddInvisibilityStack(Q.FP, EntityHandle.None, character, "smoke", type);
        Frame(2);
    }

    private void Uncover(EntityHandle character)
    {
        Q.FP.Ref<Target>(character).RemoveInvisibilityStack(Q.FP, "smoke", character);
        Frame(2);
    }

    [Fact]
    public void The_squad_drops_in_and_only_the_player_gets_a_pointer()
    {
        StartRaid("desert");
        Frame(10);
        Assert.Equal(("Drop", "Drop", "Locomotion"), (StateOf(Q.Me), StateOf(Mate), StateOf(Foe)));
        Assert.False(Own.ForwardPointer.Active);
        Pass(3);
        Assert.Equal((true, false), (Own.ForwardPointer.Active, ViewOf(Mate).ForwardPointer.Active));
        Assert.True(IsArmed(Rig));
    }

    [Fact]
    public void Rivals_wear_another_colour_and_only_ones_own_side_shines_through_walls()
    {
        LandWithSquad();
        Assert.Equal([(false, true), (false, true), (true, false)], new[] { Q.Me, Mate, Foe }.Select(character =>
            (ViewOf(character).CharacterView.IsRival, ViewOf(character).CharacterView.SkinnedMeshRenderer.ShinesThrough)));
    }

    [Fact]
    public void Who_is_down_is_told_whether_help_can_come()
    {
        LandWithSquad();
        var notice = Scenes.Find<ReviveAvailabilityNotice>()!;
        Assert.Equal("", notice.Words);
        StrikeDown(Q.Me, Foe);
        Assert.Equal("Your mate can still help", notice.Words);   // a bot whose AI was removed counts as a player
        Frame(2);
        var words = notice.Node.InChildren<Text>()!;
        Assert.True(Engine.Lettering.TextMeasure.Size(words.Style, words.Value).X < ((UiRect)notice.Node.Children[0]).Size.X);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]   // only the enemy's poison fells the player
    public void Who_bleeds_to_death_is_told_who_felled_him_even_if_that_one_is_gone(bool isGoneBefore)
    {
        LandWithSquad();
        var brute = Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("enemy_fodder"), Here + new FixedVector3(3, 0, 0), 0);
        Frame(3);
        var name = EntityViews.Find(brute)!.Node.Get<EnemyView>()!.DisplayName;
        if (isGoneBefore) Simulation.GameFrame.get_Signals(Q.FP).OnDamage(new() { Target = Q.Me, Source = brute, Value = 1 });
        else StrikeDown(Q.Me, brute);
        Frame(2);
        Q.FP.Destroy(brute);
        Frame(2);
        if (isGoneBefore) StrikeDown(Q.Me, brute);
        Q.FP.Ref<LastStand>(Q.Me).DeathCountDown = 0;
        Until(() => IsOver, "The end");
        Assert.Equal($"Beaten by {name}", UIManager.Instance!.GetScreen<HUDGameOver>()!.KillerText.Value);
    }

    [Fact]
    public void Who_stays_until_the_time_is_up_is_told_that_the_fallout_killed_him()
    {
        LandWithSquad();
        Q.FP.Global.RaidTimer = -4;
        Until(() => IsOver, "The end");
        Assert.Equal("Beaten by the fallout", UIManager.Instance!.GetScreen<HUDGameOver>()!.KillerText.Value);
    }

    [Theory]
    [InlineData("map_turret", "Turret")]
    [InlineData("barrel", "Barrel")]
    public void Who_is_felled_by_a_device_is_told_so(string device, string name)
    {
        LandWithSquad();
        Assert.Equal($"Beaten by {name}", ToldWhenFelledBy(Place(device)));
    }

    [Fact]
    public void Who_is_felled_by_rivals_turret_is_told_whose_it_was()
    {
        LandWithSquad();
        var turret = Place("thrown_turret");
        Q.FP.Ref<AutomaticTurret>(turret).TeamId = Q.FP.Ref<PlayerLink>(Foe).TeamId;
        var rivals = Q.Players.Where(player => Q.FP.Ref<PlayerLink>(player).TeamId == Q.FP.Ref<PlayerLink>(Foe).TeamId);
        Assert.Equal($"Beaten by {string.Join(" and ", rivals.Select(GameManager.Instance!.GetName))} (Turret)", ToldWhenFelledBy(turret));
    }

    private EntityHandle Place(string device)
    {
        var placed = Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of(device), Here + new FixedVector3(3, 0, 0), 0);
        Frame(3);
        return placed;
    }

    private string ToldWhenFelledBy(EntityHandle killer)
    {
        StrikeDown(Q.Me, killer);
        Frame(2);
        Q.FP.Ref<LastStand>(Q.Me).DeathCountDown = 0;
        Until(() => IsOver, "The end");
        return UIManager.Instance!.GetScreen<HUDGameOver>()!.KillerText.Value;
    }

    /// <summary>The player is down. He dies when his last teammate falls, although he had some time left.</summary>
    [Theory]
    [InlineData("is beaten")]
    [InlineData("is stunned")]
    [InlineData("is thrown down")]
    public void Who_lies_there_when_his_mate_falls_is_told_why_it_ended(string mate)
    {
        LandWithSquad();
        StrikeDown(Q.Me, Foe);
        Frame(2);
        var signals = Simulation.GameFrame.get_Signals(Q.FP);
        if (mate == "is beaten") StrikeDown(Mate, Foe);
        else if (mate == "is stunned") signals.OnStunned(new() { Target = Mate, Duration = 1 });
        else signals.OnKnockedDown(new() { Target = Mate, Direction = FixedVector3.Forward });
        Until(() => IsOver, "The end");
        Assert.EndsWith(", with nobody left to help", UIManager.Instance!.GetScreen<HUDGameOver>()!.KillerText.Value);
    }

    [Fact]
    public void What_is_put_on_at_home_is_shown_and_kept_and_other_slots_keep_their_views()
    {
        StartAtHome();
        Equip("bandage", EquipmentSlotType.Action1);
        var (bandage, told) = (Own.QuickActionItemView1, new List<EquipmentSlotType>());
        PlayerView.OnItemEquipToSlotLocal.Subscribe(this, (slot, _) => told.Add(slot));
        Equip("sniper", EquipmentSlotType.Weapon);

        Assert.Equal("sniper", Rig.WeaponView!.ItemConfig!.ItemId);
        Assert.Equal("sniper", ItemConfigs.ConfigOf(PlayerDataManager.Instance!.LoadoutInfo.Weapon)!.ItemId);
        Assert.Equal([EquipmentSlotType.Weapon], told);
        Assert.All(Own.Node.AllInChildren<Renderer>(), renderer => Assert.Equal(PlayerView.RenderingLayer, renderer.Node.Layer));
        Assert.Same(bandage, Own.QuickActionItemView1);
        Assert.False(bandage!.PreviewTransform.Preview.Active);

        Send(new RemoveEquippedItemCommand { Owner = Q.Me, SlotType = EquipmentSlotType.Action1 });
        Assert.False(bandage.Alive());
        Assert.Null(Own.QuickActionItemView1);
    }

    [Fact]
    public void The_camera_looks_ahead_while_the_player_aims()
    {
        LandWithSquad();
        (Input.Mouse, Input.RightButton) = (Input.Window * new Vector2(.9f, .5f), true);
        Pass(2);
        Assert.True(Rig.IsAiming);
        Assert.InRange(Own.AimOffset.Node.Position.X - Own.Node.Position.X, .8f, 3);

        Input.RightButton = false;
        Pass(4);
        Assert.Equal(0, Vector3.Distance(Own.AimOffset.Node.Position, Own.Node.Position), .05f);
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void Who_fires_with_empty_hands_is_told_so(bool isArmed, bool isTold)
    {
        LandWithSquad();
        if (!isArmed) Send(new DropSlotInventoryItemCommand { Owner = Q.Me, SlotType = EquipmentSlotType.Weapon });
        (Input.Mouse, Input.LeftButton) = (Input.Window * new Vector2(.1f, .5f), true);
        Until(() => Rig.IsAiming, "Aims");
        Frame();
        Assert.Equal(isTold, Scenes.FindAll<FloatingText>().Any(static text => text.Top == "No weapon in hand"));
    }

    [Fact]
    public void Who_aims_has_closed_his_bag_though_nobody_has_told_so()
    {
        LandWithSquad();
        SimulationEvents.Raise(new EventPlayerBagOpened { Character = Q.Me });
        Pass(1);
        Assert.Equal(("Crouch", false), (StateOf(Q.Me), IsArmed(Rig)));
        (Input.Mouse, Input.RightButton) = (Input.Window * new Vector2(.9f, .5f), true);
        Pass(1);
        Assert.Equal((true, true), (Rig.IsAiming, IsArmed(Rig)));
    }

    [Fact]
    public void The_barrel_follows_the_target_until_it_is_lost()
    {
        LandWithSquad();
        (Input.Mouse, Input.RightButton) = (Input.Window * new Vector2(.5f, .9f), true);
        Pass(1);
        SimulationEvents.Raise(new EventTargetChanged { Source = Q.Me, NewTarget = Mate });
        PutBeside(Mate, 6);
        Pass(.3f);
        Assert.InRange(Rig.WeaponView!.Muzzle.Forward.X, .98f, 1.001f);

        SimulationEvents.Raise(new EventTargetChanged { Source = Q.Me });
        Pass(.3f);
        Assert.InRange(Vector3.Dot(Rig.WeaponView.Muzzle.Forward, Rig.Node.Forward), .99f, 1.001f);
    }

    [Fact]
    public void A_dash_is_a_roll_that_takes_the_weapon_along()
    {
        LandWithSquad();
        var dashes = 0;
        CharacterView.OnLocalPlayerStartDash.Subscribe(this, () => dashes++);
        Input.Keys.Add(Key.D);
        Strike(Key.Space);
        Input.Keys.Clear();
        Assert.Equal(("Dodge", 1, true, false), (StateOf(Q.Me), dashes, Rig.WeaponView!.Node.Active, Rig.IKController.Enabled));

        var upright = 1f;
        for (var frame = 0; frame < 20; frame++)
        {
            Frame();
            upright = MathF.Min(upright, Rig.SpineBone.Up.Y);
        }
        Assert.InRange(upright, -1, -.9f);
        Pass(.3f);
        Assert.Equal(("Locomotion", true), (StateOf(Q.Me), IsArmed(Rig)));
    }

    [Fact]
    public void A_body_takes_a_moment_to_turn_round_and_its_laser_waits_but_who_aims_already_points_where_he_shoots()
    {
        LandWithSquad();
        AimAt(.1f);
        Pass(.5f);
        Input.RightButton = false;
        Pass(.5f);

        AimAt(.9f);
        var laser = Rig.WeaponView!.Laser!;
        Assert.InRange(FramesToTurn(), 4, 9);
        Pass(.2f);
        Assert.True(laser.Points[1].Z > 1);

        AimAt(.1f);
        Assert.Equal(0, FramesToTurn());

        void AimAt(float x) => (Input.Mouse, Input.RightButton) = (Input.Window * new Vector2(x, .5f), true);

        int FramesToTurn()
        {
            var frames = 0;
            for (var frame = 0; frame < 12; frame++)
            {
                Frame();
                if (Vector3.Dot(Rig.Node.Forward, Own.Node.Forward) > .999f) continue;
                frames++;
                Assert.Equal(0, laser.Points[1].Z);
            }
            return frames;
        }
    }

    [Fact]
    public void A_mate_who_falls_beside_the_player_is_marked_offered_and_helped_up()
    {
        LandWithSquad();
        PutBeside(Mate);
        StrikeDown(Mate);
        Assert.Equal(("Crawl", "icon/Add", "Assist"), (StateOf(Mate), Marker(Mate), Offer));
        Assert.Single(HUDManager.Instance!.AnnouncementDisplayer.AnnouncementUI.Entries);

        Strike(Key.F);
        Pass(1);
        Assert.Equal(("Crouch", "", false), (StateOf(Q.Me), Marker(Mate), IsArmed(Rig)));

        Pass(5.5f);
        Assert.Equal(("Locomotion", "Locomotion"), (StateOf(Q.Me), StateOf(Mate)));
        Assert.True(IsArmed(Rig) && IsArmed(ViewOf(Mate).CharacterView));
        Assert.True(Xp("Revive Ally") > 0);
    }

    /// <summary>A player can't help while he walks or shoots, as he often does when he comes running in the middle of a fight.</summary>
    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(true, true)]
    [InlineData(false, true)]
    public void Whose_help_is_broken_off_may_try_again(bool walks, bool pressesFirst)
    {
        LandWithSquad();
        PutBeside(Mate);
        StrikeDown(Mate);
        if (!pressesFirst) BeBusy();
        Strike(Key.F);
        if (pressesFirst) BeBusy();
        Input.Keys.Clear();
        Input.LeftButton = false;
        Pass(1);
        Assert.Equal("Assist", Offer);
        Strike(Key.F);
        Pass(1);
        Assert.Equal("Crouch", StateOf(Q.Me));

        void BeBusy()
        {
            if (walks) Input.Keys.Add(Key.A);
            else (Input.Mouse, Input.LeftButton) = (Input.Window * new Vector2(.1f, .5f), true);
            Frame(6);
        }
    }

    /// <summary>With a slow connection the player stands beside his mate a moment before other machines know it. If he presses the button too early, the raid
    /// refuses his help, and the offer has to come back.</summary>
    [Fact]
    public void Who_pressed_too_early_to_help_is_offered_it_again()
    {
        LandWithSquad();
        PutBeside(Mate);
        StrikeDown(Mate);
        InteractionPrompts.Instance!.HideContextualActionButton(Mate);
        Assert.Equal("", Offer);
        Send(new InteractCommand { Interactable = Foe });
        Frame(2);
        Assert.Equal("Assist", Offer);
    }

    [Fact]
    public void Who_is_up_again_is_offered_what_he_lay_beside()
    {
        LandWithSquad();
        Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("box_crate"), Here + new Vector3(0, 0, 1.3f).ToFixed(), 180);
        Frame(10);
        Assert.Equal("Open", Offer);
        StrikeDown(Q.Me);
        Assert.Equal("", Offer);

        Q.FP.Ref<LastStand>(Q.Me).RecoveryTimer = Q.FP.Ref<LastStand>(Q.Me).RecoveryDuration + 1;
        Pass(4);
        Assert.Equal("Open", Offer);
    }

    /// <summary>Mates often fall beside a box, in the middle of a fight. Then the button must offer to help the mate, not to open the box.</summary>
    [Fact]
    public void A_box_covers_no_mate_who_lies_beside_it()
    {
        LandWithSquad();
        PutBeside(Mate);
        StrikeDown(Mate);
        Assert.Equal("Assist", Offer);
        Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("box_crate"), Here + new Vector3(0, 0, 1.3f).ToFixed(), 180);
        Frame(10);
        Assert.Equal("Assist", Offer);
        PutBeside(Mate, 5);
        Assert.Equal("Open", Offer);
        PutBeside(Mate);
        Assert.Equal("Assist", Offer);

        Strike(Key.F);
        Pass(1);
        Assert.Equal(("Crouch", ""), (StateOf(Q.Me), Offer));
        Pass(5.5f);
        Assert.Equal(("Locomotion", "Open"), (StateOf(Mate), Offer));
    }

    /// <summary>An execution that has begun can't be stopped, so the game must not promise or ask for help any more.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_is_being_finished_off_is_promised_no_help_and_his_mate_is_not_asked_for_it(bool isMe)
    {
        LandWithSquad();
        PutBeside(Mate);
        var victim = isMe ? Q.Me : Mate;
        StrikeDown(victim, Foe);
        Assert.Equal(isMe ? "Your mate can still help" : "Assist", Told());
        Simulation.GameFrame.get_Signals(Q.FP).OnExecutionStarted(Foe, victim, GameAssets.All.All.OfType<ExecutionConfig>().First());
        Frame(3);
        Assert.Equal(isMe ? "Nobody can help" : "", Told());

        string Told() => isMe ? Scenes.Find<ReviveAvailabilityNotice>()!.Words : Offer;
    }

    [Fact]
    public void An_opponent_who_is_down_is_offered_within_reach_and_executed_in_a_close_up()
    {
        LandWithSquad();
        var foe = Foe;
        StrikeDown(foe, Q.Me);
        Assert.Equal(("icon/Skull", ""), (Marker(foe), Offer));
        PutBeside(foe);
        Assert.Equal("Execute", Offer);
        PutBeside(foe, 5);
        Assert.Equal("", Offer);

        PutBeside(foe);
        Strike(Key.F);
        Pass(1.2f);
        Assert.Equal(("Execution", "Executed", CameraType.Contextual), (StateOf(Q.Me), StateOf(foe), Camera));
        Pass(2);
        Assert.Equal(("Locomotion", "Executed", CameraType.Main, ""), (StateOf(Q.Me), StateOf(foe), Camera, Marker(foe)));
        Assert.True(IsArmed(Rig) && Own.ForwardPointer.Active);
        Assert.Equal(50, Xp("playerKill"));
    }

    /// <summary>The experience comes when the opponent dies, not when he falls.</summary>
    [Theory]
    [InlineData("desert", false)]
    [InlineData("arena", false)]
    [InlineData("arena", true)]
    public void Whoever_bleeds_out_or_is_finished_off_pays_once(string mode, bool isExecuted)
    {
        LandWithSquad(mode);
        var foe = Foe;
        StrikeDown(foe, Q.Me);
        Assert.Equal(0, Xp("playerKill"));

        if (isExecuted)
        {
            PutBeside(foe);
            Strike(Key.F);
        }
        else Q.FP.Ref<LastStand>(foe).DeathCountDown = 0;
        Pass(4);
        Assert.True(!Q.FP.Exists(foe) || Q.FP.IsDead(foe));
        Assert.Equal(50, Xp("playerKill"));
    }

    /// <summary>The character has died before its view is created, as for a player who comes back to the raid.</summary>
    [Fact]
    public void Who_was_dead_before_he_is_seen_lies_with_closed_eyes_and_without_a_ring()
    {
        LandWithSquad();
        var body = Simulation.FrameExtensions.SpawnAt(Q.FP, AssetGuid.Of("bot_easy"), Here + new FixedVector3(3, 0, 0), 0);
        Q.FP.Ref<Health>(body).IsDead = true;
        Frame(3);
        var view = EntityViews.Find(body)!.Node;
        Assert.Equal((true, false), (view.Get<PlayerView>()!.CharacterView.HeadController.AreEyesClosed, view.InChildren<GroundMark>()!.Enabled));
    }

    [Fact]
    public void A_kill_is_in_the_feed_and_pays_once_though_it_is_told_twice()
    {
        LandWithSquad();
        var (foe, kills) = (Foe, 0);
        PlayerView.OnKillOtherPlayer.Subscribe(this, () => kills++);
        StrikeDown(foe, Q.Me);
        StrikeDown(foe, Q.Me);
        var paid = Xp("playerKill");

        SimulationEvents.Show(new EventKilled { Character = foe, Killer = Q.Me });
        SimulationEvents.Show(new EventKilledPlayer { Character = foe, Killer = Q.Me });
        Assert.True(paid > 0);
        Assert.Equal((paid, 1, "Collapsed"), (Xp("playerKill"), kills, StateOf(foe)));
        Assert.Single(HUDManager.Instance!.AnnouncementDisplayer.KillFeedUI.Entries);
    }

    [Fact]
    public void A_defibrillator_gives_body_camera_and_controls_back_and_the_next_death_ends_the_raid()
    {
        LandWithSquad();
        var deaths = 0;
        PlayerView.OnDieLocalPlayer.Subscribe(this, () => deaths++);
        Q.FP.Ref<LastStand>(Q.Me).CurrentCharges = 0;
        Equip("defibrillator", EquipmentSlotType.Passive1);
        StrikeDown(Q.Me);
        Assert.Equal(("Revive", CameraType.Contextual, false), (StateOf(Q.Me), Camera, Controls.MovementJoystick.Node.Active));

        Pass(3);
        Assert.Equal(("Locomotion", CameraType.Main, 0, false), (StateOf(Q.Me), Camera, deaths, IsOver));
        Assert.True(IsArmed(Rig) && Controls.MovementJoystick.Node.Active && Rig.HeadController.Enabled);

        StrikeDown(Q.Me);
        Assert.Equal(("Dead", 1, false, true), (StateOf(Q.Me), deaths, IsOver, Rig.HeadController.AreEyesClosed));
        Pass(1.5f);
        Assert.True(IsOver);
    }

    [Fact]
    public void Falls_and_boardings_that_were_only_guessed_leave_no_trace()
    {
        LandWithSquad();
        SimulationEvents.Show(new EventLastStandStarted { Source = Q.Me });
        SimulationEvents.Show(new EventKilled { Character = Q.Me });
        SimulationEvents.Show(new EventInventoryBeforeKill { Source = Q.Me });
        SimulationEvents.Show(new EventPlayerCommittedExtraction { PlayerEntity = Q.Me });
        SimulationEvents.Show(new EventStunned { StunInfo = new() { Target = Q.Me } });
        SimulationEvents.Show(new EventKnockedDown { KnockDownInfo = new() { Target = Q.Me } });
        SimulationEvents.Show(new EventDashStarted { Source = Foe });
        SimulationEvents.Show(new EventEntityTurnedInvisible { Entity = Foe });
        SimulationEvents.Show(new EventPlayerBagOpened { Character = Foe });
        SimulationEvents.Show(new EventStartedAssistingCharacterInLastStand { Source = Foe, Target = Q.Me });
        Pass(4);
        Assert.Equal(("Locomotion", CameraType.Main, false), (StateOf(Q.Me), Camera, UIManager.Instance!.UIOpen));
        Assert.Equal(("Locomotion", true), (StateOf(Foe), IsSeen(Foe)));
        Assert.True(IsArmed(Rig));
    }

    [Fact]
    public void Who_boards_climbs_into_the_helicopter_before_his_success_is_shown()
    {
        LandWithSquad();
        var zone = Scenes.Find<ExtractView>()!;
        zone.ExtractionHelicopter!.Node.Active = true;
        Q.FP.Ref<PlayerCharacter>(Q.Me).Extracted = true;
        Q.FP.Remove<Target>(Q.Me);
        SimulationEvents.Raise(new EventPlayerCommittedExtraction { PlayerEntity = Q.Me, ExtractionEntity = zone.Entity });
        var success = UIManager.Instance!.GetScreen<ExploreSuccessPopup>()!;
        Pass(2.3f);
        Assert.Equal(("Sit", CameraType.Extraction, false), (StateOf(Q.Me), Camera, success.IsOpen));
        Assert.Same(zone.ExtractionHelicopter.ClimbingPoint, Rig.Node.Parent);
        Assert.Null(ViewOf(Q.Me).Node.InChildren<GroundMark>());
        Pass(.4f);
        Assert.True(success.IsOpen);
    }

    [Fact]
    public void A_caller_holds_a_flare_for_a_while_and_is_announced_to_the_others()
    {
        LandWithSquad();
        SimulationEvents.Raise(new EventExtractionTriggered { PlayerEntity = Mate });
        Pass(1.5f);
        Assert.True(ViewOf(Mate).Node.InChildren<ExtractionFlareView>()!.SmokeEffect.IsPlaying);
        Assert.Single(HUDManager.Instance!.AnnouncementDisplayer.AnnouncementUI.Entries);
        Pass(3);
        Assert.Null(ViewOf(Mate).Node.InChildren<ExtractionFlareView>(inactive: true));
    }

    [Fact]
    public void One_stun_replaces_another_and_its_end_arms_nobody_who_is_down()
    {
        LandWithSquad();
        Stun(Element.Electricity);
        Assert.Equal("Electrified", StateOf(Q.Me));
        Stun(Element.Neutral);
        Assert.Equal("Stunned", StateOf(Q.Me));
        Assert.Same(EffectLooks.Stunned, Assert.Single(Rig.Node.AllInChildren<ParticleEffect>(), effect => effect.IsPlaying).Look);

        StrikeDown(Q.Me);
        Pass(2.5f);
        Assert.Equal("Crawl", StateOf(Q.Me));
        Assert.False(Rig.IKController.Enabled);

        void Stun(Element element)
        {
            Simulation.GameFrame.get_Signals(Q.FP).OnStunned(new() { Target = Q.Me, Element = element, Duration = 2 });
            Frame(3);
        }
    }

    [Fact]
    public void Rings_over_a_fallen_mate_count_his_seconds_and_then_the_help()
    {
        LandWithSquad();
        PutBeside(Mate);
        var view = ViewOf(Mate).Node;
        var death = view.InChildren<LastStandDeathCountdownView>(inactive: true)!;
        var help = view.InChildren<LastStandRecoveryTimerView>(inactive: true)!;
        StrikeDown(Mate);
        ref var fallen = ref Q.FP.Ref<LastStand>(Mate);
        fallen.DeathCountDown = Fixed.Ratio(72, 10);
        fallen.DelayBeforeDeath = 20;
        Frame();
        Assert.Equal((true, "8", false), (death.IsVisible, death.CountdownText.Value, help.HealEffect.IsPlaying));
        Assert.Equal(.36f, death.FillAmount, .01f);

        Strike(Key.F);
        Pass(1);
        Assert.Equal((false, true, true), (death.IsVisible, help.IsVisible, help.HealEffect.IsPlaying));
        Until(() => help.RecoverEffect.IsPlaying, "The way up");
        Pass(.5f);
        Assert.Equal((false, false), (help.IsVisible, help.HealEffect.IsPlaying));
    }

    [Theory]
    [InlineData(false, 0)]
    [InlineData(true, 1)]
    public void Who_has_his_bag_open_reads_there_that_his_mate_is_down(bool isBagOpen, int lines)
    {
        LandWithSquad();
        if (isBagOpen) Strike(Key.Tab);
        Frame(20);
        Assert.Equal(isBagOpen, UIManager.Instance!.UIOpen);
        StrikeDown(Mate);
        Assert.Equal(lines, Scenes.FindAll<NotificationTextUI>().Length);
    }

    [Fact]
    public void A_cloak_outlasts_a_hit_and_a_second_cloak_and_leaves_nothing_behind()
    {
        LandWithSquad();
        Renderer[] parts = [Rig.SkinnedMeshRenderer, .. Rig.WeaponView!.MeshRenderers];
        for (var i = 0; i < 2; i++)
        {
            SimulationEvents.Raise(new EventDamaged { DamageInfo = new() { Target = Q.Me, Value = 1 } });
            Assert.Equal(Blend.UnlitOurs, BlendOf(parts[0]));
            Hide(Q.Me, InvisibilityType.Partial);
            Frame(20);
            Assert.All(parts, part => Assert.Equal((Blend.SeeThrough, false), (BlendOf(part), part.CastShadows)));
        }

        Uncover(Q.Me);
        Assert.Equal(Blend.SeeThrough, BlendOf(parts[0]));
        Uncover(Q.Me);
        SimulationEvents.Raise(new EventDamaged { DamageInfo = new() { Target = Q.Me, Value = 1 } });
        Frame(20);
        Assert.All(parts, part => Assert.Equal((Blend.Lit, true), (BlendOf(part), part.CastShadows)));
    }

    [Fact]
    public void Smoke_hides_opponents_only_and_they_come_back()
    {
        LandWithSquad();
        foreach (var character in new[] { Mate, Foe }) Bandage(character);
        foreach (var character in new[] { Mate, Foe }) Hide(character, InvisibilityType.Total);
        Assert.Equal((true, false), (IsSeen(Mate), IsSeen(Foe)));
        Assert.NotNull(ViewOf(Mate).Node.InChildren<ChannelingCircle>());
        Assert.Null(ViewOf(Foe).Node.InChildren<ChannelingCircle>());
        Assert.Null(ViewOf(Foe).Node.InChildren<GroundMark>());
        PutBeside(Mate, 2);
        PutBeside(Foe, -2);
        Assert.Equal((1, 0), (NumbersOver(Mate), NumbersOver(Foe)));
        Uncover(Foe);
        Assert.True(IsSeen(Foe));
        Assert.NotNull(ViewOf(Foe).Node.InChildren<GroundMark>());

        static int NumbersOver(EntityHandle character)
        {
            var before = Scenes.FindAll<FloatingText>().Length;
            SimulationEvents.Raise(new EventHealed { HealingInfo = new() { Target = character, Value = 5 } });
            return Scenes.FindAll<FloatingText>().Length - before;
        }

        void Bandage(EntityHandle character)
        {
            Q.FP.Ref<QuickActionItemSlot1>(character).TryEquip(Q.FP, Item("bandage"), EntityHandle.None);
            Frame(3);
            SimulationEvents.Raise(new EventQuickActionItemActivated { Owner = character, SlotIndex = 1 });
        }
    }

    [Fact]
    public void A_health_label_follows_its_entity()
    {
        StartAtHome();
        var label = new WorldText();
        Own.Node.Add(new Node { label, new HealthView { HpText = label } });
        Frame(2);
        Q.FP.Ref<Health>(Q.Me).CurrentValue = 37;
        Frame(2);
        Assert.Equal("37", label.Value);
    }
}
