namespace Draskel.Client.Tests;

public sealed class FloatingNumberTests : HudTest
{
    private static DamageNumbersDisplayer Numbers => DamageNumbersDisplayer.Instance!;
    private static FloatingText[] Shown => Array.FindAll(Scenes.FindAll<FloatingText>(), text => text.Node.Name == "Floating text");

    [Fact]
    public void A_hit_shows_the_number_of_its_kind()
    {
        var enemy = StartBesideEnemy();
        var green = GameSettings.Instance.GetGradient(GameSettings.ColorGradientType.EnergyGreen);
        (DamageInfo Damage, FloatingText Template, float Scale, TextGradient? Gradient)[] rows =
        [
            (new() { Element = Element.Fire }, Numbers.DamagerNumberFirePrefab, 1, null),
            (new() { IsCritical = true, ElementColor = ElementColor.Green }, Numbers.DamagerNumberCriticalPrefab, 1, null),
            (new() { Heaviness = Heaviness.Medium, ElementColor = ElementColor.Green }, Numbers.DamagerNumberMediumPrefab, 1, green),
            (new() { Heaviness = Heaviness.Heavy, IsSecondary = true }, Numbers.DamagerNumberHeavyPrefab, .75f, null),
        ];
        foreach (var (damage, template, scale, gradient) in rows)
        {
            var number = Assert.Single(After(new EventDamaged { DamageInfo = damage with { Value = 12, Source = Q.Me, Target = enemy } }));
            Assert.Equal(("12", template.Color, template.Scale * scale, gradient),
                (number.Top, number.Color, number.Scale, number.Gradient));

            // The number begins above the enemy's health bar and only rises, so the bar never covers it.
            Assert.InRange(number.Node.Position.Y - EntityViews.Find(enemy)!.Node.InChildren<HealthDisplayer>()!.Node.Position.Y, .3f, .6f);
        }
        Assert.Empty(After(new EventDamaged { DamageInfo = new() { Source = Q.Me, Target = enemy } }));
        Assert.Equal("-8", Assert.Single(After(new EventDamaged { DamageInfo = new() { Value = 8, Target = Q.Me } })).Top);
    }

    [Fact]
    public void Hits_of_one_frame_share_one_sound()
    {
        var hit = new DamageInfo { Value = 5, Target = StartBesideEnemy(), Source = Q.Me };
        Tell(new EventDamaged { DamageInfo = hit });
        Tell(new EventDamaged { DamageInfo = hit with { IsCritical = true } });
        Assert.NotNull(Numbers.DamagerNumberLightPrefab.Source!.Clip);
        Assert.Null(Numbers.DamagerNumberCriticalPrefab.Source!.Clip);

        Frame();
        Tell(new EventDamaged { DamageInfo = hit with { IsCritical = true } });
        Assert.NotNull(Numbers.DamagerNumberCriticalPrefab.Source.Clip);
    }

    [Fact]
    public void There_is_one_hint_a_second_and_none_is_spent_on_what_is_out_of_sight()
    {
        StartAtHome();
        Pass(1.1f);
        Assert.Empty(After(new EventCantInteract { Reason = "Told to somebody else", Position = Q.FP.Ref<Transform3D>(Q.Me).Position }));
        Numbers.DisplayAction("2 BARRELS DETONATED!", new(500, 0, 0));
        Assert.Equal("First", Assert.Single(After(new EventQuickActionFailed { Owner = Q.Me, Reason = "First" })).Top);
        Pass(.5f);
        Assert.Empty(After(new EventEntityAction { Entity = Q.Me, Description = "Second" }));
        Pass(.6f);
        Assert.Equal("THIRD", Assert.Single(After(new EventEntityAction { Entity = Q.Me, Description = "Third" })).Top);
    }

    private static FloatingText[] After(EventBase happened)
    {
        var before = Shown;
        Tell(happened);
        return [.. Shown.Except(before)];
    }

    private EntityHandle StartBesideEnemy()
    {
        StartAtHome();
        var place = Q.FP.Ref<Transform3D>(Q.Me).Position + new FixedVector3(2, 0, 0);
        MultiplayerManager.Send(new SpawnEntityCommand
        {
            EntityPrototype = AssetGuid.Of("enemy_zombie"), Position = place, Rotation = FixedQuaternion.Identity,
        });
        Frame(3);
        foreach (var enemy in Q.FP.Each<Enemy>()) return enemy;
        throw new InvalidOperationException("No enemy came.");
    }
}
