export type * from './types';
export { useChat } from './useChat';
