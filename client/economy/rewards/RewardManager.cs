namespace Draskel.Client;

/// <summary>Gives rewards to the player, and shows on the screen what he got.</summary>
public sealed class RewardManager : Manager<RewardManager>
{
    private const int MostIcons = 20, Way = 150;
    private const float IconSize = 56, FlySeconds = .25f;

    /// <summary>Null before the first frame.</summary>
    public Rewards Rewards { get; private set; } = null!;

    /// <summary>The part of the screen out of which the next reward appears. It counts for one reward only. Null: the reward isn't shown.</summary>
    public UiRect? RewardParent { get; set; }

    public void CollectReward(Reward reward) => Rewards.CollectReward(reward);
    public void CollectRewards(IEnumerable<Reward> rewards) => Rewards.CollectRewards(rewards);

    /// <summary>Lets icons jump out of <c>origin</c> and vanish: one for each unit, up to <c>MostIcons</c>.</summary>
    public static void ResourceGainEffectUI(ResourceType resource, int amount, UiRect origin)
    {
        var look = CurrencyLook.Of(resource);
        for (var i = Math.Clamp(amount, 1, MostIcons); i > 0; i--)
        {
            var icon = new UiRect("Gain", At.Size(IconSize, IconSize))
            {
                new Image { Sprite = Sprite.Of(look.Icon), Color = look.Color, HitTarget = false },
            };
            origin.Add(icon);
            var place = new Vector2(Engine.ClientRandom.Next(-Way, Way), Engine.ClientRandom.Next(-Way, Way));
            Tweens.Sequence().Append(icon.Anchored(place, FlySeconds)).Interval(Engine.ClientRandom.Next(.1f, .5f))
                .Append(icon.Scale(0, FlySeconds).Ease(Ease.InBack)).OnComplete(icon.Destroy);
        }
    }

    protected override void OnStarted()
    {
        Rewards = new(GameAssets.Rules, ResourceManager.Instance!.Wallet, LevelManager.Instance!.Levels, PlayerDataManager.Instance!.Stash);
        Rewards.OnCollected += Show;
    }

    private void Show(Reward reward)
    {
        if (RewardParent.OrNone() is { } place)
        {
            if (reward.Type == TypeReward.Item) DamageNumbersDisplayer.Instance?.AddToStashUI.Spawn(place.Position).Node.SetParent(place);
            if (reward.Type == TypeReward.Resource) ResourceGainEffectUI(reward.Resource, reward.Amount, place);
        }

        RewardParent = null;
    }
}
