export * from './recheckMoneyOfferedByRolesToUser';
export { useFixContactTransfer } from './useFixContactTransfer';
export * from './pendingMessages';
