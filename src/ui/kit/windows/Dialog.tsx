import { useEffect, useId, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { create } from 'zustand';
import { direction, t } from '@/i18n';
import { getToken } from '@/lib/api';
import { errText } from '@/lib/error-texts';
import { atSignOut } from '@/lib/store/session/session-memory';
import { toast } from '@/lib/toast';
import { steadyNow } from '@/platform/time';
import { Button } from '../buttons/Button';
import { useTheme } from '../look/theme';
import { useWindowFocus } from '../screen/interruption';
import { Txt } from '../text/Txt';
import { leave } from './leaving-windows';
import { FADE_MS, Outside, Overlay } from './Overlay';

export interface DialogAction {
  text: string;
  style?: 'cancel' | 'destructive';
  onPress?: () => unknown;
}

interface DialogRequest {
  title: string;
  message?: string;
  actions: readonly DialogAction[];
  askedAt: number;
  answer: (index: number | null) => void;
}

interface Host {
  id: string;
  /** False while another screen lies above it. */
  isInFront: boolean;
}

/** The first request is shown, the others wait. */
const useDialogs = create<{ requests: readonly DialogRequest[]; hosts: readonly Host[] }>()(() => ({
  requests: [],
  hosts: [],
}));

/** The host that draws the dialog: the last one in front or, if all are covered, the last one. */
const drawingHost = (hosts: readonly Host[]) =>
  (hosts.findLast(({ isInFront }) => isInFront) ?? hosts.at(-1))?.id;

// Questions end with their session, so that the next account doesn't see them.
atSignOut(() => {
  const { requests } = useDialogs.getState();
  useDialogs.setState({ requests: [] });
  requests.forEach(({ answer: settle }) => settle(null));
});

/**
 * Shows a dialog once all earlier ones are closed. Returns the index of the pressed action, after
 * running its `onPress`. Returns null if the dialog was dismissed.
 */
export async function showDialog(
  title: string,
  message?: string,
  actions: readonly DialogAction[] = [{ text: t('dialog.ok') }],
): Promise<number | null> {
  const index = await new Promise<number | null>((answer) => {
    useDialogs.setState(({ requests }) => ({
      requests: [...requests, { title, message, actions, askedAt: steadyNow(), answer }],
    }));
  });
  if (index === null) return null;
  const session = getToken();
  try {
    await actions[index]?.onPress?.();
  } catch (error) {
    // The action may have ended the session, such as by deleting the account.
    if (getToken() === session) toast(errText(error), 'err');
  }
  return index;
}

/** Asks for a confirmation. Returns true if the user agrees. */
export async function askFirst(
  title: string,
  message: string | undefined,
  action: DialogAction,
  wayOut = t('common.cancel'),
): Promise<boolean> {
  const answer = await showDialog(title, message, [{ text: wayOut, style: 'cancel' }, action]);
  return answer === 1;
}

/**
 * A dialog that follows another one at once ignores presses for a moment: they may be the second
 * tap of a double tap, and nobody has read it yet.
 */
const FOLLOWS_MS = 100;
const UNREAD_MS = 400;
let answeredAt = -Infinity;

function answer(request: DialogRequest, index: number | null): void {
  const { requests } = useDialogs.getState();
  if (requests[0] !== request) return;
  const follows = request.askedAt < answeredAt + FOLLOWS_MS;
  if (follows && steadyNow() < answeredAt + UNREAD_MS) return;
  answeredAt = steadyNow();
  useDialogs.setState({ requests: requests.slice(1) });
  request.answer(index);
}

const KINDS = { destructive: 'danger', cancel: 'secondary' } as const;

/** Draws the dialogs. The root needs one, and so does every window that covers the root. */
export function DialogHost() {
  const id = useId();
  useEffect(() => {
    useDialogs.setState(({ hosts }) => ({ hosts: [...hosts, { id, isInFront: true }] }));
    return () =>
      useDialogs.setState(({ hosts }) => ({ hosts: hosts.filter((host) => host.id !== id) }));
  }, [id]);
  const isInFront = useWindowFocus();
  useEffect(() => {
    useDialogs.setState(({ hosts }) => ({
      hosts: hosts.map((host) => (host.id === id ? { id, isInFront } : host)),
    }));
  }, [id, isInFront]);
  const request = useDialogs(({ requests, hosts }) =>
    drawingHost(hosts) === id ? requests[0] : undefined,
  );
  // Keeps the last dialog while its window fades out.
  const [shown, setShown] = useState<DialogRequest>();
  if (request && request !== shown) setShown(request);
  const isLeaving = !request;
  const fades = isLeaving && shown !== undefined;
  useEffect(() => {
    if (!fades) return undefined;
    const end = () => setShown(undefined);
    const left = leave({ end });
    const timer = setTimeout(end, FADE_MS);
    return () => {
      left();
      clearTimeout(timer);
    };
  }, [fades]);
  return shown ? <Dialog request={shown} isLeaving={isLeaving} /> : null;
}

function Dialog({ request, isLeaving }: { request: DialogRequest; isLeaving: boolean }) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const { title, message, actions } = request;
  const dismiss = () => answer(request, null);
  return (
    <Overlay fades label={title} isLeaving={isLeaving} onRequestClose={dismiss}>
      <Outside onPress={dismiss} color={theme.overlay} />
      <View
        style={[styles.place, { paddingTop: insets.top + 16, paddingBottom: insets.bottom + 16 }]}
      >
        <View
          accessibilityViewIsModal={!isLeaving}
          onAccessibilityEscape={dismiss}
          style={[styles.panel, { backgroundColor: theme.surface, borderColor: theme.line }]}
        >
          <ScrollView bounces={false} style={styles.body} contentContainerStyle={styles.texts}>
            <Txt w="bold" size={21} accessibilityRole="header" style={styles.words}>
              {title}
            </Txt>
            {message ? (
              <Txt dim={2} style={styles.words}>
                {message}
              </Txt>
            ) : null}
          </ScrollView>
          <View style={styles.actions}>
            {actions.map((action, index) => (
              <Button
                key={`${index} ${action.text}`}
                small
                title={action.text}
                kind={action.style ? KINDS[action.style] : 'primary'}
                onPress={() => answer(request, index)}
              />
            ))}
          </View>
        </View>
      </View>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  // Keeps the direction of a sentence that begins with a name in another script.
  words: { writingDirection: direction },
  place: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 20,
    pointerEvents: 'box-none',
  },
  panel: {
    width: '100%',
    maxWidth: 400,
    maxHeight: '100%',
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: 20,
    padding: 18,
    gap: 16,
  },
  body: { flexGrow: 0, flexShrink: 1 },
  texts: { gap: 8 },
  actions: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: 8 },
});
