/*
 * Shows the local player's held weapon as a bar and a rounds label. OnLateFrame reads the weapon
 * slot, hides the group when no weapon is held, calls SetUp when the config differs from _shown,
 * and then lets Follow copy timers and rounds. Follow must call UpdateDisplay before ShowProgress,
 * because the latter overwrites Fill during a reload. Paint draws from the properties that these
 * steps leave behind.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The local player's magazine, or the heat of a weapon that can overheat.</summary>
public sealed class AmmoDisplayer : EntityDisplayer
{
    /// <summary>Magazines of this many rounds or more are drawn in one piece: the lines between the rounds would fill the bar.</summary>
    private const int Lines = 41;
    private const float PulseSeconds = .375f;

    private readonly FadeGroup _canvasGroup = new() { Alpha = 0 };
    private readonly Text _countText = HudParts.Label(Theme.Caption);
    /// <summary>
    /// The config SetUp last ran for. Null makes the next frame with a weapon run SetUp again,
    /// which is how a new binding or empty hands restart the display.
    /// </summary>
    private WeaponConfig? _shown;
    /// <summary>
    /// The values behind the present label, so its string is built only when one of them changes.
    /// </summary>
    private (int, int, bool)? _counted;
    private float _overheatedAt;

    public float Fill { get; private set; }
    public int Separators { get; private set; }
    public bool IsHeat { get; private set; }
    public bool IsOverheated { get; private set; }
    public bool IsReloading { get; private set; }
    public bool IsShown => _canvasGroup.Alpha > 0;
    public string Count => _countText.Value;

    public static UiRect Build(At at)
    {
        var ammo = new AmmoDisplayer { IsLocal = true };
        return new("Ammo", at)
        {
            ammo, ammo._canvasGroup, HudParts.Drawing(ammo.Paint),
            HudParts.Pill("Count", At.Right(14, 0, 100, 32), ammo._countText, Corner.Left),
        };
    }

    /// <summary>Restarts the display for another weapon.</summary>
    public void SetUp(WeaponConfig config, int rounds)
    {
        _canvasGroup.Alpha = 1;
        IsHeat = config.CanOverHeat;
        IsOverheated = false;
        IsReloading = false;
        // A magazine of 30 gets 29 separators. Sizes of 0 or 1, sizes from 41 up and heat weapons
        // get none.
        Separators = !IsHeat && config.ClipSize < Lines ? Math.Max(0, config.ClipSize - 1) : 0;
        UpdateDisplay(rounds, config.ClipSize, config.CanOverHeat);
    }

    public void UpdateDisplay(int current, int max, bool overheats)
    {
        // A magazine size of zero counts as full and is never divided by. Heat is the inverse of
        // the rounds left: 30 of 40 is a share of .75, so Fill becomes .25.
        var share = max > 0 ? Math.Clamp(current / (float)max, 0, 1) : 1;
        Fill = overheats ? 1 - share : share;
        // Fill is set before this return because ShowProgress may have replaced it while the
        // counts stayed the same.
        if (_counted == (current, max, overheats)) return;
        _counted = (current, max, overheats);
        _countText.Value = overheats || max <= 0 ? "" : $"{current} / {max}";
        _countText.Node.Active = Count.Length > 0;
    }

    protected override void OnBound() => _shown = null;

    /// <summary>Reads the frame, not events: a reload that was only predicted would leave the wrong number of rounds.</summary>
    protected override void OnLateFrame()
    {
        if (!Q.IsRunning || !Q.FP.Has<WeaponSlot>(EntityRef)) return;
        ref readonly var held = ref Q.FP.Ref<WeaponSlot>(EntityRef).WeaponInventoryItem;
        if (held.IsNull() || held.Config.Find(Q.FP) is not WeaponConfig config)
        {
            _shown = null;
            _canvasGroup.Alpha = 0;
            return;
        }
        if (config != _shown) SetUp(_shown = config, held.Data.Weapon.CurrentAmmo);
        Follow(held.Data.Weapon, config);
    }

    private void Follow(in Weapon weapon, WeaponConfig config)
    {
        IsReloading = weapon.ReloadTimer > 0;
        // A heat weapon that reloads from zero rounds also counts as overheated. IsHeat limits
        // only that second case, since && binds tighter than ||.
        var isOverheated = weapon.OverHeatTimer > 0 || IsHeat && IsReloading && weapon.CurrentAmmo == 0;
        // Only the change into overheating sets the time; setting it each frame would hold the
        // pulse at its start.
        if (isOverheated && !IsOverheated) _overheatedAt = Clock.Time;
        IsOverheated = isOverheated;
        UpdateDisplay(weapon.CurrentAmmo, config.ClipSize, config.CanOverHeat);
        if (IsReloading && config.ClipSize > 0) ShowProgress(weapon, config);
    }

    /// <summary>While a weapon reloads, its heat drains, or its magazine fills up from the rounds that were left.</summary>
    private void ShowProgress(in Weapon weapon, WeaponConfig config)
    {
        var duration = weapon.GetReloadDuration(Q.FP).ToFloat();
        var toGo = duration > 0 ? Math.Clamp(weapon.ReloadTimer.ToFloat() / duration, 0, 1) : 0;
        // With 10 of 40 rounds left and half the reload to go, Lerp(1, .25, .5) gives .625. The
        // bar thus starts at .25 and ends at 1. Follow has already ruled out a ClipSize of zero.
        Fill = config.CanOverHeat ? toGo : float.Lerp(1, weapon.CurrentAmmo / (float)config.ClipSize, toGo);
    }

    private void Paint(Painter paint, Rect area)
    {
        var color = IsOverheated ? Pulsing(Theme.Danger)
            : IsHeat ? new Ramp(Theme.Gold, Theme.Danger, IsAcross: true)
            : AmmoBar.Brass;
        AmmoBar.Draw(paint, area, Fill, Separators + 1, IsReloading && !IsOverheated ? color.Fade(.5f) : color);
    }

    /// <summary>
    /// A triangle wave: no darkening at the start, .5 after .375 seconds, none again after .75.
    /// </summary>
    private Ramp Pulsing(Color color) => color.Darker(.5f * (1 - MathF.Abs((Clock.Time - _overheatedAt) / PulseSeconds % 2 - 1)));
}
