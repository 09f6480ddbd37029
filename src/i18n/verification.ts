/** Names and instructions for verifying outside accounts, which the server sends in Arabic. */
import { t, type TextKey } from './index';

/**
 * Holds text keys instead of finished texts, because the map below is built once, while `t` is
 * called anew each time a text is asked for. `metric_label`, `target_label` and `steps` must keep
 * these exact names: `verificationProviderCopy` uses its `field` argument to index this type.
 */
interface Provider {
  /**
   * Serves two lookups: `t` gets it for the shown name, and SERVER_WORDING gives the Arabic name
   * that a sent one is compared with. Without an entry there, a sent name other than the alias
   * stays as it came.
   */
  name: TextKey;
  /** Another Arabic name that the server may send. */
  alias?: string;
  /**
   * Where this is left out, as for `website`, the sent label is returned unchanged, even if COPY
   * knows its wording.
   */
  metric_label?: TextKey;
  target_label?: TextKey;
  /**
   * Only membership counts: each sent step is looked up by its own text, so the order here doesn't
   * affect what is shown.
   */
  steps: TextKey[];
}

/**
 * Keyed by the provider id that callers pass in. An entry takes effect only together with the
 * wording tables below: its name needs a line in SERVER_WORDING, its labels and steps need lines
 * in COPY. Without them the sent Arabic text is shown untranslated. An id that isn't listed is no
 * error; its texts pass through as sent.
 */
const PROVIDERS = new Map<string, Provider>([
  [
    'instagram',
    {
      name: 'server.verifyName.instagram',
      metric_label: 'server.verifyMetric.followers',
      target_label: 'server.verifyTarget.instagram',
      steps: [
        'server.verifySteps.instagramDm',
        'server.verifySteps.instagramBio',
        'server.verifySteps.instagramContent',
      ],
    },
  ],
  [
    'facebook_page',
    {
      name: 'server.verifyName.facebookPage',
      metric_label: 'server.verifyMetric.followers',
      steps: ['server.verifySteps.facebookPage'],
    },
  ],
  [
    'facebook_group',
    {
      name: 'server.verifyName.facebookGroup',
      alias: 'جروب Facebook',
      metric_label: 'server.verifyMetric.members',
      target_label: 'server.verifyTarget.facebookGroup',
      steps: ['server.verifySteps.facebookGroup'],
    },
  ],
  [
    'youtube',
    {
      name: 'server.verifyName.youtube',
      metric_label: 'server.verifyMetric.subscribers',
      target_label: 'server.verifyTarget.youtube',
      steps: ['server.verifySteps.youtubeBio', 'server.verifySteps.youtubeContent'],
    },
  ],
  [
    'snapchat',
    {
      name: 'server.verifyName.snapchat',
      metric_label: 'server.verifyMetric.followers',
      target_label: 'server.verifyTarget.snapchat',
      steps: ['server.verifySteps.snapchat'],
    },
  ],
  [
    'website',
    {
      name: 'server.verifyName.website',
      target_label: 'server.verifyTarget.website',
      steps: ['server.verifySteps.website'],
    },
  ],
  [
    'shopify',
    {
      name: 'server.verifyName.shopify',
      target_label: 'server.verifyTarget.shopify',
      steps: ['server.verifySteps.shopify'],
    },
  ],
  [
    'google_play',
    {
      name: 'server.verifyName.googlePlay',
      target_label: 'server.verifyTarget.googlePlay',
      steps: ['server.verifySteps.googlePlay'],
    },
  ],
  ['app_store', { name: 'server.verifyName.appStore', steps: ['server.verifySteps.appStore'] }],
  [
    'stripe',
    {
      name: 'server.verifyName.stripe',
      target_label: 'server.verifyTarget.stripe',
      steps: ['server.verifySteps.stripe'],
    },
  ],
]);

