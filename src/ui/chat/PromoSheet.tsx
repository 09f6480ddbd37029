import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { commaList } from '@/i18n/format';
import { chatTitle } from '@/i18n/server';
import { path } from '@/lib/api';
import { ask } from '@/lib/ask';
import { isProtectedChat } from '@/lib/private-messages';
import type { ChatRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { useTheme } from '@/ui/theme';
import { Avatar, Icon, Input, ListTitle, Press, Sheet, toast, Txt, useChange } from '../kit';

interface PromoSheetProps {
  open: boolean;
  /** Where the advertisement is to stand. */
  chatId: string;
  onClose: () => void;
}

const LONGEST_TEXT = 300;

/** Advertises another community in a chat. */
export function PromoSheet({ open, chatId, onClose }: PromoSheetProps) {
  const chats = useStore((state) => state.chats);
  const [text, setText] = useState('');
  const [sending, setSending] = useState<string | null>(null);
  const [isSending, change] = useChange();

  const send = (target: string) => {
    const post = () => {
      setSending(target);
      const body = { chat: target, text: text.trim() || undefined };
      return ask('POST', path`/chats/${chatId}/promo`, body);
    };
    const done = () => {
      setText('');
      onClose();
      toast(t('chat.adSentId'));
    };
    void change(post, { done });
  };

  const targets = open ? promoTargets(Object.values(chats), chatId) : [];
  return (
    <Sheet
      open={open}
      onClose={onClose}
      keyboardAware
      accessibilityLabel={t('chat.promoteAnotherCommunityId')}
    >
      <View style={styles.head}>
        <Txt w="bold" size={17} accessibilityRole="header">
          {t('chat.promoteAnotherCommunityId')}
        </Txt>
        <Txt size={13} dim={2}>
          {t('chat.membersSeeACardLabeledAdWithId')}
        </Txt>
        <Input
          value={text}
          onChangeText={setText}
          placeholder={t('chat.adTextOptionalId')}
          maxLength={LONGEST_TEXT}
        />
      </View>
      {targets.map((chat) => (
        <Target
          key={chat.id}
          chat={chat}
          disabled={isSending}
          isBusy={isSending && sending === chat.id}
          onPress={() => send(chat.id)}
        />
      ))}
      {targets.length === 0 && (
        <Txt dim={2} style={styles.head}>
          {t('chat.theresNoOtherCommunityToPromoteId')}
        </Txt>
      )}
    </Sheet>
  );
}

interface TargetProps {
  chat: ChatRecord;
  disabled: boolean;
  isBusy: boolean;
  onPress: () => void;
}

function Target({ chat, disabled, isBusy, onPress }: TargetProps) {
  const theme = useTheme();
  const title = chatTitle(chat);
  const part = t(
    chat.role === 'owner'
      ? 'chat.youreTheOwnerId'
      : chat.role === 'admin'
        ? 'chat.youreAnAdminId'
        : 'chat.publicCommunityId',
  );
  return (
    <Press
      accessibilityLabel={commaList([title, part])}
      dim={false}
      disabled={disabled}
      accessibilityState={{ busy: isBusy }}
      onPress={onPress}
      style={styles.target}
    >
      <Avatar uri={chat.avatar} name={title} seed={chat.id} size={40} />
      <View style={styles.texts}>
        <ListTitle size={16}>{title}</ListTitle>
        <Txt size={12.5} dim={2} numberOfLines={1}>
          {part}
        </Txt>
      </View>
      <Icon name={isBusy ? 'clock' : 'megaphone'} color={isBusy ? theme.ink3 : theme.accent} />
    </Press>
  );
}

/** What can be advertised: the user's own communities first, then the latest. */
export function promoTargets(chats: readonly ChatRecord[], chatId: string): ChatRecord[] {
  const isOwn = ({ role }: ChatRecord) => role === 'owner';
  return chats
    .filter(
      (chat) =>
        chat.id !== chatId &&
        chat.kind !== 'saved' &&
        chat.kind !== 'dm' &&
        !isProtectedChat(chat, chat.id) &&
        (isOwn(chat) || chat.role === 'admin' || chat.visibility !== 'private'),
    )
    .sort((a, b) =>
      isOwn(a) === isOwn(b) ? (b.last_at ?? 0) - (a.last_at ?? 0) : isOwn(a) ? -1 : 1,
    );
}

const styles = StyleSheet.create({
  head: { paddingHorizontal: 20, paddingVertical: 8, gap: 8 },
  target: {
    minHeight: 58,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 20,
    paddingVertical: 8,
  },
  texts: { flex: 1, minWidth: 0 },
});
