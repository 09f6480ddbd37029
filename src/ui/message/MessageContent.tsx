/*
 * Chooses the component for a message's content from the `view` that the caller has worked out,
 * and passes it the fields it needs from the message and its media. Pictures and videos receive
 * the media touch handler themselves, while most other views are wrapped in a View that carries
 * the `touch` props. A message without media gets an empty object, so the branches supply their
 * own fallbacks for missing fields.
 */
import type { ReactNode } from 'react';
import { useWindowDimensions, View, type ViewProps } from 'react-native';
import { t } from '@/i18n';
import { mediaUrl } from '@/lib/media';
import type { MessageRecord } from '@/lib/records';
import { mediaName } from '../common/media-name';
import { PollCard } from '../polls/PollCard';
import { SignalCard } from '../signals/SignalCard';
import type { OnMediaTouch } from './BubbleMediaTap';
import { FileMedia } from './FileMedia';
import { GifMedia } from './GifMedia';
import { ImageMedia } from './ImageMedia';
import { LessonCard } from './LessonCard';
import { mediaAddress, type MessageView } from './message-parts';
import { PromoCard } from './PromoCard';
import { VideoInPreparation, VideoMedia } from './VideoMedia';
import { VoiceMedia } from './VoiceMedia';

interface MessageContentProps {
  view: MessageView;
  m: MessageRecord;
  chatId: string;
  mine: boolean;
  isProtected: boolean;
  /**
   * Affects files alone: they are then opened by their media key and marked as `browserOnly`.
   */
  isLocked: boolean;
  /** A temporary copy beside the message: it doesn't animate or load anything. */
  isCopy: boolean;
  ink: string;
  /** Of pictures. */
  radius: number;
  onMediaTouch?: OnMediaTouch;
  /** Touch props for content that can be pressed. */
  touch: ViewProps;
}

/** What a message shows besides its text. Keys reset a view when its row shows another message. */
export function MessageContent(props: MessageContentProps) {
  const { view, m, chatId, mine, isProtected, isLocked, isCopy } = props;
  const { ink, radius, touch, onMediaTouch } = props;
  const window = useWindowDimensions();
  const media = m.media ?? {};
  const uri = mediaAddress(m) ?? '';
  const thumb = media.tkey ? mediaUrl(media.tkey) : undefined;
  const size = { w: media.w, h: media.h };
  // A plain function, not a component. A component declared here would be a new type on each
  // render, and React would remount its content, losing for example the state of a voice message.
  const control = (content: ReactNode) => <View {...touch}>{content}</View>;

  // There is no default branch: a view without a case returns undefined, for which React draws
  // nothing.
  switch (view) {
    case 'image':
      // A message with a local file gets no thumbnail, even if the media has a key for one.
      return (
        <ImageMedia
          key={m.id}
          uri={uri}
          thumb={m.local_uri ? undefined : thumb}
          protectedContent={isProtected}
          {...size}
          pending={m.status === 'pending'}
          chatId={chatId}
          seq={m.seq}
          radius={radius}
          label={mediaName(m.kind === 'video', m)}
          onMediaTouch={onMediaTouch}
          retryTouch={touch}
        />
      );
    case 'video':
      // The thumbnail from the media record comes first, and the one made locally serves only
      // until there is such a key. The label follows the message's kind, not the chosen view.
      return (
        <VideoMedia
          key={m.id}
          uri={uri}
          poster={thumb ?? m.local_thumb}
          protectedContent={isProtected}
          {...size}
          dur={media.duration}
          chatId={chatId}
          seq={m.seq}
          radius={radius}
          label={mediaName(m.kind === 'video', m)}
          onMediaTouch={onMediaTouch}
        />
      );
    case 'video in preparation':
      return <VideoInPreparation ink={ink} />;
    case 'voice':
      return control(
        <VoiceMedia
          key={m.id}
          uri={uri}
          protectedContent={isProtected}
          waveform={media.waveform}
          dur={media.duration}
          mine={mine}
        />,
      );
    case 'file':
      // A locked file without a key still falls back to the usual address. The name uses `||`, so
      // an empty name gets the translated label too.
      return control(
        <FileMedia
          uri={isLocked && media.key ? mediaUrl(media.key) : uri}
          name={media.name || t('admin.chat.fileId')}
          size={media.size}
          mine={mine}
          protectedContent={isProtected}
          browserOnly={isLocked}
        />,
      );
    case 'gif':
      // Takes the address straight from the media record, not from `mediaAddress` as the views
      // above do.
      return control(
        <GifMedia
          key={m.id}
          uri={media.url ?? ''}
          protectedContent={isProtected}
          {...size}
          sticker={m.kind === 'sticker'}
        />,
      );
    case 'lesson':
      // The width is 70% of the window, up to 270: a window of 360 gives 252, while 400 would give
      // 280 and is held at 270.
      return control(
        <LessonCard
          lessonId={media.lesson_id ?? ''}
          chatId={chatId}
          at={media.t ?? 0}
          title={media.title ?? ''}
          question={!!media.question}
          mine={mine}
          width={Math.min(270, Math.round(0.7 * window.width))}
          protectedContent={isProtected}
        />,
      );
    case 'promo':
      return control(<PromoCard md={media} mine={mine} />);
    case 'poll':
      // The poll is the one view here that is told whether it is a copy.
      return control(<PollCard key={m.id} chatId={chatId} m={m} mine={mine} isCopy={isCopy} />);
    case 'signal':
      return m.signal && control(<SignalCard s={m.signal} chatId={chatId} mine={mine} />);
  }
}
