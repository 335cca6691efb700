/*
 * Checks how weapon views answer the simulation's events with sounds, flashes, lasers, beams and
 * trails. Own equips the player through commands and returns the view in his hands; Strangers
 * hangs a weapon below an entity view of the stranger, so that it answers events whose Source is
 * Stranger. Tell raises an event at once, and many checks follow it without a frame, since the
 * next frame may bring the view back in line with the simulation. Where an effect fades or depends
 * on the weapon's data, the test runs frames first.
 */
using System.Numerics;

namespace Draskel.Client.Tests;

public class WeaponViewTests : ItemTest
{
    [Fact]
    public void A_click_in_a_raid_is_seen_and_heard_in_the_frame_of_its_tick_however_long_that_frame_is()
    {
        StartRaid(TestRaidSetup.Mode);
        // ~None has every bit set, so this waits until the character is busy with nothing at all.
        Until(() => !Me.CharacterView.IsBusy(~CharacterView.Busy.None), "The landing");
        _ = new TestRaidSetup();
        var (weapon, hasFired) = (Me.CharacterView.WeaponView!, false);
        SimulationEvents.Subscribe<EventWeaponAction>(this, e => hasFired |= Q.IsMe(e.Source));

        (Input.Mouse, Input.LeftButton) = (Input.Window * new Vector2(.6f, .6f), true);
        // Forgets the sounds before each long frame, so after the loop only those of the frame
        // with the shot are left. If no shot comes in 100 frames, the checks below fail.
        for (var i = 0; i < 100 && !hasFired; i++)
        {
            Heard();
            Frame(seconds: .07f);
        }
        Assert.True(weapon.RelevantEffectsVersion.MuzzleFlashEffect!.IsPlaying);
        Assert.Contains($"{weapon.ItemConfig!.ItemId}.shot", Heard());

        Frame(30);
        // The button is still down after 30 frames, so the weapon must count as in use and keep
        // its laser until the release.
        Assert.True(weapon.IsInUse && weapon.Laser!.Enabled);
        Input.LeftButton = false;
        Until(() => !weapon.IsInUse && !weapon.Laser!.Enabled, "The end of the aiming");
    }

    [Fact]
    public void Everybodys_shots_are_heard_but_only_ones_own_reload()
    {
        var (own, others) = (Own<WeaponView>("revolver"), Strangers<WeaponView>("smg"));
        Tell(new EventWeaponAction { Source = Stranger });
        Tell(new EventWeaponReloadingStarted { Source = Stranger });
        // Exact equality also proves that the stranger's reload made no sound and that the own
        // revolver stayed silent.
        Assert.Equal(["smg.shot"], Heard());
        Assert.True(others.RelevantEffectsVersion.BulletSocketEffect!.IsPlaying);
        Assert.False(own.RelevantEffectsVersion.MuzzleFlashEffect!.IsPlaying);

        // A revolver keeps its casings until it is opened.
        Tell(new EventWeaponAction { Source = Q.Me });
        Assert.False(own.RelevantEffectsVersion.BulletSocketEffect!.IsPlaying);
        Tell(new EventWeaponReloadingStarted { Source = Q.Me });
        Assert.True(own.RelevantEffectsVersion.BulletSocketEffect.IsPlaying);
        Assert.Equal(["revolver.shot", "revolver.reload"], Heard());
    }

    [Theory]
    [InlineData("boomerang")]
    [InlineData("shurikens")]
    [InlineData("harpoon")]
    public void What_is_thrown_is_gone_from_the_hand_until_there_is_another_one(string id)
    {
        var weapon = Own<BoomerangWeaponView>(id);
        // The tuple is evaluated from left to right, so the ammunition goes from 1 to 0 and back
        // to 1. The last step shows that the hidden part returns.
        Assert.Equal((true, false, true), (IsInHand(ammo: 1), IsInHand(ammo: 0), IsInHand(ammo: 1)));

        // For a moment the slot is empty, and the view must not write into it.
        Send(new RemoveEquippedItemCommand { Owner = Q.Me, SlotType = EquipmentSlotType.Weapon });

        bool IsInHand(int ammo)
        {
            // Writes into the simulation's data without an event; the view has to notice it in the
            // two frames that follow.
            Q.FV.Ref<WeaponSlot>(Q.Me).WeaponInventoryItem.Data.Weapon.CurrentAmmo = ammo;
            Frame(2);
            return weapon.Loaded.Active;
        }
    }

