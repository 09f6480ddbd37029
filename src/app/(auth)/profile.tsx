export { FirstProfile as default } from '@/ui/sign-in/FirstProfile';