/** The server's wording of names and places, identical to our Arabic texts. */
const SERVER_WORDING: Partial<Record<TextKey, string>> = {
  'server.verifyLocation.instagramBio': 'وصف الحساب',
  'server.verifyLocation.instagramPost': 'وصف منشور',
  'server.verifyLocation.youtubeChannel': 'وصف القناة',
  'server.verifyLocation.youtubeVideoDescription': 'وصف فيديو',
  'server.verifyLocation.youtubeVideoTitle': 'عنوان فيديو',
  'server.verifyLocationGuide.instagramBio':
    'ضع الرمز في النبذة التعريفية لحسابك (Bio) واحفظه، ثم اضغط «تحقّق». سيصل الطلب إلى الإدارة. أبقِ الرمز حتى يُقبل الطلب.',
  'server.verifyLocationGuide.instagramPost':
    'أنشئ منشورًا في حسابك وضع الرمز في وصفه، ثم ألصق رابطه هنا. يجب أن تكون أنت من نشره، وألّا يكون منشورًا شاركه معك شخص آخر.',
  'server.verifyLocationGuide.youtubeChannel': 'ضع الرمز في وصف قناتك واحفظه ثم اضغط «تحقّق».',
  'server.verifyLocationGuide.youtubeVideoDescription':
    'ضع الرمز في وصف فيديو من قناتك، ثم ألصق رابط الفيديو هنا.',
  'server.verifyLocationGuide.youtubeVideoTitle':
    'ضع الرمز في عنوان فيديو من قناتك، ثم ألصق رابط الفيديو هنا.',
  'server.verifyName.appStore': 'تطبيق App Store',
  'server.verifyName.facebookGroup': 'مجموعة Facebook',
  'server.verifyName.facebookPage': 'صفحة Facebook',
  'server.verifyName.googlePlay': 'تطبيق Google Play',
  'server.verifyName.instagram': 'Instagram',
  'server.verifyName.shopify': 'متجر Shopify',
  'server.verifyName.snapchat': 'Snapchat',
  'server.verifyName.stripe': 'حساب Stripe',
  'server.verifyName.website': 'موقع إلكتروني',
  'server.verifyName.youtube': 'YouTube',
};

/** The server's wording, compared character for character. Our own Arabic texts may differ. */
const COPY = new Map<string, TextKey>([
  ['متابع', 'server.verifyMetric.followers'],
  ['عضو', 'server.verifyMetric.members'],
  ['مشترك', 'server.verifyMetric.subscribers'],
  ['يوزر Instagram', 'server.verifyTarget.instagram'],
  ['رابط الجروب', 'server.verifyTarget.facebookGroup'],
  ['يوزر القناة', 'server.verifyTarget.youtube'],
  ['يوزر Snapchat', 'server.verifyTarget.snapchat'],
  ['دومين الموقع', 'server.verifyTarget.website'],
  ['دومين المتجر', 'server.verifyTarget.shopify'],
  ['معرّف التطبيق', 'server.verifyTarget.googlePlay'],
  ['رابط دفع من حسابك', 'server.verifyTarget.stripe'],
  [
    'انسخ الكود، وابعته برسالة لحسابنا على Instagram من الحساب اللي بدك توثقه.',
    'server.verifySteps.instagramDm',
  ],
  [
    'اكتب يوزرك، وحط الكود مؤقتًا بوصف حسابك على Instagram، وبعدها اضغط تحقق.',
    'server.verifySteps.instagramBio',
  ],
  [
    'اكتب يوزر حسابك، وخد الكود، وحطه بالمكان اللي بتختاره. بعد التوثيق بتقدر تشيله.',
    'server.verifySteps.instagramContent',
  ],
  [
    'انسخ الكود، وابعته برسالة لصفحتنا من الصفحة اللي بدك توثقها.',
    'server.verifySteps.facebookPage',
  ],
  ['حط الكود بوصف الجروب، وابعت الرابط للمراجعة.', 'server.verifySteps.facebookGroup'],
  ['حط الكود مؤقتًا بوصف قناتك، وبعدها اضغط تحقق.', 'server.verifySteps.youtubeBio'],
  [
    'اكتب يوزر قناتك، وخد الكود، وحطه بالمكان اللي بتختاره. بعد التوثيق بتقدر تشيله.',
    'server.verifySteps.youtubeContent',
  ],
  ['حط الكود مؤقتًا ببروفايلك، وابعت اليوزر للمراجعة.', 'server.verifySteps.snapchat'],
  [
    'حط هذا السطر داخل head بالصفحة الرئيسية: <meta name="kelvor-verify" content="الكود">',
    'server.verifySteps.website',
  ],
  ['أنشئ صفحة بمتجرك رابطها kelvor-verify، وحط الكود بمحتواها.', 'server.verifySteps.shopify'],
  [
    'حط الكود مؤقتًا بأول وصف التطبيق على Google Play، وبعد ما ينشر التعديل اضغط تحقق.',
    'server.verifySteps.googlePlay',
  ],
  [
    'حط الكود مؤقتًا بوصف التطبيق على App Store، وبعد ما ينشر التعديل اضغط تحقق.',
    'server.verifySteps.appStore',
  ],
  ['اعمل رابط دفع حقيقي باسم الكود، وابعته للمراجعة.', 'server.verifySteps.stripe'],
]);

