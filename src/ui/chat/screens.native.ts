/** The most visited screens. On phones all code is in one bundle. */
export { ChatHistory } from './ChatHistory';
export { Viewer } from '../viewer/Viewer';

export const fetchScreens = (): Promise<void> => Promise.resolve();
