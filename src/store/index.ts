export * from './chats';
export * from './db';
export { useDatabaseInit, type DatabaseStatus } from './db/useDatabaseInit';
export * from './favorites';
export * from './messages';
export * from './migration';
export * from './quotes';
export * from './sync';
