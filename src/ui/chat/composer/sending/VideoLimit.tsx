import { t } from '@/i18n';
import { courseStorageOffer, gbLabel, usePricing } from '@/lib/pricing';
import { Txt } from '../../../kit';

const Line = ({ text }: { text: string }) => (
  <Txt size={13.5} dim={2} center>
    {text}
  </Txt>
);

/** Null until the prices are loaded. */
const offerIn = ({ loaded, storage_free_gb: freeGb }: ReturnType<typeof usePricing>) =>
  loaded ? courseStorageOffer(freeGb) : null;

/** The size limit for videos, and the platform's storage offer. */
export function VideoLimit() {
  const pricing = usePricing();
  const offer = offerIn(pricing);
  return (
    <>
      <Line text={t('media.videoLimitLabel', { size: gbLabel(pricing.chat_video_max_gb) })} />
      {offer !== null && <Line text={offer} />}
    </>
  );
}

export function StorageOffer() {
  const offer = offerIn(usePricing());
  return offer !== null && <Line text={offer} />;
}
