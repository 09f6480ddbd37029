export { SettingsUntilBuilt as default } from '@/ui/settings/SettingsUntilBuilt';
