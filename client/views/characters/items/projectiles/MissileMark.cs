namespace Draskel.Client;

/// <summary>Marks where a missile will strike. The mark is as wide as the explosion, and is full when the missile arrives.</summary>
internal static class MissileMark
{
    private const float PopSeconds = .25f;

    public static void Show(in Projectile missile, Color color)
    {
        var delay = missile.TravelStartDelay.ToFloat();
        var flight = missile.MaxLifeTime.ToFloat();
        var zone = ImpactZoneDisplayer.At(missile.Destination.ToVector());
        zone.Paint(color);
        zone.Node.Scale(2 * ReachOf(missile), PopSeconds).Ease(Ease.OutBack).Delay(delay);
        zone.Play(flight, Ease.Linear, destroyOnComplete: true, delay);
    }

    private static float ReachOf(in Projectile missile)
    {
        var blast = missile.Config.Find(Q.FP)?.SubEntityPrefab.Id ?? default;
        return Q.FP.FindAsset<EntityPrototype>(blast)?.Find<DamageAreaPrototype>()?.Radius.ToFloat() ?? 0;
    }
}
