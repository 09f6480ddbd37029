/**
 * The drawings by icon name, on a grid of 24 × 24. Those that point along the text are drawn for
 * right to left.
 */
import type { LucideIcon } from 'lucide-react-native';
import LargeSmall from 'lucide-react-native/icons/a-large-small';
import ArrowLeft from 'lucide-react-native/icons/arrow-left';
import ArrowRight from 'lucide-react-native/icons/arrow-right';
import Ban from 'lucide-react-native/icons/ban';
import Bell from 'lucide-react-native/icons/bell';
import BellOff from 'lucide-react-native/icons/bell-off';
import Bookmark from 'lucide-react-native/icons/bookmark';
import Building from 'lucide-react-native/icons/building';
import Camera from 'lucide-react-native/icons/camera';
import Columns from 'lucide-react-native/icons/chart-no-axes-column';
import Check from 'lucide-react-native/icons/check';
import CheckCheck from 'lucide-react-native/icons/check-check';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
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
import MessageCircle from 'lucide-react-native/icons/message-circle';
import Mic from 'lucide-react-native/icons/mic';
import MicOff from 'lucide-react-native/icons/mic-off';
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

export interface Drawing {
  /** An icon of the library… */
  icon?: LucideIcon;
  /** …or shapes of our own in its style. */
  shapes?: (color: string) => ReactNode;
  strokeWidth?: number;
  isFilled?: boolean;
}

export const drawings = {
  megaphone: {
    shapes: () => (
      <Path d="M4 9.5h3l8-4.5v14l-8-4.5H4a1 1 0 0 1-1-1v-3a1 1 0 0 1 1-1ZM7 14.5l1.2 5h2.6l-1-3.4M18.5 9a4.2 4.2 0 0 1 0 6" />
    ),
  },
  signal: { icon: TrendingUp },
  poll: { icon: Columns, strokeWidth: 2.6 },
  expand: { icon: Maximize },
  collapse: { icon: Minimize },
  back: { icon: ChevronRight },
  next: { icon: ChevronLeft },
  arrowEnd: { icon: ArrowLeft },
  send: { icon: Send },
  arrowBack: { icon: ArrowRight },
  attach: { icon: Paperclip },
  image: { icon: Image },
  camera: { icon: Camera },
  mic: { icon: Mic },
  micOff: { icon: MicOff },
  search: { icon: Search },
  plus: { icon: Plus },
  close: { icon: X },
  check: { icon: Check },
  checks: { icon: CheckCheck },
  clock: { icon: Clock },
  alert: { icon: CircleAlert },
  pin: { icon: Pin },
  reply: { icon: HeadRight },
  copy: { icon: Copy },
  edit: { icon: Pencil },
  trash: { icon: Trash },
  flag: { icon: Flag },
  block: { icon: Ban },
  chats: { icon: MessageCircle },
  compass: { icon: Compass },
  globe: { icon: Globe },
  textSize: { icon: LargeSmall },
  mail: { icon: Mail },
  user: { icon: User },
  users: { icon: Users },
  settings: {
    shapes: () => (
      <>
        <Circle cx={12} cy={12} r={2.8} />
        <Path d="M10.23 5.23L10.52 2.52L13.48 2.52L13.77 5.23A7 7 0 0 1 15.54 5.96L17.66 4.25L19.75 6.34L18.04 8.46A7 7 0 0 1 18.77 10.23L21.48 10.52L21.48 13.48L18.77 13.77A7 7 0 0 1 18.04 15.54L19.75 17.66L17.66 19.75L15.54 18.04A7 7 0 0 1 13.77 18.77L13.48 21.48L10.52 21.48L10.23 18.77A7 7 0 0 1 8.46 18.04L6.34 19.75L4.25 17.66L5.96 15.54A7 7 0 0 1 5.23 13.77L2.52 13.48L2.52 10.52L5.23 10.23A7 7 0 0 1 5.96 8.46L4.25 6.34L6.34 4.25L8.46 5.96A7 7 0 0 1 10.23 5.23Z" />
      </>
    ),
  },
  bell: { icon: Bell },
  bellOff: { icon: BellOff },
  more: {
    shapes: (color) =>
      [5, 12, 19].map((cy) => (
        <Circle key={cy} cx={12} cy={cy} r={1.9} fill={color} stroke="none" />
      )),
  },
  lock: { icon: Lock },
  shield: { icon: ShieldCheck },
  logout: {
    shapes: () => <Path d="M10 3H5a2 2 0 0 0-2 2v14a2 2 0 0 0 2 2h5M21 12H8M13 7l-5 5 5 5" />,
  },
  phone: { icon: Phone },
  hand: { icon: Hand },
  smile: { icon: Smile },
  moon: { icon: Moon },
  sun: { icon: Sun },
  qr: { icon: QrCode },
  key: { icon: Key },
  heart: { icon: Heart },
  history: { icon: History },
  speed: { icon: Gauge },
  devices: { icon: MonitorSmartphone },
  academy: { icon: GraduationCap },
  building: { icon: Building },
  link: { icon: Link },
  play: { icon: Play, isFilled: true },
  pause: { shapes: () => <Path d="M8 5v14M16 5v14" />, strokeWidth: 3 },
  up: { icon: ChevronUp },
  down: { icon: ChevronDown },
  share: { icon: Share },
  forward: { icon: HeadLeft },
  download: { icon: Download },
  doc: { icon: FileText },
  info: { icon: Info },
  chart: { shapes: () => <Path d="M3 21h18M5 17v-3M9.7 17v-6M14.3 17V8M19 17V4" /> },
  folder: { icon: Folder },
  grad: {
    shapes: () => (
      <Path d="M12 5 1.5 10 12 15l10.5-5L12 5ZM6 12.5V17c3 2.6 9 2.6 12 0v-4.5M22.5 10v6.5" />
    ),
  },
  bookmark: { icon: Bookmark },
  calendar: {
    shapes: () => (
      <>
        <Rect x={3} y={4} width={18} height={17} rx={2} />
        <Path d="M8 2v4M16 2v4M3 9h18M12 12v3.2l2.2 1.4" />
      </>
    ),
  },
  question: { icon: CircleQuestion },
  form: {
    shapes: () => (
      <>
        <Rect x={4} y={2.5} width={16} height={19} rx={2} />
        <Path d="M8 8h8M8 12h8M8 16h5" />
      </>
    ),
  },
  verified: {
    shapes: () => (
      <Path d="M9.75 3.60A2.6 2.6 0 0 1 14.25 3.60A2.6 2.6 0 0 1 18.15 5.85A2.6 2.6 0 0 1 20.40 9.75A2.6 2.6 0 0 1 20.40 14.25A2.6 2.6 0 0 1 18.15 18.15A2.6 2.6 0 0 1 14.25 20.40A2.6 2.6 0 0 1 9.75 20.40A2.6 2.6 0 0 1 5.85 18.15A2.6 2.6 0 0 1 3.60 14.25A2.6 2.6 0 0 1 3.60 9.75A2.6 2.6 0 0 1 5.85 5.85A2.6 2.6 0 0 1 9.75 3.60ZM8.4 12.2l2.5 2.5 4.8-5" />
    ),
  },
} satisfies Record<string, Drawing>;
