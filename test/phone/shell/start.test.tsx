/*
 * Checks that start() registers a root component that renders nothing at first, and that this same
 * mounted root shows the router's screens later, without any further call from the test.
 */
import { render, screen } from '@testing-library/react-native';
import { AppRegistry, Text } from 'react-native';
import { start } from '@/ui/shell/start';

jest.mock('expo-router/build/qualified-entry', () => ({ App: () => <Screens /> }));
const Screens = () => <Text>the screens</Text>;

test('the app registers an empty view at once, and the screens follow', async () => {
  const register = jest.spyOn(AppRegistry, 'registerComponent');
  start();
  const [, component] = register.mock.lastCall!;
  const Root = component();
  render(<Root />);
  expect(screen.toJSON()).toBeNull();
  expect(await screen.findByText('the screens')).toBeTruthy();
});
