export * from './reconcilePending';
export { useFixContactTransfer } from './useFixContactTransfer';
export * from './pendingMessages';