    [Fact]
    public void A_charge_grows_at_the_muzzle_until_it_leaves()
    {
        var gun = Own<PowerchargedGunWeaponView>("charge_gun");
        var light = gun.Muzzle.AllInChildren<ParticleEffect>();
        Tell(new EventWeaponChargeChanged { Source = Q.Me, NormalizedCharge = Fixed.Half });
        // Only one of the effects at the muzzle may play. Half a charge shows at a scale of .375,
        // so the scale is not simply the charge.
        var shown = Assert.Single(light, effect => effect.IsPlaying);
        Assert.Equal(.375f, shown.Node.LocalScale.X, .001f);
        Tell(new EventWeaponProjectileFired { Source = Q.Me });
        Assert.False(shown.IsPlaying);
    }

    [Fact]
    public void A_weapon_that_was_put_away_hears_neither_shots_nor_its_rig()
    {
        // Equipped first and then replaced by the pistol. If it still listened, its shot would be
        // in the list below.
        Own<WeaponView>("smg");
        var pistol = Own<WeaponView>("pistol");
        Me.CharacterView.IsAiming = true;
        Tell(new EventWeaponAction { Source = Q.Me });
        Assert.Equal(["pistol.shot"], Heard());
        Assert.True(pistol.Laser!.Enabled);
        Me.CharacterView.IsReloading = true;
        Assert.False(pistol.Laser.Enabled);
    }

    [Fact]
    public void An_opponent_who_aims_shows_no_laser()
    {
        var rig = CharacterView.Build(isViewOnly: true);
        Scenes.Add(new Node { new EntityView(Stranger), rig.Node });
        rig.WeaponView = Content.New("rifle", rig.Node).Get<WeaponView>();
        Frame();
        rig.IsAiming = true;
        // Aiming switches on the flashlight of a stranger's weapon but not its laser, which on the
        // player's own pistol does come on.
        Assert.Equal((false, true), (rig.WeaponView!.Laser!.Enabled, rig.WeaponView.FlashLight!.Enabled));
    }

    [Fact]
    public void A_laser_smokes_while_it_is_too_hot_and_steams_while_it_cools()
    {
        var effects = Own<WeaponView>("laser").RelevantEffectsVersion;
        Tell(new EventWeaponOverheatingStarted { Source = Q.Me });
        // The first value is the smoke, the second the steam. No frame may run between an event
        // and its check, because it would end both effects, as the last step shows.
        Assert.Equal((true, false), State());
        Tell(new EventWeaponOverheatingEnded { Source = Q.Me });
        Tell(new EventWeaponReloadingStarted { Source = Q.Me });
        Assert.Equal((false, true), State());
        Tell(new EventWeaponReloadingEnded { Source = Q.Me });
        Assert.Equal((false, false), State());
        Assert.Contains("laser.cooling", Heard());

        // If the hot laser is exchanged for a cold one, no event ends its effects.
        Tell(new EventWeaponOverheatingStarted { Source = Q.Me });
        Tell(new EventWeaponReloadingStarted { Source = Q.Me });
        Assert.Equal((true, true), State());
        // The events were only raised here, and the weapon in the simulation is not hot. One frame
        // is enough for the view to see that and stop both effects.
        Frame();
        Assert.Equal((false, false), State());

        (bool, bool) State() => (effects.OverheatEffect!.IsPlaying, effects.CoolingEffect!.IsPlaying);
    }

    [Fact]
    public void Trails_take_sides_in_turn_end_at_the_weapons_height_and_are_used_again()
    {
        Strangers<HitScanWeaponView>("rail_sniper");
        // The hit is 5 up and 10 away. The trail must end at height 0, the weapon's own, and at
        // 9.75, a quarter short of the hit; the first leans to positive x and the second to
        // negative x.
        FireRay(new(0, 5, 10));
        FireRay(new(0, 5, 10));
        var trails = Trails();
        Assert.True(trails[0].Points[1].X > 0 && trails[1].Points[1].X < 0);
        Assert.All(trails, trail => Assert.Equal((0, 9.75), (Math.Round(trail.Points[1].Y, 2), Math.Round(trail.Points[1].Z, 2))));

        Frame(20);
        Assert.Empty(Trails());
        FireRay(new(0, 5, 10));
        // The array still holds the trails of the first two shots, so this proves that one of them
        // came back. Width and opacity, which may have changed while it faded, must be full again.
        Assert.Same(trails[0], Trails().Single());
        Assert.Equal((1, 1, ShotLooks.Theirs), (trails[0].WidthFactor, trails[0].Alpha, trails[0].End));

        // Counts a node once, by its first line, even if it carries several.
        static Line[] Trails() => [.. Scenes.FindAll<Line>().Where(line => line.Node.Name == "Ray" && line == line.Node.Get<Line>())];
    }

