export { NotBuiltYet as default } from '@/ui/shell/NotBuiltYet';
