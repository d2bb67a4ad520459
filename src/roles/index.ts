export * from './contacts';
export * from './memories';
export * from './memorySync';
export * from './official';
export * from './unread';
export { openChat, setFirstPageReader, type OpenChatOptions } from './openChat';
