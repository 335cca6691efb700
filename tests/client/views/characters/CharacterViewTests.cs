using System.Numerics;
using Draskel.Engine.Figures;

namespace Draskel.Client.Tests;

/// <summary>A preview figure in front of a camera, since figures outside the picture aren't posed.</summary>
public sealed class CharacterViewTests : ClientTest
{
    private readonly PlayerView _view = PlayerView.BuildPreview().Get<PlayerView>()!;

    public CharacterViewTests()
    {
        Scenes.Add(new Node("Camera") { LocalPosition = new(0, 1, -6), Components = { new Camera() } });
        Scenes.Add(_view.Node);
    }

    private CharacterView Rig => _view.CharacterView;
    private Node Muzzle => Rig.WeaponView!.Muzzle;

    private void Hold(string? weapon)
    {
        _view.DisplayEquippedWeapon(weapon == null ? null : (WeaponView)ItemManager.GetItem(weapon)!);
        Frame(20);
    }

    [Theory]
    [InlineData("rifle")]
    [InlineData("pistol")]
    public void A_gun_points_down_until_it_aims_and_up_while_it_is_reloaded(string gun)
    {
        Hold(gun);
        Assert.InRange(Muzzle.Forward.Y, -1, -.3f);

        Rig.IsAiming = true;
        Frame(20);
        Assert.Equal(1, Muzzle.Forward.Z, .001f);

        // Aiming again doesn't interrupt the reload.
        Rig.IsReloading = true;
        Rig.IsAiming = false;
        Rig.IsAiming = true;
        Frame(100);
        Assert.InRange(Muzzle.Forward.Y, .5f, 1);

        Rig.IsReloading = false;
        Frame(20);
        Assert.Equal(1, Muzzle.Forward.Z, .001f);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]   // the last shot comes after the stick was let go
    public void A_shot_kicks_the_gun_back_and_it_returns_to_where_it_was(bool aims)
    {
        Hold("rifle");
        Rig.IsAiming = aims;
        Frame(20);
        var before = Muzzle.Position;

        Rig.Recoil();
        Frame(3);
        Assert.Equal(before.Z - .08f, Muzzle.Position.Z, .01f);
        Frame(12);
        Assert.Equal(0, Vector3.Distance(before, Muzzle.Position), .001f);
    }

    [Fact]
    public void Another_weapon_ends_the_aiming_and_empty_hands_are_left_to_their_clips()
    {
        Hold("rifle");
        var (rifle, told) = (Rig.WeaponView, new List<bool>());
        Rig.OnAimingStateChangedEvent.Subscribe(this, told.Add);
        Rig.IsAiming = true;
        Hold("rifle");
        Assert.Same(rifle, Rig.WeaponView);
        Assert.Equal([true], told);

        Hold(null);
        Assert.False(rifle.Alive());
        Assert.Equal([true, false], told);
        Assert.Same(Rig.InitialAnimatorController, Rig.Animator.Controller);
        Assert.All(Rig.IKController.IKSettings, limb => Assert.Equal((0, null), (limb.PositionWeight, limb.TransformToMimic)));
    }

    [Fact]
    public void A_weapon_that_comes_while_the_hands_are_busy_waits_for_the_last_reason()
    {
        Rig.Kick(Vector3.UnitX);
        Rig.Crouch();
        Hold("rifle");
        Assert.Equal(90, Rig.Node.Euler.Y, .1f);
        Rig.StandUp();
        Assert.False(Rig.WeaponView!.Node.Active || Rig.IKController.Enabled);

        Frame(64);
        Assert.True(Rig.WeaponView.Node.Active && Rig.IKController.Enabled);
        Assert.Equal(1, Rig.Node.Forward.Z, .001f);
    }

    [Fact]
    public void Who_drops_in_reaches_the_ground_even_if_he_kicks_on_the_way()
    {
        Hold("rifle");
        Rig.Drop(4, 1);
        Frame(20);
        Assert.InRange(Rig.Node.Position.Y, 3.5f, 4);
        Rig.Kick(Vector3.UnitX);
        Frame(140);
        Assert.Equal((Vector3.Zero, "Locomotion", true), (Rig.Node.Position, Rig.Animator.StateOf(), Rig.WeaponView!.Node.Active));
    }

    [Fact]
    public void Who_hangs_on_a_rope_goes_up_with_it()
    {
        var rope = new Node { LocalPosition = new(2, 0, 0) };
        Scenes.Add(rope);
        Rig.HangOn(rope, 1);
        Frame(128);
        rope.Position = new(2, 9, 0);
        Assert.Equal(0, Vector3.Distance(new(1.94f, 9, 0), Rig.Node.Position), .001f);
        Assert.Equal("Hang", Rig.Animator.StateOf());
    }

    [Fact]
    public void Looks_and_outfit_choose_the_mesh_and_numbers_beyond_the_lists_do_no_harm()
    {
        var outfit = (OutfitView)ItemManager.GetItem("outfit_2")!;
        var look = new CharacterAppearance { Gender = Gender.Woman, SkinTone = 3, HairColor = 0, Head = 2, Outfit = outfit.Outfit, ShowHeadgear = false };
        _view.SetCosmetics(new() { Gender = true, SkinToneIndex = 99, HairColorIndex = -1, HairStyleIndex = 2, HideHelmet = true });
        _view.DisplayEquippedOutfit(outfit);
        Assert.Same(Mesh.OfCharacter(look), Rig.SkinnedMeshRenderer.Mesh);

        _view.DisplayEquippedOutfit(null);
        Assert.Same(Mesh.OfCharacter(look with { Outfit = "scout" }), Rig.SkinnedMeshRenderer.Mesh);

        var changes = 0;
        Rig.OnOutfitViewChangedEvent.Subscribe(this, () => changes++);
        Rig.HairStyleIndex = 2;
        Rig.HideHelmet = false;
        Assert.Equal(1, changes);
    }

    [Fact]
    public void Eyes_blink_briefly_and_stay_as_they_are_when_the_head_is_switched_off()
    {
        var (head, closed) = (Rig.HeadController, 0);
        for (var i = 0; i < 64 * 6; i++)
        {
            Frame();
            if (head.AreEyesClosed) closed++;
        }
        Assert.InRange(closed, 7, 24);

        head.Blink();
        head.Enabled = false;
        Frame(64);
        Assert.True(head.AreEyesClosed);
    }

    [Fact]
    public void Only_the_first_of_the_most_important_words_of_a_frame_rise()
    {
        _view.TryShowFeedback("Ring", "Looted", null, 0);
        _view.TryShowFeedback("Rifle", "Equipped", null, 1);
        _view.TryShowFeedback("Vest", "Equipped", null, 1);
        Frame(2);
        var risen = Assert.Single(Scenes.FindAll<FloatingText>(), text => text.Node.Parent == null);
        Assert.Equal(("Rifle", "Equipped"), (risen.Top, risen.Bottom));
    }

    [Fact]
    public void The_search_for_an_item_adds_up()
    {
        _view.RegisterDiscoveryProgress(7, .25f);
        _view.RegisterDiscoveryProgress(7, .25f);
        Assert.Equal((.5f, -1), (_view.GetDiscoveryProgress(7), _view.GetDiscoveryProgress(8)));
    }

    [Fact]
    public void Aiming_and_blinking_allocate_nothing()
    {
        Hold("rifle");
        Rig.IsAiming = true;
        Frame(64 * 6);
        Assert.Equal(0, Garbage.Of(() => Frame(64 * 6)));
    }
}
