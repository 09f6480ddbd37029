export { SettingsUntilBuilt as default } from '@/ui/SettingsUntilBuilt';
