export { Terms as default } from '@/ui/sign-in/Terms';
