export * from './chats';
export * from './db';
export { useDatabaseInit } from './db/useDatabaseInit';
export type { DatabaseStatus } from './db/DatabaseInitializer';
export * from './favorites';
export * from './messages';
export * from './migration';
export * from './quotes';
export * from './sync';
