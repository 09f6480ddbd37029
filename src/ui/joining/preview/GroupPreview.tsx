/*
 * Shows a community to someone who isn't in it, with its description, the ways to get in, and
 * links to the brand or academy behind it. The preview is loaded once per community and passed
 * down, and the joining logic changes that loaded value through onChange instead of keeping a
 * copy. Adding an email address happens in a sheet above the page, and success there leads
 * straight into the community.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { chatTitle } from '@/i18n/server';
import { isolateLtr } from '@/i18n/text';
import { isChatId } from '@/lib/discovery';
import { errText } from '@/lib/error-texts';
import { ChatPicture } from '../../chat-row';
import { CommunityTitle } from '../../common/CommunityTitle';
import { InfoDescription } from '../../common/InfoDescription';
import { openPage } from '../../common/open-page';
import {
  Button,
  columns,
  Empty,
  Failure,
  Header,
  RiseIn,
  SafeKeyboardScrollView,
  Screen,
  SettingsLoadState,
  useFailureNotice,
  usePageTitle,
} from '../../kit';
import { EmailSheet } from './EmailSheet';
import { useJoining } from './use-joining';
import { type CommunityPreview, usePreview } from './use-preview';
import { WayIn } from './WayIn';

/** A community as non-members see it. */
export const GroupPreview = ({ id }: { id: string }) =>
  isChatId(id) ? (
    <GroupDetails key={id} id={id} />
  ) : (
    <Screen>
      <Header />
      <Empty icon="alert" title={t('private.unavailableChat')} />
    </Screen>
  );

/**
 * Is mounted with the id as its key, so moving to another community starts afresh and no open
 * sheet or joining state carries over.
 */
function GroupDetails({ id }: { id: string }) {
  const { loaded, reload, show } = usePreview(id);
  useFailureNotice(loaded);
  return (
    <Screen>
      <Header />
      {loaded.kind === 'ready' ? (
        <Preview preview={loaded.value} onChange={show} />
      ) : loaded.kind === 'failed' ? (
        <Failure
          title={t('private.unavailableChat')}
          reason={errText(loaded.error)}
          retry={reload}
        />
      ) : (
        <SettingsLoadState retry={reload} />
      )}
    </Screen>
  );
}

interface PreviewProps {
  preview: CommunityPreview;
  /**
   * Takes a function from the current preview to the next, so a change builds on what is loaded at
   * that moment, not on the value of an earlier render.
   */
  onChange: (change: (preview: CommunityPreview) => CommunityPreview) => void;
}

function Preview({ preview, onChange }: PreviewProps) {
  const { chat, academy } = preview;
  // Kept here because two parts need it: the sheet opens by it, and useJoining has to know that an
  // address is being added.
  const [isAdding, setIsAdding] = useState(false);
  const joining = useJoining({ preview, isAdding, onChange });
  const stopAdding = () => setIsAdding(false);
  usePageTitle(chatTitle(chat));
  const isNamed = !!chat.handle && chat.visibility !== 'private';
  return (
    <SafeKeyboardScrollView contentContainerStyle={[columns.panel, styles.page]}>
      <RiseIn style={styles.head}>
        <ChatPicture chat={chat} size={96} />
        <CommunityTitle isOnly chat={chat} academy={academy} />
      </RiseIn>
      <RiseIn style={styles.rest}>
        <InfoDescription
          key={chat.about}
          about={chat.about}
          link={isNamed ? isolateLtr(`@${chat.handle}`) : undefined}
        />
        <WayIn preview={preview} joining={joining} onAddEmail={() => setIsAdding(true)} />
        {chat.brand && <PageButton screen="brand" {...chat.brand} />}
        {academy && <PageButton screen="academy" {...academy} />}
      </RiseIn>
      <EmailSheet
        open={isAdding}
        chatId={chat.id}
        onClose={stopAdding}
        onMember={() => {
          // The sheet is closed before entering, so that its window doesn't stay open over the
          // community.
          stopAdding();
          joining.enter();
        }}
      />
    </SafeKeyboardScrollView>
  );
}

interface PageButtonProps {
  /**
   * Doubles as the target for openPage. The name and handle are spread in from the brand or
   * academy record, so both records must carry these two fields.
   */
  screen: 'brand' | 'academy';
  name: string;
  handle: string;
}

/** Opens the page of the company or academy that runs the community. */
const PageButton = ({ screen, name, handle }: PageButtonProps) => (
  <Button
    kind="ghost"
    title={t('group.pageId', { name })}
    onPress={() => openPage(screen, { name, handle })}
  />
);

const styles = StyleSheet.create({
  page: { gap: 16, paddingHorizontal: 16, paddingTop: 24 },
  head: { alignItems: 'center', gap: 6 },
  rest: { gap: 16 },
});
