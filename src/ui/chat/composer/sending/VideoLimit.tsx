import { t } from '@/i18n';
import { courseStorageOffer, gbLabel, usePricing } from '@/lib/pricing';
import { Txt } from '../../../kit';

const Line = ({ text }: { text: string }) => (
  <Txt size={13.5} dim={2} center>
    {text}
  </Txt>
);

/** Nothing until the platform's offer is known. */
const offerIn = ({ loaded, storage_free_gb: freeGb }: ReturnType<typeof usePricing>) =>
  loaded ? courseStorageOffer(freeGb) : null;

/** How large a video may be, and what the platform offers beside. */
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
