/*
 * Shows the form for adding lessons by link, either one with its title and description or a pasted
 * list. What is typed, the mode and the preview live in `useLinkLessons`; the fields here display
 * those values and send changes back. The user asks for a preview first, and saving is offered
 * only with its rows. The course is loaded separately, for the right to manage it and its known
 * sections.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { CommunityPage } from '../../common/CommunityPage';
import {
  Button,
  Empty,
  Input,
  SafeKeyboardScrollView,
  Steps,
  Txt,
  useFailureNotice,
  useLoad,
} from '../../kit';
import { radius } from '../../kit/look/theme';
import { SectionField } from '../manage/SectionField';
import { sectionsOf } from '../manage/sections';
import { loadCourse } from '../progress';
import { LONGEST_ABOUT, LONGEST_TITLE } from './link-rows';
import { LinkPreview } from './LinkPreview';
import { SupportedLinks } from './SupportedLinks';
import { useLinkLessons } from './use-link-lessons';

/** Adds lessons with videos on other sites: a single one, or a pasted list. */
export const LinkLessons = ({ id }: { id: string }) => (
  <CommunityPage id={id} title={t('course.links.add')}>
    {() => <Form key={id} chatId={id} />}
  </CommunityPage>
);

/**
 * The caller keys it by the community's id, so another community starts with an empty form instead
 * of the text typed for the last one.
 */
function Form({ chatId }: { chatId: string }) {
  const { loaded } = useLoad(chatId, () => loadCourse(chatId));
  // Null both while loading and after a failure. The form can be filled in either way, just
  // without known sections to choose from.
  const course = loaded.kind === 'ready' ? loaded.value : null;
  const form = useLinkLessons(chatId);
  // `isBusy` covers the preview as well as saving, and locks the fields during both. Which one
  // shows as running depends on `preview`: without rows the preview button spins, and with rows
  // `LinkPreview` is told that it is saving.
  const { typed, write, isList, choose, preview, isBusy, look, save } = form;
  useFailureNotice(loaded);
  // Refuses only once the course has loaded and says no, so a manager doesn't see the lock flash
  // up first. It stands after the hooks because they must run in the same order in every render.
  if (course && !course.can_manage) return <Empty icon="lock" title={t('api.admin_only')} />;
  // The mode swaps just the upper fields. The section, the preview and the list of supported sites
  // serve both modes.
  return (
    <SafeKeyboardScrollView contentContainerStyle={styles.form}>
      <View style={styles.modes}>
        <Steps
          evenly
          values={[false, true]}
          value={isList}
          onChange={choose}
          accessibilityLabel={t('course.links.add')}
          label={(list) => t(list ? 'course.links.pasteList' : 'course.links.single')}
          disabled={isBusy}
        />
      </View>
      {isList ? (
        <>
          <Txt dim={2}>{t('course.links.listHelp')}</Txt>
          <Input
            code
            multiline
            keyboardType="default"
            value={typed.list}
            onChangeText={(list) => write({ list })}
            accessibilityLabel={t('course.links.pasteList')}
            placeholder={t('course.links.listExample')}
            editable={!isBusy}
            style={styles.list}
          />
        </>
      ) : (
        <>
          <Input
            ltr
            code
            keyboardType="url"
            value={typed.source_url}
            onChangeText={(link) => write({ source_url: link })}
            placeholder={t('course.links.url')}
            editable={!isBusy}
          />
          <Input
            value={typed.title}
            onChangeText={(title) => write({ title })}
            placeholder={t('course.edit.lessonTitleLid')}
            maxLength={LONGEST_TITLE}
            editable={!isBusy}
          />
          <Input
            multiline
            value={typed.about}
            onChangeText={(about) => write({ about })}
            placeholder={t('course.links.description')}
            maxLength={LONGEST_ABOUT}
            editable={!isBusy}
            style={styles.about}
          />
        </>
      )}
      <SectionField
        value={typed.section}
        onChange={(section) => write({ section })}
        known={course && sectionsOf(course)}
        disabled={isBusy}
      />
      <Button
        kind="secondary"
        title={t('course.links.preview')}
        loading={isBusy && !preview}
        disabled={isBusy}
        onPress={look}
      />
      {preview && <LinkPreview rows={preview} isSaving={isBusy} onSave={save} />}
      <SupportedLinks />
    </SafeKeyboardScrollView>
  );
}

/**
 * `overflow` clips the mode switch to its rounded corners. `textAlignVertical` matters on Android,
 * where text in a tall field would otherwise start in the middle.
 */
const styles = StyleSheet.create({
  form: { gap: 12, paddingHorizontal: 16, paddingTop: 16 },
  modes: { borderRadius: radius.l, overflow: 'hidden' },
  list: { minHeight: 160, textAlignVertical: 'top' },
  about: { minHeight: 92, textAlignVertical: 'top' },
});
