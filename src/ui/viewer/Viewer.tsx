/*
 * Shows a chat's pictures and videos page by page over a black backdrop, with header, caption,
 * arrows, menu and forwarding around them. The list of pages is fixed on opening, while access to
 * a page is worked out on each render from the store's current chat and messages. The index of the
 * front page decides the title, the actions, the header and which page is active. The shared value
 * `y` links the page views to the presence hook, whose styles go to backdrop, pages and chrome.
 * Keys and arrow buttons turn pages through the pager's ref, and the pager answers through
 * `onPage`.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { useSharedValue } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isRTL } from '@/i18n';
import { useStore } from '@/lib/store';
import { announce } from '@/platform/announce';
import { isDesktop } from '@/platform/desktop';
import { comeToFront } from '@/platform/front';
import { mediaName } from '../common/media-name';
import { pressedPicture, type ViewerParams } from '../common/open-viewer';
import { ForwardSheet } from '../forwarding/ForwardSheet';
import {
  DialogHost,
  PopMenu,
  ToastHost,
  useFocusPlace,
  useLightStatusBar,
  usePageTitle,
  useScreenFocus,
} from '../kit';
import { ProtectionGate } from '../message/ProtectionGate';
import { Caption } from './Caption';
import { PageArrows } from './PageArrows';
import { Pager, type PagerHandle } from './Pager';
import { mediaAccess, type ViewerPage, viewerPages } from './pages';
import { PageView } from './PageView';
import { placeOver } from './photo-hand';
import { useFrontPage } from './use-front-page';
import { usePresence } from './use-presence';
import { ViewerHeader } from './ViewerHeader';

/** The photos and videos of a chat on the whole screen, or a single one. */
export function Viewer({ params }: { params: ViewerParams }) {
  useLightStatusBar();
  const { width, height } = useWindowDimensions();
  const { bottom, top } = useSafeAreaInsets();
  const chatId = params.chat ?? '';
  const chat = useStore(({ chats }) => chats[chatId]);
  const messages = useStore(({ msgs }) => msgs[chatId]);
  const myId = useStore(({ me }) => me?.id);

  // Computed once. Messages that arrive or vanish later don't add, remove or shift pages, so
  // `first` and `index` stay valid positions in `pages`.
  const [{ pages, first }] = useState(() => viewerPages(params, messages));
  // Read once, because the next press on a picture replaces the stored place. It is undefined if
  // no picture was measured; if the media lacks a size, `placeOver` uses that of the pressed
  // picture.
  const [from] = useState(() => {
    const picture = pressedPicture();
    return picture
      ? placeOver(picture, pages[first]?.m?.media ?? {}, { width, height })
      : undefined;
  });
  const [index, setIndex] = useState(first);
  const [chrome, setChrome] = useState(true);
  /** Key of the page whose photo blocks the paging. */
  const [lockKey, setLockKey] = useState<string | null>(null);
  // Ids of messages deleted from here. The pages of a chat use the message id as their key, which
  // is why `accessTo` can look up a page's key in this list.
  const [deleted, setDeleted] = useState<readonly string[]>([]);
  // One value for both, so the menu and the forwarding sheet can't be open together.
  const [above, setAbove] = useState<'menu' | 'forwarding' | null>(null);
  const y = useSharedValue(0);
  // The pressed picture's place fits only the page that opened first, so it stops counting once
  // the user has turned to another page, and it isn't used for a video.
  const presence = usePresence(y, !!from && index === first && !pages[first]?.video);
  const { close } = presence;

  const accessTo = (page: ViewerPage) => {
    // Access is refused as soon as a page's message is deleted here, whatever the store still
    // holds. The message is cleared too, so that nothing of it remains in header or caption.
    const access = mediaAccess(page, { params, chat, messages, myId });
    return deleted.includes(page.key) ? { ...access, allowed: false, message: null } : access;
  };
  // There is always a page: `viewerPages` falls back to a single one if the requested message
  // isn't among those loaded.
  const page = pages[index]!;
  const access = accessTo(page);
  // Null if the user may not see the page, so title, caption, header and forwarding get no details
  // of it.
  const { message } = access;
  const name = mediaName(page.video, message);
  usePageTitle(name);
  const { items, mayForward } = useFrontPage({
    page,
    access,
    params,
    chat,
    myId,
    // A deleted page keeps its place and only loses its access, so the other positions don't move.
    // A single page leaves nothing to turn to, so the viewer closes.
    onDeleted: (id) => {
      setDeleted((before) => [...before, id]);
      if (pages.length === 1) close();
    },
  });

  const pager = useRef<PagerHandle>(null);
  const screen = useFocusPlace();
  const isInFront = useScreenFocus();
  // As an effect event, this reads the latest `isInFront` and `close`, although the effect below
  // registers its listener only once. It returns whether the key was used; behind another screen
  // it uses none.
  const onKey = useEffectEvent((key: string) => {
    if (!isInFront) return false;
    // The arrow keys name a side of the screen, not a direction in the list. From right to left
    // the next page is on the left, so ArrowRight turns by -1 and ArrowLeft by 1.
    if (key === 'Escape') close();
    else if (key === 'ArrowRight') pager.current?.turn(isRTL ? -1 : 1);
    else if (key === 'ArrowLeft') pager.current?.turn(isRTL ? 1 : -1);
    else return false;
    return true;
  });
  // What `comeToFront` returns becomes the effect's cleanup.
  useEffect(() => comeToFront(screen.current, { onKey: (key) => onKey(key) }), [screen]);

  return (
    <ProtectionGate chatId={chatId} video={page.video}>
      <View
        ref={screen}
        role="dialog"
        accessibilityLabel={name}
        accessibilityViewIsModal
        onAccessibilityEscape={close}
        style={styles.screen}
      >
        <Animated.View style={[StyleSheet.absoluteFill, styles.black, presence.backdrop]} />
        {chrome && (
          <>
            {!!message?.text && (
              <Caption
                message={message}
                bottom={bottom}
                isOverControls={page.video && !isDesktop}
                style={presence.chrome}
              />
            )}
            <ViewerHeader
              message={message}
              current={index}
              total={pages.length}
              onClose={close}
              style={presence.chrome}
              onForward={mayForward ? () => setAbove('forwarding') : undefined}
              onMenu={items.length > 0 ? () => setAbove('menu') : undefined}
            />
            <PageArrows
              current={index}
              total={pages.length}
              turn={(by) => pager.current?.turn(by)}
              style={presence.chrome}
            />
          </>
        )}
        <Animated.View style={[StyleSheet.absoluteFill, styles.pages, presence.pages]}>
          <Pager
            ref={pager}
            keys={pages.map(({ key }) => key)}
            current={index}
            onPage={(next) => {
              // `page` and `name` still belong to the page being left, as the new index only
              // counts from the next render. The announcement therefore looks up its page by
              // `next`.
              const shown = pages[next]!;
              setIndex(next);
              announce(mediaName(shown.video, accessTo(shown).message));
            }}
            isLocked={lockKey === page.key}
            size={{ width, height }}
            draw={(place) => (
              <PageView
                page={pages[place]!}
                access={accessTo(pages[place]!)}
                active={place === index}
                size={{ width, height }}
                chrome={chrome}
                y={y}
                from={place === first ? from : undefined}
                presence={presence.presence}
                onTap={() => !presence.isNew() && setChrome(!chrome)}
                onClose={presence.leave}
                setPagingLocked={(key, isHeld) =>
                  setLockKey((before) => (isHeld ? key : before === key ? null : before))
                }
              />
            )}
          />
        </Animated.View>
        <PopMenu
          open={above === 'menu'}
          onClose={() => setAbove(null)}
          items={items}
          top={top + 52}
        />
        <ForwardSheet
          m={above === 'forwarding' ? message : null}
          fromId={chatId}
          onClose={() => setAbove(null)}
        />
        <ToastHost />
        <DialogHost />
      </View>
    </ProtectionGate>
  );
}

/**
 * The negative layers put the pages behind the header and the backdrop behind the pages, whatever
 * their order in the tree.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, outlineWidth: 0 },
  /** Drawn below the header, which precedes them for screen readers. */
  pages: { zIndex: -1 },
  black: { zIndex: -2, backgroundColor: '#000' },
});
