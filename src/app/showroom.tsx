import { Redirect } from 'expo-router';
import type { ComponentType } from 'react';

/** For those who build the app; the builds for everybody else don't hold it. */
const Showroom: ComponentType | null =
  process.env.EXPO_PUBLIC_SHOWROOM === '1'
    ? (require('@/ui/showroom/Showroom') as typeof import('@/ui/showroom/Showroom')).Showroom
    : null;

export default function ShowroomRoute() {
  return Showroom ? <Showroom /> : <Redirect href="/" />;
}
