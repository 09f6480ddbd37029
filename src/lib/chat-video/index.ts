/** Prepares videos for sending, and uploads large ones in parts. */
export * from './preparation';
export * from './upload';
