/*
 * Lets those who may edit a community's info choose whether members can react with everything,
 * with a selected set or not at all. The form stores the user's changes as an edit, not as a
 * finished policy. One function applies that edit twice: to the chat at hand for display, and to
 * the newest chat when saving. A successful save clears the edit, unless it has changed in the
 * meantime.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { getOfficialEmoji, reactionKey } from '@/lib/emoji';
import type { ChatRecord, ReactionPolicy } from '@/lib/records';
import { newestChat, saveChatSettings } from '@/lib/store';
import { toast } from '@/lib/toast';
import { CommunityPage } from '../../common/CommunityPage';
import { Button, Hint, RowChoice, SafeScrollView, Section, useChange } from '../../kit';
import { SwitchLine } from '../../kit/choices/SwitchLine';
import { ReactionGlyph } from '../../message/rich-text';

/** Which reactions the members of a community may give. */
export const ReactionsPolicy = ({ id }: { id: string }) => (
  <CommunityPage id={id} title={t('chat.audit.reactionsId')} may={({ canEditInfo }) => canEditInfo}>
    {(chat) => <PolicyForm chat={chat} />}
  </CommunityPage>
);

/**
 * The first row also serves as the fallback for the hint, so it should stay the mode that applies
 * when a chat has no policy.
 */
const MODES: readonly (readonly [ReactionPolicy['mode'], title: TextKey, hint: TextKey])[] = [
  ['all', 'chat.reactions.allReactionsId', 'chat.reactions.membersCanReactWithAnyEmojiIncludingId'],
  [
    'some',
    'chat.reactions.selectedReactionsId',
    'chat.reactions.membersCanUseOnlyTheReactionsYouId',
  ],
  ['none', 'chat.reactions.noReactionsId', 'chat.reactions.noOneCanReactToMessagesId'],
];

/** "\uFE0F" selects the emoji heart instead of the text symbol. */
const COMMON: readonly (readonly [key: string, name: TextKey])[] = [
  ['\u2764\uFE0F', 'chat.reactions.redHeart'],
  ['👍', 'chat.reactions.thumbsUpId'],
  ['👎', 'chat.reactions.thumbsDownId'],
  ['🔥', 'chat.reactions.fireId'],
  ['🥰', 'chat.reactions.faceWithHeartsId'],
  ['👏', 'chat.reactions.applauseId'],
  ['😁', 'chat.reactions.grinId'],
  ['😂', 'chat.reactions.laughterId'],
  ['😮', 'chat.reactions.surpriseId'],
  ['😢', 'chat.reactions.sadnessId'],
  ['🙏', 'chat.reactions.thanksId'],
  ['🎉', 'chat.reactions.celebrationId'],
  ['💯', 'chat.reactions.oneHundredPercentId'],
  ['🤝', 'chat.reactions.agreementId'],
  ['👀', 'chat.reactions.watchingId'],
  ['🤔', 'chat.reactions.thinkingId'],
  ['🚀', 'chat.reactions.rocketId'],
  ['💰', 'chat.reactions.profitId'],
  ['📈', 'chat.reactions.uptrendId'],
  ['📉', 'chat.reactions.downtrendId'],
  ['✅', 'chat.reactions.correctId'],
  ['❌', 'chat.reactions.incorrectId'],
];

/**
 * Stands in for a missing or empty list, so someone who first turns to selected reactions starts
 * with five switched on.
 */
const FIRST_CHOICE = ['\u2764\uFE0F', '👍', '🔥', '👏', '😁'];

/** The user's edits, applied to the newest settings, which another admin may have changed. */
interface Edit {
  /**
   * Missing until the user picks a mode, which lets the chat's own mode show through.
   */
  mode?: ReactionPolicy['mode'];
  /** The switched reactions, in the order of switching. */
  keys: ReadonlyMap<string, boolean>;
}
/**
 * One shared object for "nothing edited". Edits replace it with new objects and maps and must
 * never change it in place.
 */
const UNTOUCHED: Edit = { keys: new Map() };

