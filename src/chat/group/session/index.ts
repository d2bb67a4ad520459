export { isGroupScreenActive } from './activeGroupScreens';
export { useGroupChat } from './useGroupChat';
export type * from './types';
