import { deviceName, systemName } from '../../../src/platform/device.ts';

/** The server tells phones from computers by the system name, and allows an account one of each. */
test.each([
  ['Windows NT 10.0; Win64; x64', '', 'Windows'],
  ['Macintosh; Intel Mac OS X 10_15_7', 'Apple Macintosh', 'Mac OS'],
  ['X11; Ubuntu; Linux x86_64; rv:109.0', '', 'Linux'],
  ['Linux; Android 10; K', '', 'Android'],
  ['iPhone; CPU iPhone OS 17_0 like Mac OS X', 'Apple iPhone', 'iOS'],
  ['', '', ''],
])('the device and system names of a browser on "%s"', (device, name, system) => {
  const userAgent = `Mozilla/5.0 (${device}) AppleWebKit/605.1.15`;
  Object.assign(globalThis, { navigator: { userAgent } });
  expect([deviceName(), systemName()]).toEqual([name, system]);
});
