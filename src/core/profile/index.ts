export * from './onlineStatus';
export * from './profileApi';
export { getTascalId, getUserId } from './storedIds';
export { resetProfileLoaded } from './useStoreAndReportUserIds';
export { useProfile } from './useProfile';
