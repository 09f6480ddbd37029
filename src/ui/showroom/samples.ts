/** Texts as people write them, in the language of the interface, and some that are hard to lay out. */
import { isRTL } from '@/i18n';

/**
 * Picks once, while this module loads, so the texts keep the direction that was set then. The
 * single type parameter makes both versions share a type: a pair of strings gives a string, and
 * the two lists of `chips` give a list of strings.
 */
const inLanguage = <Text>(english: Text, arabic: Text): Text => (isRTL ? arabic : english);

/**
 * Both versions should say the same at a similar length, since the long entries are there to test
 * wrapping and cutting off. `typed` also serves as a person's name in the sample chats.
 */
export const say = {
  save: inLanguage('Save changes', 'حفظ التغييرات'),
  cancel: inLanguage('Cancel', 'إلغاء'),
  remove: inLanguage('Delete', 'حذف'),
  more: inLanguage('Show more', 'عرض المزيد'),
  longAction: inLanguage(
    'Send the invitation to everybody in the community again',
    'إرسال الدعوة مرة أخرى إلى جميع أعضاء المجتمع بلا استثناء',
  ),
  title: inLanguage('Notifications', 'الإشعارات'),
  longTitle: inLanguage(
    'Members of the photography club who joined this summer',
    'أعضاء نادي التصوير الذين انضموا إلينا هذا الصيف من كل المدن',
  ),
  sub: inLanguage(
    'Sounds, previews and who may interrupt you',
    'الأصوات والمعاينات ومن يحق له أن يقاطعك',
  ),
  value: inLanguage('Every day', 'كل يوم'),
  hint: inLanguage(
    'People you mute can still write to you. You will see it the next time you open the chat.',
    'من تكتم صوته يستطيع أن يكتب إليك، وسترى ما كتبه عندما تفتح المحادثة في المرة القادمة.',
  ),
  placeholder: inLanguage('Your name', 'اسمك'),
  typed: inLanguage('Layla Haddad', 'ليلى حداد'),
  message: inLanguage(
    'The messages will disappear for all members and can’t be restored.',
    'ستختفي الرسائل عند جميع الأعضاء ولا يمكن استعادتها.',
  ),
  question: inLanguage('Delete this group?', 'حذف هذه المجموعة؟'),
  saved: inLanguage('Your changes are saved', 'تم حفظ تغييراتك'),
  failed: inLanguage(
    'No connection. Check your network and try again.',
    'لا يوجد اتصال. تحقق من الشبكة ثم حاول مرة أخرى.',
  ),
  chips: inLanguage(
    ['All', 'Unread', 'Communities', 'Courses', 'Family', 'Work', 'Photography'],
    ['الكل', 'غير المقروءة', 'المجتمعات', 'الدورات', 'العائلة', 'العمل', 'التصوير'],
  ),
};

/**
 * These don't pass through `inLanguage`, so Arabic also turns up in an English interface and the
 * other way round. `withAddress` puts Latin addresses and Arabic digits into one right-to-left
 * sentence.
 */
export const hard = {
  arabicTitle: 'مجتمع المصورين الهواة في بلاد الشام وشمال أفريقيا والخليج',
  englishTitle: 'Amateur photographers of the Mediterranean and beyond',
  mixedTitle: 'نادي Lightroom للمبتدئين والمحترفين في دبي وأبوظبي',
  withAddress: 'اكتب إلى layla@example.org أو زر example.org/club قبل يوم ٢٥.',
  arabicDigits: 'الموعد ٢٠٢٥/٠٦/١٢ الساعة ٩:٣٠',
};
