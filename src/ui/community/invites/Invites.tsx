/*
 * Shows a community's invite links to people who may run team tools: the first active link on top,
 * then the other links, then the revoked ones under a heading. The loaded page feeds the cards. A
 * card's menu button stores its invite, and the menu drawn from it offers the QR code and
 * revoking. New links are set up in a sheet whose form is kept here, so closing the sheet doesn't
 * lose what was typed. After a successful change the list is loaded again instead of being patched
 * locally.
 */
import { useState } from 'react';
import { type GestureResponderEvent, StyleSheet, useWindowDimensions } from 'react-native';
import { t } from '@/i18n';
import { carryOut } from '@/lib/carry-out';
import type { InviteRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { copyText } from '@/platform/clipboard';
import { useCommunityRights } from '../../common/community-rights';
import { CommunityPage } from '../../common/CommunityPage';
import { openQr } from '../../common/open-qr';
import {
  askFirst,
  HeaderAction,
  PopMenu,
  Row,
  RowGuard,
  SafeScrollView,
  Section,
  ScreenAwaited,
  Txt,
  useChange,
  useChanges,
  useLoad,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { createInvite, loadInvites } from './invite-calls';
import { inviteName } from './invite-words';
import { InviteCard } from './InviteCard';
import { FIRST_FORM, type InviteForm } from './new-invite';
import { NewInvite } from './NewInvite';

/** The space that a menu needs below its button. */
const MENU_HEIGHT = 150;

/** A community's invite links, for its team. */
export function Invites({ id }: { id: string }) {
  const theme = useTheme();
  // Missing rights count as no permission: the load then gets null as its key instead of the id,
  // and the sheet below is kept shut.
  const isAllowed = useCommunityRights(id)?.canRunTeamTools === true;
  const { loaded, reload } = useLoad(isAllowed ? id : null, () => loadInvites(id));
  const page = loaded.kind === 'ready' ? loaded.value : undefined;
  const [isOpen, setIsOpen] = useState(false);
  const [form, setForm] = useState(FIRST_FORM);
  // Merges into the latest form, not the one of this render, so two edits in quick succession
  // don't undo each other.
  const edit = (changed: Partial<InviteForm>) => setForm((now) => ({ ...now, ...changed }));

  const [isCreating, change] = useChange();
  const create = () =>
    change(() => createInvite(id, form), {
      inDoubt: () => setIsOpen(false),
      // A null url still counts as created: only the copying is skipped. `stays` is asked after
      // the copying, since the user may have left in the meantime.
      done: (url, stays) => {
        // If the link can't be copied, the list still shows it.
        if (url !== null)
          copyText(url).then(
            () => stays() && toast(t('chat.invites.linkCreatedAndCopiedId')),
            () => undefined,
          );
        setIsOpen(false);
        // Only the name and the person belong to a single link. The limit, the validity and the
        // approval switch stay as chosen for the next one.
        edit({ label: '', email: '' });
        reload();
      },
    });

  // Changes are tracked by invite id, so revoking one link marks only its own card as busy.
  const [changing, changeOne] = useChanges();
  // Sends nothing unless the user confirms. The card moves to the revoked group only when the
  // reload has brought the new state.
  const revoke = async (invite: InviteRecord) => {
    const title = t('chat.invites.revokeLinkId');
    const isSure = await askFirst(
      title,
      t('chat.invites.onceRevokedTheLinkCanNoLongerId'),
      { text: title, style: 'destructive' },
      t('admin.backDevices'),
    );
    if (!isSure) return;
    await changeOne(
      invite.id,
      () => carryOut('DELETE /chats/:id/invites/:invite', { id, invite: invite.id }),
      {
        done: reload,
      },
    );
  };

  const { height } = useWindowDimensions();
  const [menu, setMenu] = useState<{ invite: InviteRecord; top?: number }>();
  // The menu opens at the height of the press, but stays at least MENU_HEIGHT above the window's
  // lower edge: in a window 800 high, a press at 700 gives 650. A `pageY` of 0 or less isn't used
  // as a position, and `top` stays undefined.
  const openMenu = (invite: InviteRecord, { nativeEvent: { pageY } }: GestureResponderEvent) =>
    setMenu({ invite, top: pageY > 0 ? Math.min(pageY, height - MENU_HEIGHT) : undefined });

  const openForm = () => setIsOpen(true);
  const first = page?.invites.find(({ state }) => state === 'active');
  // Expired and full links land here, as do further active ones. Comparing by identity works
  // because `first` comes from the same array, and so each invite is in exactly one of the three
  // groups.
  const others = page?.invites.filter((one) => one !== first && one.state !== 'revoked') ?? [];
  const revoked = page?.invites.filter(({ state }) => state === 'revoked') ?? [];
  // Draws the cards of all three groups. They get the time of the request rather than the present.
  // The 0 is never drawn, since cards appear only when there is a page.
  const card = (invite: InviteRecord) => (
    <RowGuard key={invite.id} of={invite}>
      <InviteCard
        invite={invite}
        loadedAt={page?.at ?? 0}
        isBusy={changing.has(invite.id)}
        onMenu={openMenu}
      />
    </RowGuard>
  );

  // The sheet also depends on `isAllowed`, so losing the right hides it even while `isOpen` is
  // still true.
  return (
    <>
      <CommunityPage
        id={id}
        title={t('chat.info.inviteLinksId')}
        may={({ canRunTeamTools }) => canRunTeamTools}
        action={<HeaderAction title={t('chat.invites.newLinkId')} onPress={openForm} />}
      >
        {() =>
          page ? (
            <SafeScrollView>
              <Txt size={13.5} dim={2} style={styles.intro}>
                {t('chat.invites.createALinkAndSetHowManyId')}
              </Txt>
              {first && card(first)}
              <Section>
                <Row
                  icon="plus"
                  tint={theme.accent}
                  title={t('chat.invites.createALinkId')}
                  chevron={false}
                  onPress={openForm}
                />
              </Section>
              {others.map(card)}
              {revoked.length > 0 && (
                <Txt w="bold" size={13} dim={3} accessibilityRole="header" style={styles.heading}>
                  {t('chatErgonomics.revokedLinks')}
                </Txt>
              )}
              {revoked.map(card)}
            </SafeScrollView>
          ) : (
            <ScreenAwaited loaded={loaded} retry={reload} />
          )
        }
      </CommunityPage>
      <NewInvite
        open={isOpen && isAllowed}
        form={form}
        isCreating={isCreating}
        onEdit={edit}
        onClose={() => setIsOpen(false)}
        onCreate={() => void create()}
      />
      {menu && (
        <PopMenu
          open
          isInColumn
          top={menu.top}
          onClose={() => setMenu(undefined)}
          items={[
            {
              title: t('chat.paid.qrCodeId'),
              icon: 'qr',
              onPress: () => openQr({ url: menu.invite.url, title: inviteName(menu.invite) }),
            },
            {
              title: t('chat.invites.revokeLinkId'),
              icon: 'trash',
              danger: true,
              onPress: () => void revoke(menu.invite),
            },
          ]}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  intro: { marginHorizontal: 18, marginTop: 16 },
  heading: { marginHorizontal: 18, marginTop: 22 },
});