/**
 * Merges an edit into a policy without changing either. A missing policy counts as "all" with the
 * first choices. With 👍 and 🔥 allowed, 🔥 switched off and 🎉 switched on, the result is 👍, 🎉.
 */
function afterEdit(policy: ReactionPolicy | undefined, { mode, keys }: Edit): ReactionPolicy {
  const chosen = policy?.allowed ?? [];
  const held = chosen.length > 0 ? chosen : FIRST_CHOICE;
  // Keys that are already held are left out, as they would otherwise appear twice.
  const added = [...keys.keys()].filter((key) => keys.get(key) && !held.includes(key));
  // Held reactions keep their order and new ones follow. Comparing with false matters: a key that
  // was never switched gives undefined and has to stay.
  const allowed = [...held.filter((key) => keys.get(key) !== false), ...added];
  return { mode: mode ?? policy?.mode ?? 'all', allowed };
}

function PolicyForm({ chat }: { chat: ChatRecord }) {
  const [edit, setEdit] = useState(UNTOUCHED);
  const { mode, allowed } = afterEdit(chat.reactions, edit);
  const [isSaving, change] = useChange();
  const allow = (key: string, isAllowed: boolean) =>
    setEdit((now) => {
      // The key is taken out before it is added again, because a Map keeps the old position of a
      // key that is set twice. Switching A on, B on, then A off and on leaves B before A.
      const others = [...now.keys].filter(([one]) => one !== key);
      return { ...now, keys: new Map([...others, [key, isAllowed]]) };
    });
  // Builds the body at saving time from the newest chat. Only the user's own switches are applied,
  // so reactions another admin added in the meantime stay allowed.
  const edited = async () => {
    const newest = await newestChat(chat); // another admin may have changed it
    const { mode: reactions_mode, allowed: reactions_allowed } = afterEdit(newest.reactions, edit);
    return { reactions_mode, reactions_allowed };
  };
  const save = () => {
    // An empty selection matters in "some" alone; the other modes may be saved with no reactions
    // on the list. The check uses the values on screen, before anything is sent.
    if (mode === 'some' && allowed.length === 0)
      toast(t('chat.reactions.selectAtLeastOneReactionId'), 'err');
    else
      void change(() => saveChatSettings(chat.id, edited), {
        done: () => {
          // Each edit makes a new object, so being the same object proves nothing was touched
          // since the press. Otherwise the whole edit stays; applying its switches a second time
          // gives the same result.
          setEdit((now) => (now === edit ? UNTOUCHED : now)); // more may have been edited
          toast(t('chat.reactions.savedId'));
        },
      });
  };
  // Shared by both sections. The key given to the switch is the one looked up in allowed, so it
  // must have exactly the stored form.
  const row = (key: string, name: string) => (
    <SwitchLine
      key={key}
      sign={<ReactionGlyph k={key} size={22} />}
      title={name}
      isOn={allowed.includes(key)}
      onChange={(isOn) => allow(key, isOn)}
    />
  );
  const [, , hint] = MODES.find(([one]) => one === mode) ?? MODES[0]!;
  return (
    <SafeScrollView>
      <Section title={t('chat.reactions.availableReactionsId')}>
        <RowChoice
          label={t('chat.reactions.availableReactionsId')}
          options={MODES.map(([value, title]) => ({ value, title: t(title) }))}
          value={mode}
          onChange={(next) => setEdit((now) => ({ ...now, mode: next }))}
        />
      </Section>
      <Hint>{t(hint)}</Hint>
      {mode === 'some' && (
        <>
          <Section title={t('chat.reactions.kelvorEmojiId')}>
            {getOfficialEmoji().map(({ id, name }) => row(reactionKey(id), name))}
          </Section>
          <Section title={t('chat.reactions.allowOnlyTheseId')}>
            {COMMON.map(([key, name]) => row(key, t(name)))}
          </Section>
        </>
      )}
      <Button
        title={t('academy.manage.saveId')}
        loading={isSaving}
        onPress={save}
        style={styles.save}
      />
    </SafeScrollView>
  );
}

const styles = StyleSheet.create({
  save: { margin: 16, marginTop: 24 },
});
