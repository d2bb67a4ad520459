export { useGroupChat } from './useGroupChat';
export type * from './types';
