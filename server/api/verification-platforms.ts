/*
 * Lists the platforms on which a user can prove ownership of an outside account, with the texts
 * shown along the way. Two small builders, place and platform, fill in what an entry leaves out,
 * so each entry states only what sets it apart. The list holds the starting values; settings such
 * as enabled sit beside the texts in the same objects.
 */
import type {
  PlatformSettings,
  VerifyLocationRecord,
  VerifyProviderRecord,
} from '../../src/lib/records';

/**
 * Whether a link is needed follows from the hint: ig_post has an example link and so asks for one,
 * while ig_bio has none and doesn't.
 */
const place = (
  key: string,
  label: string,
  instruction: string,
  url_hint = '',
): VerifyLocationRecord => ({ key, label, instruction, needs_url: url_hint !== '', url_hint });

/**
 * Giving this hint also makes both video places require a link.
 */
const VIDEO = 'https://www.youtube.com/watch?v=…';

/** A platform's settings, and what users get of them. */
export interface Platform
  extends VerifyProviderRecord, Omit<PlatformSettings, 'locations' | 'available'> {
  /**
   * Platforms that are switched off aren't listed for users, and no verification can be started on
   * them.
   */
  enabled: boolean;
  /** Where the server can look for a code. Users are offered only `locations`. */
  available: readonly VerifyLocationRecord[];
}

/**
 * The order of the fields matters: those above the spread are defaults that an entry can override,
 * while those below it are fixed. A target is required when the entry labels one, as instagram
 * does and facebook_page doesn't. Locations serve twice: as the places offered and as all that are
 * available.
 */
const platform = (
  id: string,
  name: string,
  method: VerifyProviderRecord['method'],
  steps: string,
  more: Partial<VerifyProviderRecord> = {},
): Platform => ({
  id,
  name,
  method,
  steps,
  inbox: '',
  needs_target: more.target_label !== undefined,
  target_label: '',
  target_hint: '',
  metric_label: '',
  locations: [],
  ...more,
  enabled: true,
  available: more.locations ?? [],
  extractor: '',
  target_kind: 'text',
  target_pattern: '',
  url_template: '',
});

/** The platforms on which accounts can be verified, with the real server's texts. */
export const PLATFORMS: readonly Platform[] = [
  platform(
    'instagram',
    'Instagram',
    'bio_code',
    'اكتب يوزر حسابك، وخد الكود، وحطه بالمكان اللي بتختاره. بعد التوثيق بتقدر تشيله.',
    {
      inbox: 'kelvor_app',
      target_label: 'يوزر Instagram',
      target_hint: 'username',
      metric_label: 'متابع',
      locations: [
        place(
          'ig_bio',
          'وصف الحساب',
          'ضع الرمز في النبذة التعريفية لحسابك (Bio) واحفظه، ثم اضغط «تحقّق». سيصل الطلب إلى الإدارة. أبقِ الرمز حتى يُقبل الطلب.',
        ),
        place(
          'ig_post',
          'وصف منشور',
          'أنشئ منشورًا في حسابك وضع الرمز في وصفه، ثم ألصق رابطه هنا. يجب أن تكون أنت من نشره، وألّا يكون منشورًا شاركه معك شخص آخر.',
          'https://www.instagram.com/p/…',
        ),
      ],
    },
  ),
  platform(
    'facebook_page',
    'صفحة Facebook',
    'dm_code',
    'انسخ الكود، وابعته برسالة لصفحتنا من الصفحة اللي بدك توثقها.',
    { inbox: 'kelvor_app', metric_label: 'متابع' },
  ),
  platform(
    'youtube',
    'YouTube',
    'bio_code',
    'اكتب يوزر قناتك، وخد الكود، وحطه بالمكان اللي بتختاره. بعد التوثيق بتقدر تشيله.',
    {
      target_label: 'يوزر القناة',
      target_hint: '@channel',
      metric_label: 'مشترك',
      locations: [
        place('yt_channel', 'وصف القناة', 'ضع الرمز في وصف قناتك واحفظه ثم اضغط «تحقّق».'),
        place(
          'yt_video_title',
          'عنوان فيديو',
          'ضع الرمز في عنوان فيديو من قناتك، ثم ألصق رابط الفيديو هنا.',
          VIDEO,
        ),
        place(
          'yt_video_desc',
          'وصف فيديو',
          'ضع الرمز في وصف فيديو من قناتك، ثم ألصق رابط الفيديو هنا.',
          VIDEO,
        ),
      ],
    },
  ),
  platform(
    'website',
    'موقع إلكتروني',
    'page_code',
    'حط هذا السطر داخل head بالصفحة الرئيسية: <meta name="kelvor-verify" content="الكود">',
    { target_label: 'دومين الموقع', target_hint: 'example.com' },
  ),
  platform('snapchat', 'Snapchat', 'manual', 'حط الكود مؤقتًا ببروفايلك، وابعت اليوزر للمراجعة.', {
    target_label: 'يوزر Snapchat',
    target_hint: 'username',
    metric_label: 'متابع',
  }),
];
