/** The whole app on a phone, from its root layout on, with a real network and a real clock. */
import 'react-native-gesture-handler/jestSetup';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { ExpoRoot, type Href } from 'expo-router';
import { store } from 'expo-router/build/global-state/router-store';
import { getMockContext } from 'expo-router/build/testing-library/mock-config';
import { BRAND } from '@/lib/brand';
import { router } from '@/lib/navigation';
import type { LocalServer } from '../../server';

/**
 * Opens the app as a link to this address would. All tests of a file share the server, since the
 * app reads its address once.
 */
export function openApp(server: LocalServer, address = '/') {
  BRAND.api = server.api;
  return render(<ExpoRoot context={getMockContext('src/app')} location={address} />);
}

/** The app's store. It must not load before the app knows its server. */
export const appStore = () => require('@/lib/store') as typeof import('@/lib/store');

export const signIn = (server: LocalServer, name: string): Promise<void> =>
  act(() => appStore().finishDeviceLogin({ token: server.signIn(name), needs_profile: false }));

/** Signs in and enters a chat without a screen. The store has its messages and live events. */
export async function enterChat(server: LocalServer, name: string, chatId: string): Promise<void> {
  BRAND.api = server.api;
  await signIn(server, name);
  await waitFor(() => expect(appStore().useStore.getState().chats).toHaveProperty(chatId));
  await act(() => appStore().openChat(chatId));
  const { id } = server.user(name);
  await waitFor(() => expect(server.world.hub.isOpen(id, chatId)).toBe(true));
}

export const signOut = (): Promise<void> => act(() => appStore().logout());

/** The address of the screen in front, with its query. */
export const address = (): string => store.getRouteInfo().pathnameWithParams;

export const isAt = (place: string) => waitFor(() => expect(address()).toBe(place));

/** Opens a screen above those that are there. */
export const goTo = (place: string): void => act(() => router.push(place as Href));

export const goBack = (): void => act(() => router.back());

/** Opens the app, signs in and goes to a screen above the chats. */
export async function visit(server: LocalServer, name: string, place: string): Promise<void> {
  openApp(server);
  await signIn(server, name);
  await isAt('/chats');
  goTo(place);
  await isAt(place);
}

interface Route {
  name: string;
  state?: { routes: Route[] };
}

/** The screens that lie above each other, the lowest first. */
export const screens = (): string[] =>
  ((store.state?.routes[0] as Route | undefined)?.state?.routes ?? []).map(({ name }) => name);

const layout = (width: number, height: number) => ({
  nativeEvent: { layout: { x: 0, y: 0, width, height } },
});

/** Finds a text in a list. Lists render rows only once they know their own size. */
export const findInList = (text: string | RegExp) =>
  waitFor(() => {
    for (const list of screen.UNSAFE_queryAllByType('RCTScrollView' as never))
      fireEvent(list, 'layout', layout(390, 600));
    return screen.getByText(text);
  });

/** Finds a row that can be pressed, which needs the size of the list and of each row. */
export const findRow = (name: string | RegExp) =>
  waitFor(() => {
    for (const list of screen.UNSAFE_queryAllByType('RCTScrollView' as never)) {
      fireEvent(list, 'layout', layout(390, 600));
      const measured = list.findAll(
        ({ type, props }) => type === ('View' as never) && !!props.onLayout,
      );
      for (const view of measured) fireEvent(view, 'layout', layout(390, 90));
    }
    const row = screen.getByRole('button', { name });
    for (let view = row.parent; view; view = view.parent)
      expect(view.props.pointerEvents).not.toBe('none');
    return row;
  });
