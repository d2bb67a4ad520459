export { getAllMessagesForContact } from './getAllMessagesForContact';
export * from './reconcilePending';
export { useFixContactTransfer } from './useFixContactTransfer';
export * from './pendingMessages';
