Object.assign(globalThis, { WebSocket: require('ws').WebSocket }); // Node 20 has none
jest.mock('expo-crypto', () => ({ randomUUID: () => require('node:crypto').randomUUID() }));
