import type { ExpoConfig } from 'expo/config';
import { AndroidConfig, withAndroidManifest, withMainActivity } from 'expo/config-plugins';
import brand from './brand.json';

const {
  EXPO_PUBLIC_SITE_URL: site = 'https://kelvor.example',
  EXPO_PUBLIC_BUILD_NUMBER: buildNumber = '1',
  EXPO_PUBLIC_UPDATES_URL: updatesUrl,
  /** "android-play" for the store, "android-direct" for the download on the public site. */
  EXPO_PUBLIC_UPDATE_CHANNEL: updateChannel = 'android-play',
  /** The app runs only updates that are signed with this certificate. */
  EXPO_PUBLIC_UPDATES_CERTIFICATE: updatesCertificate,
  EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID: googleClient,
} = process.env;

if (updatesUrl && !updatesCertificate) {
  throw new Error('EXPO_PUBLIC_UPDATES_URL needs EXPO_PUBLIC_UPDATES_CERTIFICATE');
}

/** Links of the public site that open in the app. */
const linkPaths = ['/@', '/c/', '/u/', '/join/', '/i/'];

const uses = (
  photos: string,
  saving: string,
  camera: string,
  microphone: string,
  bluetooth: string,
) => ({
  NSPhotoLibraryUsageDescription: photos,
  NSPhotoLibraryAddUsageDescription: saving,
  NSCameraUsageDescription: camera,
  NSMicrophoneUsageDescription: microphone,
  NSBluetoothAlwaysUsageDescription: bluetooth,
});
const inEnglish = uses(
  'Choose photos and videos to send.',
  'Save photos and videos from chats.',
  'Take photos to send.',
  'Record voice messages and talk in calls.',
  'Talk in calls with wireless headphones.',
);

const config: ExpoConfig = {
  name: brand.name,
  slug: brand.slug,
  version: '1.0.0',
  scheme: brand.slug,
  orientation: 'portrait',
  userInterfaceStyle: 'automatic',
  icon: brand.logo,
  backgroundColor: brand.colors.bg,
  runtimeVersion: { policy: 'fingerprint' },
  updates: updatesUrl
    ? {
        url: updatesUrl,
        requestHeaders: { 'expo-channel-name': updateChannel },
        codeSigningCertificate: updatesCertificate,
        codeSigningMetadata: { keyid: 'main', alg: 'rsa-v1_5-sha256' },
        checkAutomatically: 'ON_ERROR_RECOVERY', // the app checks by itself while it is idle
      }
    : { enabled: false },
  ios: {
    bundleIdentifier: brand.package,
    buildNumber,
    supportsTablet: true,
    usesAppleSignIn: true,
    associatedDomains: [`applinks:${new URL(site).host}`],
    infoPlist: {
      ITSAppUsesNonExemptEncryption: false,
      // The meetings' library could ask for Bluetooth: the App Store requires a reason.
      NSBluetoothAlwaysUsageDescription: inEnglish.NSBluetoothAlwaysUsageDescription,
      // The app is portrait; only a lesson's video in full screen is landscape.
      UISupportedInterfaceOrientations: [
        'UIInterfaceOrientationPortrait',
        'UIInterfaceOrientationLandscapeLeft',
        'UIInterfaceOrientationLandscapeRight',
      ],
      UIBackgroundModes: ['audio'], // keeps calls going while the user is in another app
    },
  },
  android: {
    package: brand.package,
    versionCode: Number(buildNumber),
    // Launchers crop the icon to their own shape and may tint it.
    adaptiveIcon: {
      foregroundImage: './assets/icon-front.png',
      monochromeImage: './assets/icon-front.png',
      backgroundColor: brand.colors.accent,
    },
    // Libraries request these for what the app doesn't do: draw over other apps, share the screen,
    // find nearby devices, detect screenshots.
    blockedPermissions: [
      'android.permission.SYSTEM_ALERT_WINDOW',
      'android.permission.READ_MEDIA_IMAGES',
      'android.permission.FOREGROUND_SERVICE_CAMERA',
      'android.permission.FOREGROUND_SERVICE_MEDIA_PROJECTION',
      'android.permission.MICROPHONE',
      'android.permission.CAPTURE_VIDEO_OUTPUT',
      'android.permission.ACCESS_FINE_LOCATION',
    ],
    allowBackup: false, // a restored copy would hold another phone's session
    intentFilters: [
      {
        action: 'VIEW',
        autoVerify: true,
        category: ['BROWSABLE', 'DEFAULT'],
        data: linkPaths.map((pathPrefix) => ({
          scheme: 'https',
          host: new URL(site).host,
          pathPrefix,
        })),
      },
    ],
  },
  web: { bundler: 'metro', output: 'single', favicon: brand.logo, name: brand.name },
  locales: {
    ar: {
      ios: uses(
        'اختيار الصور والفيديوهات لإرسالها.',
        'حفظ الصور والفيديوهات من المحادثات.',
        'التقاط الصور لإرسالها.',
        'تسجيل الرسائل الصوتية والتحدث في المكالمات.',
        'التحدث في المكالمات بسماعات لاسلكية.',
      ),
    },
    fr: {
      ios: uses(
        'Choisir des photos et des vidéos à envoyer.',
        'Enregistrer les photos et vidéos des discussions.',
        'Prendre des photos à envoyer.',
        'Enregistrer des messages vocaux et parler pendant les appels.',
        'Parler pendant les appels avec un casque sans fil.',
      ),
    },
    es: {
      ios: uses(
        'Elegir fotos y videos para enviar.',
        'Guardar fotos y videos de los chats.',
        'Hacer fotos para enviar.',
        'Grabar mensajes de voz y hablar en las llamadas.',
        'Hablar en las llamadas con auriculares inalámbricos.',
      ),
    },
  },
  plugins: [
    // iOS 27 and later end apps without scene support at launch.
    ['expo-build-properties', { ios: { enableSceneSupport: true } }],
    ['expo-router', { sitemap: false }],
    [
      'expo-splash-screen',
      {
        image: './assets/splash.png',
        imageWidth: 120,
        backgroundColor: brand.colors.bg,
        dark: { image: './assets/splash.png', backgroundColor: brand.colors.bgDark },
      },
    ],
    'expo-sqlite',
    ['expo-secure-store', { faceIDPermission: false }],
    ['expo-localization', { supportedLocales: ['en', 'ar', 'fr', 'es'] }],
    'expo-font',
    'expo-image',
    'expo-system-ui',
    ['expo-screen-orientation', { initialOrientation: 'PORTRAIT_UP' }],
    [
      'expo-notifications',
      {
        icon: './assets/notification.png', // Android shows only its outline
        color: brand.colors.accent,
        defaultChannel: 'messages', // for notifications that name no channel
        mode: 'production',
      },
    ],
    [
      'expo-image-picker',
      {
        photosPermission: inEnglish.NSPhotoLibraryUsageDescription,
        cameraPermission: inEnglish.NSCameraUsageDescription,
        microphonePermission: inEnglish.NSMicrophoneUsageDescription,
      },
    ],
    [
      'expo-media-library',
      {
        photosPermission: inEnglish.NSPhotoLibraryUsageDescription,
        savePhotosPermission: inEnglish.NSPhotoLibraryAddUsageDescription,
        granularPermissions: [],
      },
    ],
    'expo-document-picker',
    [
      '@cloudflare/realtimekit-react-native',
      {
        microphonePermission: inEnglish.NSMicrophoneUsageDescription,
        cameraPermission: inEnglish.NSCameraUsageDescription,
        libraryPermission: inEnglish.NSPhotoLibraryUsageDescription,
      },
    ],
    [
      '@cloudflare/react-native-webrtc',
      {
        microphonePermission: inEnglish.NSMicrophoneUsageDescription,
        cameraPermission: inEnglish.NSCameraUsageDescription,
      },
    ],
    'expo-apple-authentication',
    ...(googleClient
      ? [
          [
            '@react-native-google-signin/google-signin',
            { iosUrlScheme: googleClient.split('.').reverse().join('.') },
          ] as [string, object],
        ]
      : []),
  ],
  // No `supportsRTL` in `extra`: expo-localization would reset the app's direction at each start.
  experiments: { typedRoutes: true, reactCompiler: true },
};

