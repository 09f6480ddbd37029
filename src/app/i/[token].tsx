export { NotBuiltYet as default } from '@/ui/NotBuiltYet';
