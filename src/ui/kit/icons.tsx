/** The drawings behind the icon names, on a grid of 24 × 24. Icons that point along the text are drawn for right to left. */
import type { LucideIcon } from 'lucide-react-native';
import LargeSmall from 'lucide-react-native/icons/a-large-small';
import ArrowLeft from 'lucide-react-native/icons/arrow-left';
import ArrowRight from 'lucide-react-native/icons/arrow-right';
import BadgeCheck from 'lucide-react-native/icons/badge-check';
import Ban from 'lucide-react-native/icons/ban';
import BellOff from 'lucide-react-native/icons/bell-off';
import Bell from 'lucide-react-native/icons/bell';
import Bookmark from 'lucide-react-native/icons/bookmark';
import Building from 'lucide-react-native/icons/building';
import Camera from 'lucide-react-native/icons/camera';
import Columns from 'lucide-react-native/icons/chart-no-axes-column';
import CheckCheck from 'lucide-react-native/icons/check-check';
import Check from 'lucide-react-native/icons/check';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import CircleQuestion from 'lucide-react-native/icons/circle-question-mark';
import Clock from 'lucide-react-native/icons/clock';
import Compass from 'lucide-react-native/icons/compass';
import Copy from 'lucide-react-native/icons/copy';
import Download from 'lucide-react-native/icons/download';
import FileText from 'lucide-react-native/icons/file-text';
import Flag from 'lucide-react-native/icons/flag';
import Folder from 'lucide-react-native/icons/folder';
import HeadRight from 'lucide-react-native/icons/forward';
import Gauge from 'lucide-react-native/icons/gauge';
import Globe from 'lucide-react-native/icons/globe';
import GraduationCap from 'lucide-react-native/icons/graduation-cap';
import Hand from 'lucide-react-native/icons/hand';
import Heart from 'lucide-react-native/icons/heart';
import History from 'lucide-react-native/icons/history';
import Image from 'lucide-react-native/icons/image';
import Info from 'lucide-react-native/icons/info';
import Key from 'lucide-react-native/icons/key-round';
import Link from 'lucide-react-native/icons/link';
import Lock from 'lucide-react-native/icons/lock';
import Mail from 'lucide-react-native/icons/mail';
import Maximize from 'lucide-react-native/icons/maximize';
import Megaphone from 'lucide-react-native/icons/megaphone';
import MessageCircle from 'lucide-react-native/icons/message-circle';
import Mic from 'lucide-react-native/icons/mic';
import Minimize from 'lucide-react-native/icons/minimize';
import MonitorSmartphone from 'lucide-react-native/icons/monitor-smartphone';
import Moon from 'lucide-react-native/icons/moon';
import Paperclip from 'lucide-react-native/icons/paperclip';
import Pencil from 'lucide-react-native/icons/pencil';
import Phone from 'lucide-react-native/icons/phone';
import Pin from 'lucide-react-native/icons/pin';
import Play from 'lucide-react-native/icons/play';
import Plus from 'lucide-react-native/icons/plus';
import QrCode from 'lucide-react-native/icons/qr-code';
import HeadLeft from 'lucide-react-native/icons/reply';
import Search from 'lucide-react-native/icons/search';
import Send from 'lucide-react-native/icons/send';
import Settings from 'lucide-react-native/icons/settings';
import Share from 'lucide-react-native/icons/share';
import ShieldCheck from 'lucide-react-native/icons/shield-check';
import Smile from 'lucide-react-native/icons/smile';
import Sun from 'lucide-react-native/icons/sun';
import Trash from 'lucide-react-native/icons/trash-2';
import TrendingUp from 'lucide-react-native/icons/trending-up';
import User from 'lucide-react-native/icons/user';
import Users from 'lucide-react-native/icons/users';
import X from 'lucide-react-native/icons/x';
import type { ReactNode } from 'react';
import { Circle, Path, Rect } from 'react-native-svg';

/**
 * What an icon name stands for: shapes plus the few settings in which icons differ. An `of`
 * function returns bare SVG elements, without an `Svg` around them, so whoever draws an entry has
 * to supply that element with a 24 by 24 view box. Paths and rectangles here set no stroke or fill
 * of their own either and take both from what surrounds them. The function gets the colour for
 * shapes that can't rely on this, as the dots of `more` do.
 */
export interface Drawing {
  /** Whole icons of the library, or shapes of our own in its line style. */
  of: LucideIcon | ((color: string) => ReactNode);
  /**
   * In units of the grid for shapes of our own. Absent on nearly all entries, which leaves the
   * width to whoever draws them. `poll` sets 2.6 and `pause` 3, since a few plain bars look thin
   * next to fuller icons.
   */
  strokeWidth?: number;
  /**
   * For closed outlines such as the triangle of `play`. SVG fills an open path as if its ends were
   * joined, so lines like those of `logout` would turn into blots.
   */
  isFilled?: boolean;
}

