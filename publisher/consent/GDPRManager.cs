namespace QZGDPR.GDPR;

/// <summary>Asks players what may be kept about them.</summary>
public abstract class GDPRManager : Component
{
    public abstract string PrivacyButtonText { get; }
    public abstract void OnPrivacyButtonClicked();
}
