export * from './reconcilePendingMessages';
export { useFixContactTransfer } from './useFixContactTransfer';
export * from './pendingMessages';
