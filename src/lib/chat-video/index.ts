/** Videos on their way into a chat: made fit for sending, or sent in parts when they are large. */
export * from './preparation';
export * from './upload';
