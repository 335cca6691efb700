using Draskel.Engine.Drawing;
using Draskel.Engine.Figures;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Lets the player choose his character's body, hair and skin, and whether headgear is seen. Each change is seen at once.</summary>
public sealed class PlayerCharacterCustomizationDisplayer : Component
{
    private const float Left = 24, Width = 584, Choice = 72, Step = 84, FirstRow = 124, RowStep = 156;

    private readonly JuicyButton _man = new() { Caption = "Man" }, _woman = new() { Caption = "Woman" };
    private readonly Text _hair = new() { HitTarget = false };
    private readonly Toggle _headgear = new();

    private static PlayerCosmeticManager Looks => PlayerCosmeticManager.Instance!;

    public UiRect Dress(At at) => new("Person", at)
    {
        this, new CustomGraphic(static (paint, area) => NotedPanel.Draw(paint, area, "Person", "")),
        Row(0, "Body",
            new UiRect("Man", At.Left(144, 0, 288, Choice)) { _man },
            new UiRect("Woman", At.Right(-144, 0, 288, Choice)) { _woman }),
        Row(1, "Hair", new UiRect("Field", At.Full()) { new Plate(PlateStyle.Field) },
            new UiRect("Which", At.Full()) { _hair },
            new UiRect("Back", At.Left(36, 0, Choice, Choice)) { Arrow(Icon.ChevronLeft, static () => Looks.DecrementHairStyleIndex()) },
            new UiRect("Next", At.Right(-36, 0, Choice, Choice)) { Arrow(Icon.ChevronRight, static () => Looks.IncrementHairStyleIndex()) }),
        Row(2, "Skin",
            Swatches(CharacterAppearance.SkinTones, static () => Looks.CurrentlySelectedSkinToneIndex, static index => Looks.SetSkinTone(index))),
        Row(3, "Hair color",
            Swatches(CharacterAppearance.HairColors, static () => Looks.CurrentlySelectedHairColorIndex, static index => Looks.SetHairColor(index))),
        Row(4, "", new UiRect("Headgear", At.Full())
        {
            new Plate(PlateStyle.Field),
            new UiRect("Name", At.Full(24, 0, 120, 0)) { new Text { Value = "Headgear", Align = Corner.Left, HitTarget = false } },
            new UiRect("Switch", At.Full(0, 0, 20, 0)) { _headgear },
        }),
    };

    public void UpdateButtons()
    {
        _man.Style = Looks.CurrentlySelectedGender ? null : ButtonStyle.Own;
        _woman.Style = Looks.CurrentlySelectedGender ? ButtonStyle.Own : null;
        _hair.Value = $"{Looks.CurrentlySelectedHairStyleIndex + 1} of {CharacterAppearance.Heads}";
        _headgear.On = !Looks.CurrentlySelectedHelmetVisibility;
    }

    protected override void OnCreated()
    {
        _man.Clicked.Subscribe(this, static () => Looks.SetGender(false));
        _woman.Clicked.Subscribe(this, static () => Looks.SetGender(true));
        _headgear.Changed.Subscribe(this, static isOn =>
        {
            if (isOn == Looks.CurrentlySelectedHelmetVisibility) Looks.SetHelmetVisibility();
        });
        PlayerCosmeticManager.OnPlayerCustomized.Subscribe(this, UpdateButtons);
    }

    protected override void OnEnabled() => UpdateButtons();

    private static UiRect Row(int index, string caption, params ReadOnlySpan<UiRect> parts)
    {
        var row = new UiRect(caption, At.TopLeft(Left + Width / 2, -FirstRow - index * RowStep - Choice / 2, Width, Choice));
        foreach (var part in parts) row.Add(part);
        row.Add(new UiRect("Caption", At.TopLeft(156, 18, 300, 32))
        {
            new Text { Value = caption, Style = Theme.Caption, Color = Theme.Muted.Lighter(.1f), Align = Corner.Left, HitTarget = false },
        });
        return row;
    }

    private static JuicyButton Arrow(int icon, Action step) => new() { Icon = icon, Style = ButtonStyle.Tool, Clicked = { step } };

    private static UiRect[] Swatches(int[] colors, Func<int> chosen, Action<int> choose) =>
        [.. colors.Select((color, i) => new UiRect($"{i + 1}", At.Left(Choice / 2 + i * Step, 0, Choice, Choice))
        {
            new Button { Clicked = { () => choose(i) } },
            HudParts.Drawing((paint, area) =>
            {
                var paintOf = Colors.Hex(color);
                paint.Disc(area.Centre, 28, new Ramp(paintOf.Lighter(.12f), paintOf));
                if (chosen() == i) paint.Ring(area.Centre, Choice / 2, Theme.Ring, Theme.Own);
            }),
        })];
}
