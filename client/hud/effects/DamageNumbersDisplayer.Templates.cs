/*
 * Builds the templates from which the class spawns its numbers and words, and hangs two groups of
 * them on nodes. PlaceTemplates runs in OnCreated before the events are subscribed, so the sound
 * sources are ready when the first hit arrives. It gives each template in its first list an
 * AudioSource, which FetchAudioSources stores in Source; PlayHitSound plays the source of the
 * spawned text with one of its Clips. The second list gets nodes on the interface layer, without a
 * source.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

// How each kind of number looks and sounds.
public sealed partial class DamageNumbersDisplayer
{
    private const float Words = .7f;

    /// <summary>Raises words above the number of the hit that caused them.</summary>
    private static readonly Vector2 OverNumbers = new(0, -48);

    /// <summary>
    /// OnDamaged takes this one or the next for hits on the local player, depending on IsArmorHit.
    /// Hits on others go through TemplateOf.
    /// </summary>
    public FloatingText DamagerNumberPlayerPrefab { get; } = Number(Theme.Danger.Lighter(.1f), prefix: "-", sound: "player.hit");
    public FloatingText DamagerNumberPlayerArmorPrefab { get; } = Number(Colors.Hex(0x9DB8DC), prefix: "-", sound: "player.hit.armour");
    /// <summary>
    /// TemplateOf comes to this and the next two only for a hit that is neither critical nor of
    /// fire, ice, poison or electricity. Light is also the fallback for any other heaviness.
    /// </summary>
    public FloatingText DamagerNumberLightPrefab { get; } = Number(Theme.Text, scale: .85f);
    public FloatingText DamagerNumberMediumPrefab { get; } = Number(Theme.Text);
    public FloatingText DamagerNumberHeavyPrefab { get; } = Number(Theme.Text, scale: 1.2f);
    /// <summary>
    /// Wins over the element: a critical fire hit takes this template, not the fire one. It also
    /// keeps its gold, since OnDamaged sets an energy gradient only on hits that aren't critical.
    /// </summary>
    public FloatingText DamagerNumberCriticalPrefab { get; } = Number(Theme.Gold, sound: "ui.critical", large: true);
    public FloatingText DamagerNumberElectricPrefab { get; } = Number(Colors.Hex(0xFFF06A));
    public FloatingText DamagerNumberFirePrefab { get; } = Number(Theme.Accent);
    public FloatingText DamagerNumberPoisonPrefab { get; } = Number(Colors.Hex(0xA6E04A));
    public FloatingText DamagerNumberIcePrefab { get; } = Number(Colors.Hex(0xB8E8FF));
    public FloatingText HealingNumberPrefab { get; } = Number(Theme.Good, prefix: "+");
    public FloatingText GoldIncomeNumberPrefab { get; } = Number(Theme.Gold, prefix: "+");
    public FloatingText XPGainNumberPrefab { get; } = new() { Color = Theme.Accent, Prefix = "XP +", Scale = Words, Offset = OverNumbers };
    /// <summary>
    /// OnKilled and OnDamaged both start at HeightOf the victim, so only the offset set in Word
    /// keeps this clear of the damage number.
    /// </summary>
    public FloatingText KillNumberPrefab { get; } = Word("KILL", Theme.Danger.Lighter(.2f), .8f);
    public FloatingText KillSwarmPrefab { get; } = Word("KILL", Theme.Danger.Lighter(.2f), .6f);
    public FloatingText DownPlayerPrefab { get; } = Word("DOWN", Theme.Accent, 1);
    public FloatingText DodgeNumberPrefab { get; } = Word("DODGE", Theme.Gems, Words);
    /// <summary>
    /// Has no words of its own: Say passes them with each spawn.
    /// </summary>
    public FloatingText HintPrefab { get; } = new() { Scale = Words };
    public FloatingText ActionPrefab { get; } = new() { Scale = Words, Color = Theme.Gold };

    // The next templates are shown in the interface, not in the world.
    public FloatingText HintShopPrefab { get; } = new() { Scale = Words };
    public FloatingText Toast { get; } = new() { Scale = Words };
    public FloatingText AddToStashUI { get; } = new() { Scale = Words, Color = Theme.Good, Top = "Added to stash" };
    public FloatingText AutoEquipInfoUI { get; } = new() { Scale = Words, Color = Theme.Own };
    public FloatingText EquippedUI { get; } = new() { Scale = Words, Color = Theme.Own, Top = "Equipped" };
    public FloatingText FreeItemUI { get; } = new() { Scale = Words, Color = Theme.Gold, Top = "Free item" };
    public FloatingText CopiedToClipboardPrefab { get; } = new() { Scale = Words, Top = "Copied to clipboard", Offset = OverNumbers };

    /// <summary>Stores in each template's <c>Source</c> the <c>AudioSource</c> that lies on the template's node.</summary>
    public static void FetchAudioSources(IEnumerable<FloatingText> templates)
    {
        foreach (var template in templates) template.Source = template.Node.Get<AudioSource>();
    }

    /// <summary>
    /// Clips gets a single entry, so the random choice in PlayHitSound always falls on index 0.
    /// </summary>
    private static FloatingText Number(Color color, float scale = 1, string prefix = "", string sound = "ui.hit", bool large = false) =>
        new() { Color = color, Scale = scale, Prefix = prefix, Large = large, Clips = [new(sound)] };

    private static FloatingText Word(string word, Color color, float scale) =>
        new() { Top = word, Color = color, Scale = scale, Offset = OverNumbers, Clips = [new("ui.critical")] };

    private void PlaceTemplates()
    {
        const int interfaceLayer = 5;
        // A template that PlayHitSound is to play belongs in this list: without a Source that
        // method returns silently.
        FloatingText[] heard =
        [
            DamagerNumberPlayerPrefab, DamagerNumberPlayerArmorPrefab, DamagerNumberLightPrefab, DamagerNumberMediumPrefab,
            DamagerNumberHeavyPrefab, DamagerNumberCriticalPrefab, DamagerNumberElectricPrefab, DamagerNumberFirePrefab,
            DamagerNumberPoisonPrefab, DamagerNumberIcePrefab, KillNumberPrefab, KillSwarmPrefab, DownPlayerPrefab,
        ];
        foreach (var template in heard) Node.Add(new Node("Template") { template, new AudioSource() });
        // Must come after the loop above, because it looks for the source on each template's node.
        FetchAudioSources(heard);

        FloatingText[] onScreen =
            [HintShopPrefab, Toast, AddToStashUI, AutoEquipInfoUI, EquippedUI, FreeItemUI, CopiedToClipboardPrefab];
        foreach (var template in onScreen) Node.Add(new Node("Template") { Layer = interfaceLayer, Components = { template } });
    }
}