/**
 * The wording of both keys is in SERVER_WORDING, not in COPY as for a provider's labels and steps.
 * A new place needs both of its texts added there, or they stay as sent.
 */
const LOCATIONS = new Map<string, Record<'label' | 'instruction', TextKey>>([
  [
    'ig_bio',
    {
      label: 'server.verifyLocation.instagramBio',
      instruction: 'server.verifyLocationGuide.instagramBio',
    },
  ],
  [
    'ig_post',
    {
      label: 'server.verifyLocation.instagramPost',
      instruction: 'server.verifyLocationGuide.instagramPost',
    },
  ],
  [
    'yt_channel',
    {
      label: 'server.verifyLocation.youtubeChannel',
      instruction: 'server.verifyLocationGuide.youtubeChannel',
    },
  ],
  [
    'yt_video_title',
    {
      label: 'server.verifyLocation.youtubeVideoTitle',
      instruction: 'server.verifyLocationGuide.youtubeVideoTitle',
    },
  ],
  [
    'yt_video_desc',
    {
      label: 'server.verifyLocation.youtubeVideoDescription',
      instruction: 'server.verifyLocationGuide.youtubeVideoDescription',
    },
  ],
]);

/** A name that an administrator chose is shown as sent. */
export function verificationProviderName(id: string, sent?: string | null): string {
  const provider = PROVIDERS.get(id);
  // True if nothing was sent, or if what was sent is one of the two known Arabic names. For
  // `facebook_group`, both "جروب Facebook" (the alias) and "مجموعة Facebook" (SERVER_WORDING) lead
  // to the translated name, while "My group" doesn't match and is kept. An unknown id makes this
  // undefined, so `provider` is certain to be set wherever `ours` holds.
  const ours =
    provider && (!sent || sent === provider.alias || sent === SERVER_WORDING[provider.name]);
  // `||` rather than `??`, so that an empty name also falls back to the id.
  return ours ? t(provider.name) : sent || id;
}

/**
 * Goes from the text to its key, then checks that the key belongs to this provider and field.
 * "متابع" as the `metric_label` of `instagram` finds the followers key and is translated; the same
 * word sent for `website`, which has no metric, is returned as it is. Takes one text at a time, so
 * a list of steps needs a call for each.
 */
export function verificationProviderCopy(
  id: string,
  field: 'metric_label' | 'target_label' | 'steps',
  text: string,
): string {
  // A difference of one space or full stop finds nothing, and the text is then shown as sent.
  const key = COPY.get(text);
  // `flat` gives the three cases one shape: a label becomes a list of one key, `steps` loses its
  // outer list, and an unknown provider or absent label leaves `[undefined]`, which never includes
  // a found key.
  return key && [PROVIDERS.get(id)?.[field]].flat().includes(key) ? t(key) : text;
}

/**
 * Works the other way round from `verificationProviderCopy`: place and field give the key first,
 * and the text is translated only if it equals the wording stored for that key. `ig_bio` with
 * `label` and "وصف الحساب" is translated; an instruction that the server has reworded appears in
 * its new form, in the language it was sent in.
 */
export function verificationLocationCopy(
  location: string,
  field: 'label' | 'instruction',
  text: string,
): string {
  const key = LOCATIONS.get(location)?.[field];
  // A key without stored wording compares undefined with a string, which is never equal, so the
  // sent text stays.
  return key && SERVER_WORDING[key] === text ? t(key) : text;
}
