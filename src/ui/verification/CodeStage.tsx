/*
 * Shows the code of a running attempt, and below it what the platform's method calls for. With
 * "dm_code" the user sends the code in a message, so there is a way to the inbox and a sign of
 * waiting, but no button to check. The other methods get that button, with a field for a link if
 * the chosen place needs one. The link and the chosen place belong to the parent, which also
 * carries out the check.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { labelled } from '@/i18n/format';
import type { VerifyProviderRecord } from '@/lib/records';
import { copyOut } from '@/lib/share/links';
import { tryOpenPage } from '@/lib/share/open-page';
import { toast } from '@/lib/toast';
import { Button, Icon, LabelledInput, LeftToRight, Press, Txt } from '../kit';
import { radius, useTheme } from '../kit/look/theme';
import { inboxUrl } from './inbox-url';
import { chosenPlace } from './PlaceChooser';
import { platformName } from './platforms';

interface CodeStageProps {
  platform: VerifyProviderRecord;
  code: string;
  /**
   * May be a key that the platform lacks, or empty. The platform's first place then counts as
   * chosen.
   */
  placeKey: string;
  /** The address of the post or video with the code. */
  link: string;
  onLink: (link: string) => void;
  /**
   * Shows the check button as loading.
   */
  isBusy: boolean;
  onCheck: () => void;
}

/** Shows the code to put on the other platform, and the way to have it checked. */
export function CodeStage({ platform, code, ...rest }: CodeStageProps) {
  return (
    <>
      <CodeBox code={code} />
      {platform.method === 'dm_code' ? (
        <MessageAwaited platform={platform} />
      ) : (
        <Check platform={platform} {...rest} />
      )}
    </>
  );
}

/**
 * The whole box is one button that copies the code, and its label includes the code for screen
 * readers.
 */
function CodeBox({ code }: { code: string }) {
  const theme = useTheme();
  return (
    <Press
      accessibilityLabel={labelled(t('chatErgonomics.copy'), code)}
      onPress={() => void copyOut(code, t('verify.codeCopiedProvider'))}
      style={[styles.box, { backgroundColor: theme.surface, borderColor: theme.line }]}
    >
      <LeftToRight style={styles.code}>
        <Txt w="bold" size={24} center style={styles.letters}>
          {code}
        </Txt>
        <Icon name="copy" color={theme.accent} />
      </LeftToRight>
    </Press>
  );
}

/**
 * Reports a page that couldn't be opened, as the user would otherwise see no reaction to the
 * press.
 */
async function openInbox(url: string): Promise<void> {
  if (!(await tryOpenPage(url))) toast(t('verify.couldntOpenTheAppProvider'), 'err');
}

function MessageAwaited({ platform }: { platform: VerifyProviderRecord }) {
  const theme = useTheme();
  // Null if the inbox is empty or the platform is neither Instagram nor a Facebook one. The button
  // is then left out, but the text below still names the inbox.
  const url = inboxUrl(platform.id, platform.inbox);
  return (
    <>
      {url !== null && (
        <Button
          title={t('verify.openProvider', { name: platformName(platform) })}
          onPress={() => void openInbox(url)}
        />
      )}
      <View style={styles.awaited}>
        <ActivityIndicator color={theme.accent} />
        <Txt dim={2} style={styles.words}>
          {t('verify.waitingForYourMessageToProvider') + platform.inbox}
        </Txt>
      </View>
    </>
  );
}

/**
 * The code is left out because CodeBox already shows it for every method.
 */
type CheckProps = Omit<CodeStageProps, 'code'>;

function Check({ platform, placeKey, link, onLink, isBusy, onCheck }: CheckProps) {
  const { id, method, inbox } = platform;
  const place = chosenPlace(platform, placeKey);
  // False if the platform has no places at all. When true, the field appears and the check button
  // stays disabled while the link is blank, so a link of three spaces doesn't count.
  const needsLink = !!place?.needs_url;
  // Only "bio_code" offers a message as a second way, next to placing the code. For other methods
  // the null hides that button.
  const url = method === 'bio_code' ? inboxUrl(id, inbox) : null;
  return (
    <>
      {needsLink && (
        <LabelledInput
          ltr
          code
          keyboardType="url"
          inputMode="url"
          label={t(
            place.key.startsWith('ig_') ? 'verify.postLinkProvider' : 'verify.videoLinkProvider',
          )}
          placeholder={place.url_hint}
          maxLength={2_000}
          value={link}
          onChangeText={onLink}
        />
      )}
      <Button
        title={t(method === 'manual' ? 'earnings.submitForReviewEarnings' : 'verify.verify')}
        disabled={needsLink && link.trim() === ''}
        loading={isBusy}
        onPress={onCheck}
      />
      {url !== null && (
        <Button
          kind="secondary"
          title={t('verify.orSendItInAMessageToProvider', { inbox })}
          onPress={() => void openInbox(url)}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  box: { minHeight: 72, borderWidth: 1, borderRadius: radius.l, padding: 16 },
  code: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 12 },
  letters: { flexShrink: 1 },
  awaited: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 12 },
  words: { flexShrink: 1 },
});
