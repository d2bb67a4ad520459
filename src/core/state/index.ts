export { createAtomResetOnSignOut, atomStore } from './accountState';
export * from './atoms';
export * from './proactiveMessageCount';
export * from './chatEvents';
export * from './updateStoredMoments';
export * from './updateRole';
export * from './community';
export * from './contacts';
// Export these functions under their names in the documented interface.
export {
  hasFirstCidFetchEnded as getBindCidReadyEmitted,
  setFirstCidFetchEnded as setBindCidReadyEmitted,
} from './contacts';
export * from './groups';
export * from './immersiveRoleplay';
export * from './limitCacheSize';
export * from './inMemoryAtoms';
export * from './modals';
export * from './momentsAtoms';
export { createTaskLock } from './createTaskLock';
export { createPersistedAtom, readStoredJson, RESET } from './createPersistedAtom';
export * from './replies';
export { resetAll } from './resetAll';
export { KEYS_KEPT_AT_LOGOUT, STORAGE_KEYS } from './storageKeys';
export { notifyStorageFull, onStorageFull } from './storageFull';
export { SyncStorage } from './syncStorage';
export { useAtom, useAtomValue } from './useAtomValue';
export { useModal } from './useModal';
export { flushPendingWrites } from './pendingWrites';
