/*
 * Shows how much storage the app uses on this device, lets the user clear it or limit it, and
 * offers switches that save data and battery. The sizes are measured when the page loads and again
 * after clearing. Choosing a new limit needs no new measurement, as the sheet reports the bytes
 * that are left. The limit is also held in state here, so the row and the sheet show the same
 * value.
 */
import { useState } from 'react';
import { t } from '@/i18n';
import { fileSize } from '@/i18n/format';
import { getViewedMediaLimit } from '@/lib/media-cache';
import { toast } from '@/lib/toast';
import { canKeepMedia } from '@/platform/kept-media';
import { Header, Hint, Row, SafeScrollView, Screen, Section, showDialog, useLoad } from '../../kit';
import { PrefSwitch } from '../PrefSwitch';
import { clearStorage, measureStorage } from './device-storage';
import { limitText, MediaLimitSheet } from './MediaLimitSheet';

/** The storage used on this device, and settings that save data and battery. */
export function DataAndStorage() {
  return (
    <Screen>
      <Header title={t('settings.dataAndStorageSettings')} />
      <SafeScrollView>
        <Storage />
        <Hint>{t('settings.messagesAreStoredOnThisDeviceSoData')}</Hint>
        <Section title={t('settings.saveToGalleryData')}>
          <PrefSwitch
            pref="autoSave"
            title={t('settings.autoSavePhotosIOpenData')}
            sub={t('settings.photosYouOpenAtFullSizeAreData')}
          />
        </Section>
        <Section title={t('settings.batteryAndDataSaverData')}>
          <PrefSwitch
            pref="autoplayGif"
            title={t('settings.autoplayGifsAndStickersData')}
            sub={t('settings.whenOffTapAGifOrStickerData')}
          />
          <PrefSwitch
            pref="reduceMotion"
            title={t('settings.reduceMotionData')}
            sub={t('settings.turnOffAnimationsWhenMessagesAndMenusData')}
          />
        </Section>
        <Hint>{t('settings.chatsShowPhotoThumbnailsFullSizePhotosData')}</Hint>
      </SafeScrollView>
    </Screen>
  );
}

/**
 * Three cases: an unknown size shows "…", 0 shows a word, and anything else a formatted size.
 * Undefined has to be tested apart from 0, or a size not yet measured would be shown as empty.
 */
const sizeText = (bytes: number | undefined) =>
  bytes === undefined ? '…' : bytes === 0 ? t('settings.emptyData') : fileSize(bytes);

function Storage() {
  const { loaded, reload, show } = useLoad('storage', measureStorage);
  // Undefined while measuring and also if that failed, so the rows keep their place and show "…".
  const sizes = loaded.kind === 'ready' ? loaded.value : undefined;
  // The function is passed and not called, so React reads the limit once, on the first render.
  // Later changes must therefore be put into this state by the callbacks of the sheet.
  const [limit, setLimit] = useState(getViewedMediaLimit);
  const [isChoosing, setIsChoosing] = useState(false);

  const clear = async () => {
    try {
      await clearStorage();
      toast(t('settings.cacheClearedData'));
    } catch {
      toast(t('settings.couldntDeleteSomeFilesData'), 'err');
    }
    // Runs after a failure too, since some files may be gone by then and the old sizes would no
    // longer hold.
    reload();
  };
  // `clear` catches its own errors and reports them in a toast, so the dialog never sees a failure
  // from it.
  const askToClear = () =>
    showDialog(
      t('settings.clearCacheData'),
      t('settings.downloadedPhotosAndFilesAreRemovedFromData'),
      [
        { text: t('admin.chat.cancelId'), style: 'cancel' },
        { text: t('chat.clearId'), style: 'destructive', onPress: clear },
      ],
    );

  // `canKeepMedia` hides the rows and the hint about viewed media, but the size of shared files
  // and the clear button stay. The sheet is always in the tree and is opened by `isChoosing`.
  return (
    <>
      <Section title={t('settings.storageOnThisDeviceData')}>
        {/* In the page, only the browser keeps media, and it doesn't tell their size. */}
        {canKeepMedia && (
          <>
            <Row icon="image" title={t('media.viewedCache')} value={sizeText(sizes?.viewed)} />
            <Row
              icon="folder"
              title={t('media.cacheLimit')}
              value={limitText(limit)}
              onPress={() => setIsChoosing(true)}
            />
          </>
        )}
        <Row
          icon="folder"
          title={t('settings.filesDownloadedToShareOrSaveData')}
          value={sizeText(sizes?.shared)}
        />
        <Row
          danger
          icon="trash"
          chevron={false}
          title={t('settings.clearCachedFilesAndPhotosData')}
          onPress={() => void askToClear()}
        />
      </Section>
      {canKeepMedia && <Hint>{t('media.cacheDescription')}</Hint>}
      <MediaLimitSheet
        open={isChoosing}
        limit={limit}
        onClose={() => setIsChoosing(false)}
        onLimit={(next, viewed) => {
          setLimit(next);
          // Replaces one size and keeps the other. If 30 MB of viewed media remain after lowering
          // the limit, that row changes at once and the size of shared files stays as measured.
          show((old) => ({ ...old, viewed }));
          // Closes the sheet on success only. After a failure it stays open, and the limit is read
          // again, so that the row shows the one in force.
          setIsChoosing(false);
        }}
        onFailure={() => setLimit(getViewedMediaLimit())}
      />
    </>
  );
}
