export * from './backup/backupData';
export { noteCloudCopy } from './backup/cloudCopy';
export {
  downloadBackup,
  parseBackupMoments,
  readBackupMoments,
  UselessBackup,
} from './backup/cloudFiles';
export * from './backup/exportFiles';
export * from './backup/localMomentsBackup';
export { replaceInChunks } from './backup/replaceInChunks';
export { takeInCloudChanges } from './backup/takeInCloudChanges';
export { hasMoments, hasMomentsToUpload, uploadMoments } from './backup/uploadMoments';
export { clearAllHistory, clearChatListStorage, getAllStorageValues } from './chats/clearHistory';
export { deleteChat } from './chats/deleteChat';
export { clearAllStorage } from './signOut/clearAllStorage';
export { clearSessionData, type CleanUpOptions } from './signOut/clearSessionData';
export { logoutSession, signOutStepAtom } from './signOut/logoutSession';
export { resetSession } from './signOut/resetSession';
export { startOver } from './signOut/startOver';
export { withIdleTimeout } from './signOut/withIdleTimeout';
export { endWithSession } from './signOut/upstairs';
export { startSession } from './startSession';
