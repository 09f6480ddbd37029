export { Explore as default } from '@/ui/explore/Explore';
