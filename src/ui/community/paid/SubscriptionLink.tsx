import { t } from '@/i18n';
import { copyLink, shareLink } from '@/lib/share/links';
import { openQr } from '../../common/open-qr';
import { Hint, Row, Section } from '../../kit';

/** The link to the web page where people choose a plan and pay. */
export const SubscriptionLink = ({ url, chatTitle }: { url: string; chatTitle: string }) => (
  <>
    <Section title={t('chat.paid.subscriptionLinkId')}>
      <Row
        icon="link"
        title={url.replace('https://', '')}
        sub={t('chat.paid.shareTheLinkWithYourAudienceOutsideId')}
      />
      <Row icon="copy" title={t('chat.paid.copyLinkId')} onPress={() => void copyLink(url)} />
      <Row icon="share" title={t('chat.paid.shareLinkId')} onPress={() => void shareLink(url)} />
      <Row
        icon="qr"
        title={t('chat.paid.qrCodeId')}
        onPress={() => openQr({ url, title: chatTitle, sub: t('chat.paid.paidSubscriptionId') })}
      />
    </Section>
    <Hint>{t('chat.paid.paymentLinksCantBePostedInChatsId')}</Hint>
  </>
);
