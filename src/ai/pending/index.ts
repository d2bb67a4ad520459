export * from './updateUnclaimedMoneyFromChats';
export { useFixContactTransfer } from './useFixContactTransfer';
export * from './pendingMessages';
