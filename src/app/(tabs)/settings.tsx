export { Settings as default } from '@/ui/settings/Settings';
