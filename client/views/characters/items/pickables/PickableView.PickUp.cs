using Chance = Draskel.Engine.ClientRandom;

namespace Draskel.Client;

// Shows how an item is picked up. This view is removed with its entity at once, so the model is detached first and flies on by itself.
public partial class PickableView
{
    private const float FlightSeconds = .5f, LongestDelay = .15f, ArcHeight = 1.5f, LastScale = .25f;

    private static readonly Vector3 Chest = new(0, .75f, 0);

    private static readonly Clip[] ItemPickUpStartAudioClips = [new("pickup.lift")], CoinPickUpStartAudioClips = [new("pickup.lift")];
    private static readonly Clip[] CoinPickUpEndAudioClips = [new("coins")], HealPickUpEndAudioClips = [new("heal")];

    /// <summary>One list for each rarity: the rarer, the longer the tune.</summary>
    private static readonly Clip[][] ItemPickUpEndAudioClips =
        [.. Enum.GetNames<Rarity>().Select(rarity => new Clip[] { new($"pickup.{rarity.ToLowerInvariant()}") })];

    /// <summary>Coins sparkle like gold and hearts in green, though both are common.</summary>
    private Rarity EffectRarity => _kind switch { Kind.Coin => Rarity.Legendary, Kind.Heal => Rarity.Uncommon, _ => Rarity };

    private void OnPickedUp(EventOnPickablePickedUp e)
    {
        var isLocal = Q.IsMe(e.Picker);
        var item = e.Pickable.InventoryItem;
        if (Item == null)
        {
            // Shows the item now if it was picked up before it was in the verified frame.
            if (ItemManager.GetItem(item.Config.Id) is not { } template) return;
            StopAll();
            Show(template, item.StackSize);
        }
        if (isLocal) OnPickablePickedUpLocalEvent.Raise(this, e.Pickable);

        if (_kind != Kind.Coin) Sparkle(_pickableParent.Position);
        (_kind == Kind.Coin ? CoinPickUpStartAudioClips : ItemPickUpStartAudioClips).PlayAt(Node.Position);
        if (!e.PartialPickup) FlyTo(e.Picker, item.StackSize, inArc: _kind == Kind.Item && (!isLocal || e.Equipped));
        else if (Q.IsRunning && Q.FP.TryGet(_entityView.Entity, out Pickable rest)) ShowLabel(rest.InventoryItem.StackSize);
    }

    private void FlyTo(EntityHandle picker, int amount, bool inArc)
    {
        // Ends the jump with which the item was thrown out, since this jump may still go on.
        Tweens.Kill(_pivot);
        _pivot.SetParent(null);
        var (scale, rotation, start) = (_pivot.LocalScale, _pivot.Rotation, _pivot.Position);
        var target = start + Chest;
        Tweens.To(_pivot, static () => 0f, Fly, 1f, FlightSeconds)
            .Ease(_kind == Kind.Coin ? Ease.InSine : Ease.Linear)
            .Delay(_kind == Kind.Item ? 0 : Chance.Next(0, LongestDelay))
            .OnComplete(() => Arrive(picker, amount))
            .OnKill(_pivot.Destroy);

        void Fly(float progress)
        {
            // The item follows the character that took it. If that character is gone, the item flies to where it stood last.
            if (Q.IsRunning && Q.FP.TryGet(picker, out Transform3D body)) target = body.Position.ToVector() + Chest;
            var place = Vector3.Lerp(start, target, progress);
            if (inArc)
            {
                var distance = Vector3.Distance(start with { Y = 0 }, target with { Y = 0 });
                place.Y = float.Lerp(start.Y, target.Y, Math.Min(1, distance / 2)) + 4 * ArcHeight * progress * (1 - progress);
            }
            _pivot.Position = place;
            _pivot.Rotation = Angles.Rotation(0, 360 * progress, 0) * rotation;
            _pivot.LocalScale = Vector3.Lerp(scale, new(LastScale), progress);
        }
    }

    private void Arrive(EntityHandle picker, int amount)
    {
        var sounds = _kind switch
        {
            Kind.Coin => CoinPickUpEndAudioClips,
            Kind.Heal => HealPickUpEndAudioClips,
            _ => ItemPickUpEndAudioClips[(int)Rarity],
        };
        sounds.PlayAt(_pivot.Position);
        if (_kind != Kind.Coin) return;
        Sparkle(_pivot.Position);
        OnCoinPickedUpEvent.Raise(amount, picker);
    }

    private void Sparkle(Vector3 place)
    {
        if (GameSettings.Instance.GetQualityData(EffectRarity).PickablePickupEffectPrefab is { } effect)
            Content.New(effect, position: place).InChildren<ParticleEffect>()!.PlayWorldAndClean();
    }
}
