export * from './backup/backupData';
export { recordCloudSync } from './backup/cloudSyncRecord';
export { downloadBackup, readBackupMoments, UnusableBackupError } from './backup/cloudFiles';
export * from './backup/exportFiles';
export * from './backup/localMomentsBackup';
export { replaceInChunks } from './backup/replaceInChunks';
export { mergeNewestCloudBackup } from './backup/mergeNewestCloudBackup';
export { canBackUpMoments, hasMomentChangesToUpload, uploadMoments } from './backup/uploadMoments';
export {
  clearAllHistory,
  clearChatListStorage,
  getAllStorageValues,
  getLegacyChatStorageKey,
  getLegacyChatStorageKeys,
} from './chats/clearHistory';
export { deleteChat } from './chats/deleteChat';
export { clearAllStorage } from './signOut/clearAllStorage';
export { clearSessionData, type SessionCleanUpOptions } from './signOut/clearSessionData';
export { logoutSession } from './signOut/logoutSession';
export { signOutStepAtom } from './signOut/signOutStepAtom';
export { clearSessionAndShowSignIn } from './signOut/clearSessionAndShowSignIn';
export { openScreenAndCloseOthers } from './signOut/openScreenAndCloseOthers';
export { runWithServerIdleTimeout } from './runWithServerIdleTimeout';
export { registerSessionEndHandlers } from './signOut/registerSessionEndHandlers';
export { startAccountSessionListeners } from './startAccountSessionListeners';
