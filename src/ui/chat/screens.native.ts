/** What most visits lead to. On phones the code of all screens comes in one file. */
export { ChatHistory } from './ChatHistory';
export { Viewer } from '../viewer/Viewer';

export const fetchScreens = (): Promise<void> => Promise.resolve();
