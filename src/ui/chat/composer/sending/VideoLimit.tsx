import { t } from '@/i18n';
import { courseStorageOffer, gbLabel, usePricing } from '@/lib/pricing';
import { Txt } from '@/ui/kit';

/** How large a video may be, and what the platform offers beside. */
export function VideoLimit() {
  const { chat_video_max_gb: mostGb } = usePricing();
  return (
    <>
      <Txt size={13.5} dim={2} center>
        {t('media.videoLimitLabel', { size: gbLabel(mostGb) })}
      </Txt>
      <StorageOffer />
    </>
  );
}

/** Nothing until the platform's offer is known. */
export function StorageOffer() {
  const { storage_free_gb: freeGb, loaded } = usePricing();
  const offer = loaded ? courseStorageOffer(freeGb) : null;
  return offer === null ? null : (
    <Txt size={13.5} dim={2} center>
      {offer}
    </Txt>
  );
}