/** Lifts a library's camera requirement: the store would hide the app from devices without one. */
const withCameraOrWithout = (app: ExpoConfig): ExpoConfig =>
  withAndroidManifest(app, ({ modResults, ...rest }) => {
    const { manifest } = AndroidConfig.Manifest.ensureToolsAvailable(modResults);
    const camera = {
      'android:name': 'android.hardware.camera',
      'android:required': 'false',
      'tools:replace': 'android:required',
    } as const;
    manifest['uses-feature'] = [...(manifest['uses-feature'] ?? []), { $: camera }];
    return { ...rest, modResults };
  });

/** Without this, Android restarts the app when the text size changes. The app adapts by itself. */
const withTextSize = (app: ExpoConfig): ExpoConfig =>
  withAndroidManifest(app, ({ modResults, ...rest }) => {
    const { $: activity } = AndroidConfig.Manifest.getMainActivityOrThrow(modResults);
    const changes = new Set(activity['android:configChanges']?.split('|'));
    activity['android:configChanges'] = [...changes.add('fontScale')].join('|');
    return { ...rest, modResults };
  });

/** Only the activity learns that Android restores it. `modules/phone` handles that. */
const withPhoneActivity = (app: ExpoConfig): ExpoConfig =>
  withMainActivity(app, ({ modResults, ...rest }) => {
    const put = (before: string, now: string) => {
      if (modResults.contents.includes(now)) return; // generated earlier
      if (!modResults.contents.includes(before)) throw new Error(`MainActivity has no ${before}`);
      modResults.contents = modResults.contents.replace(before, now);
    };
    put(': ReactActivity()', ': expo.modules.phone.PhoneActivity()');
    put('super.onCreate(null)', 'comeBackFrom(savedInstanceState)\n    super.onCreate(null)');
    return { ...rest, modResults };
  });

export default withPhoneActivity(withTextSize(withCameraOrWithout(config)));
