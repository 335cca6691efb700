namespace QZGDPR.GDPR;

/// Asks players what may be kept about them.
public abstract class GDPRManager : Component
{
    public abstract string PrivacyButtonText { get; }
    public abstract void OnPrivacyButtonClicked();
}
