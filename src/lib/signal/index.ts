export * from './compute';
export * from './labels';