/**
 * Wraps a library icon so that it has the same form as our own shapes. Settings that aren't given
 * stay absent: `library(Plus)` is just `{ of: Plus }`, while `library(Play, { isFilled: true })`
 * is `{ of: Play, isFilled: true }`.
 */
const library = (of: LucideIcon, more?: Omit<Drawing, 'of'>): Drawing => ({ of, ...more });

/**
 * `satisfies` checks each entry but keeps the exact keys, so that a type of valid names can be
 * derived from them; a `Record` annotation would accept any string. Our own shapes also keep their
 * narrower types, so treat an entry as a `Drawing` before reading a setting it may lack. Names
 * tell the meaning, not the side: `back` points right and `next` left, and `reply` takes the
 * library's forward arrow while `forward` takes its reply arrow. Swapping them to match the
 * library's names would turn them the wrong way for right-to-left text.
 */
export const drawings = {
  megaphone: library(Megaphone),
  signal: library(TrendingUp),
  poll: library(Columns, { strokeWidth: 2.6 }),
  expand: library(Maximize),
  collapse: library(Minimize),
  back: library(ChevronRight),
  next: library(ChevronLeft),
  arrowEnd: library(ArrowLeft),
  send: library(Send),
  arrowBack: library(ArrowRight),
  attach: library(Paperclip),
  image: library(Image),
  camera: library(Camera),
  mic: library(Mic),
  search: library(Search),
  plus: library(Plus),
  close: library(X),
  check: library(Check),
  checks: library(CheckCheck),
  clock: library(Clock),
  alert: library(CircleAlert),
  pin: library(Pin),
  reply: library(HeadRight),
  copy: library(Copy),
  edit: library(Pencil),
  trash: library(Trash),
  flag: library(Flag),
  block: library(Ban),
  chats: library(MessageCircle),
  compass: library(Compass),
  globe: library(Globe),
  textSize: library(LargeSmall),
  mail: library(Mail),
  user: library(User),
  users: library(Users),
  settings: library(Settings),
  bell: library(Bell),
  bellOff: library(BellOff),
  more: { of: (color) => [5, 12, 19].map((cy) => <Circle key={cy} cx={12} cy={cy} r={1.9} fill={color} stroke="none" />) },
  lock: library(Lock),
  shield: library(ShieldCheck),
  logout: { of: () => <Path d="M10 3H5a2 2 0 0 0-2 2v14a2 2 0 0 0 2 2h5M21 12H8M13 7l-5 5 5 5" /> },
  phone: library(Phone),
  hand: library(Hand),
  smile: library(Smile),
  moon: library(Moon),
  sun: library(Sun),
  qr: library(QrCode),
  key: library(Key),
  heart: library(Heart),
  history: library(History),
  speed: library(Gauge),
  devices: library(MonitorSmartphone),
  academy: library(GraduationCap),
  building: library(Building),
  link: library(Link),
  play: library(Play, { isFilled: true }),
  pause: { of: () => <Path d="M8 5v14M16 5v14" />, strokeWidth: 3 },
  down: library(ChevronDown),
  share: library(Share),
  forward: library(HeadLeft),
  download: library(Download),
  doc: library(FileText),
  info: library(Info),
  chart: { of: () => <Path d="M3 21h18M5 17v-3M9.7 17v-6M14.3 17V8M19 17V4" /> },
  folder: library(Folder),
  grad: { of: () => <Path d="M12 5 1.5 10 12 15l10.5-5L12 5ZM6 12.5V17c3 2.6 9 2.6 12 0v-4.5M22.5 10v6.5" /> },
  bookmark: library(Bookmark),
  calendar: {
    // A fragment, because the function must return one node and the shapes need no keys that way.
    // The sheet spans 3 to 21 across and 4 to 21 down. The two rings run from 2 to 6 and so cross
    // its top edge, the line at 9 sets off the header, and the last stroke draws clock hands that
    // bend at (12, 15.2).
    of: () => (
      <>
        <Rect x={3} y={4} width={18} height={17} rx={2} />
        <Path d="M8 2v4M16 2v4M3 9h18M12 12v3.2l2.2 1.4" />
      </>
    ),
  },
  question: library(CircleQuestion),
  form: {
    // The page spans 4 to 20 across and 2.5 to 21.5 down, centred on the grid. SVG lays half of a
    // stroke outside the outline, so the margin of 2.5 keeps the edge from being cut. The lines of
    // text lie 4 apart, at 8, 12 and 16, and the last is 5 long instead of 8, like the end of a
    // paragraph.
    of: () => (
      <>
        <Rect x={4} y={2.5} width={16} height={19} rx={2} />
        <Path d="M8 8h8M8 12h8M8 16h5" />
      </>
    ),
  },
  verified: library(BadgeCheck),
} satisfies Record<string, Drawing>;
