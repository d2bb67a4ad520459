export * from './birthday';
export * from './contacts';
export * from './creators';
export * from './memories';
export * from './memorySync';
export * from './official';
export * from './templates';
export * from './unread';
export { openChat, setFirstPageReader, type OpenChatOptions } from './openChat';
