export * from './chat';
export * from './message';
export * from './sender';
export * from './without-off';