    [Fact]
    public void A_beam_reaches_what_it_hits_and_the_hits_of_one_tick_share_their_sparks()
    {
        var laser = Strangers<ZARBeamWeaponView>("laser");
        FireRay(new(0, 0, 7));
        var beam = laser.RelevantZarBeamEffects.LaserLines[0];
        // The point is stored relative to the beam's node, so it is turned into world space before
        // it is compared with the hit at 7.
        Assert.Equal(7, beam.Node.ToWorld(beam.Points[1]).Z, .01f);

        Tell(new EventWeaponHitScanHit { Source = Stranger, HitInfo = new() { Point = new(0, 0, 4) } });
        Tell(new EventWeaponHitScanHit { Source = Stranger, HitInfo = new() { Point = new(0, 0, 7) } });
        // Single proves that two hits in one tick give one effect. It sits .1 before the hit at 7,
        // which is both the later and the farther of the two.
        Assert.Equal(6.9f, Playing(ShotLooks.TheirScorch).Single().Node.Position.Z, .01f);
    }

    [Fact]
    public void Beam_and_lightning_end_with_a_reload_and_when_the_shots_stay_out()
    {
        var (laser, arcGun) = (Strangers<ZARBeamWeaponView>("laser"), Strangers<TeslaCannonWeaponView>("arc_gun"));
        // Runs the same course twice, once ended by a reload and once by 16 frames without a shot.
        // Four frames after a shot both effects must still be there, so the second end is a matter
        // of time.
        foreach (var end in new Action[] { () => Tell(new EventWeaponReloadingStarted { Source = Stranger }), () => Frame(16) })
        {
            FireRay(new(0, 0, 7));
            Tell(new EventWeaponAction { Source = Stranger });
            Tell(new EventWeaponAreaOfEffectFired { Source = Stranger });
            Frame(4);
            Assert.Equal((true, true), State());
            end();
            Assert.Equal((false, false), State());
        }

        (bool, bool) State() => (laser.RelevantZarBeamEffects.LaserHolder.Active, arcGun.LightningCone.Enabled);
    }

    [Fact]
    public void Lightning_ends_at_a_wall()
    {
        var gun = Strangers<TeslaCannonWeaponView>("arc_gun");
        // Without rotation the wall's extents run along the world's axes, so centre minus
        // Extents.Z is the face that looks towards smaller z.
        var wall = Q.FP.MapAsset!.StaticColliders.First(static wall => wall.Layer == Layers.Walls && wall.Rotation == FixedQuaternion.Identity);
        // The weapon's owner is moved, and the weapon with it, to 3 units before that face. Of the
        // 9 units asked for below, at most 3 may be free.
        gun.Node.Parent!.Position = new(wall.Position.X.ToFloat(), 0, (wall.Position.Z - wall.Extents.Z).ToFloat() - 3);
        Assert.InRange(gun.LightningCone.FreeLength!(Vector3.UnitZ, 9), 1, 3);
    }

    [Theory]
    [InlineData("e_sniper")]
    [InlineData("e_pistol")]
    public void An_enemy_points_at_his_victim_from_the_wind_up_to_the_shot(string weapon)
    {
        var laser = Strangers<WeaponView>(weapon).Laser!;
        Assert.False(laser.Enabled);
        // The wind-up alone switches the laser on, in plain red, and the shot switches it off.
        // Neither needs a frame.
        Tell(new EventWeaponAnticipation { Source = Stranger });
        Assert.Equal((true, new Color(255, 0, 0)), (laser.Enabled, laser.Start));
        Tell(new EventWeaponAction { Source = Stranger });
        Assert.False(laser.Enabled);
    }

    private static void FireRay(FixedVector3 to) => Tell(new EventWeaponHitScanFired { Source = Stranger, Hit = new() { Point = to } });

    private T Own<T>(string id) where T : WeaponView
    {
        // Equip also empties the list of sounds, so a test hears only what happens afterwards. The
        // cast fails if the item has a view of another kind.
        Equip(id, EquipmentSlotType.Weapon);
        return (T)Me.CharacterView.WeaponView!;
    }

    /// <summary>A stranger's weapon at the origin, pointing along z.</summary>
    private T Strangers<T>(string id) where T : WeaponView
    {
        var owner = new Node { new EntityView(Stranger), Content.Build(id) };
        Scenes.Add(owner);
        Frame();
        return owner.InChildren<T>()!;
    }
}
